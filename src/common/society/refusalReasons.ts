import { getReplyMessage, type ApiReply } from '../http/reply'
import { errormsg } from './errorCodes'

/**
 * The reasons why a service refused a request: the message of the reply, then the texts in `data`, or else in
 * `metadata`. Error codes are replaced by their messages. To show them, pass `{ failureText: getRefusalReasons }` to `sendWrite`.
 */
export function getRefusalReasons(reply: unknown): string[] {
  const { data, metadata } = (reply ?? {}) as ApiReply
  const [details = []] = [data, metadata?.errors, metadata].map(getLines).filter((lines) => lines.length)
  return [...new Set([...getLines(getReplyMessage(reply)), ...details])]
}

/** The keys of a record are units or rows, so they are put before their texts. Numbers are only counts. */
function getLines(value: unknown): string[] {
  if (typeof value === 'string') return [Object.hasOwn(errormsg, value) ? errormsg[value]! : value].filter(Boolean)
  if (Array.isArray(value)) return value.flatMap(getLines)
  if (!value || typeof value !== 'object') return []
  return Object.entries(value).flatMap(([key, inner]) => {
    const text = getLines(inner).join('; ')
    return text ? [`${key}: ${text}`] : []
  })
}
