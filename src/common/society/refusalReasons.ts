import { getReplyMessage, type ApiReply } from '../http/reply'
import { errormsg } from './errorCodes'

/**
 * The reasons why a service refused a request: the message of the reply, then the texts in `data`, or else in
 * `metadata`. Error codes are replaced by their messages. Use it as the `failureText` of a `sendWrite`.
 */
export function getRefusalReasons(reply: unknown): string[] {
  const { data, metadata } = (reply ?? {}) as ApiReply
  const [details = []] = [data, metadata?.errors, metadata].map(collectErrorTexts).filter((lines) => lines.length)
  return [...new Set([...collectErrorTexts(getReplyMessage(reply)), ...details])]
}

/**
 * Returns all texts in a value. In a record, each key is the name of a unit or a row, so it is put before its texts.
 * Numbers are ignored, because they are only counts.
 */
function collectErrorTexts(value: unknown): string[] {
  if (typeof value === 'string') return [Object.hasOwn(errormsg, value) ? errormsg[value]! : value].filter(Boolean)
  if (Array.isArray(value)) return value.flatMap(collectErrorTexts)
  if (!value || typeof value !== 'object') return []
  return Object.entries(value).flatMap(([key, inner]) => {
    const text = collectErrorTexts(inner).join('; ')
    return text ? [`${key}: ${text}`] : []
  })
}
