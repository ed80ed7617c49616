import { getReplyMessage, type ApiReply } from '../http/reply'
import { errormsg } from './errorCodes'

/**
 * Why a reply refuses: its message, then the lines of `data` or else of `metadata`, with error codes in words.
 * For a report: `{ failure: reasonsOf }`.
 */
export function getRefusalReasons(reply: unknown): string[] {
  const { data, metadata } = (reply ?? {}) as ApiReply
  const [details = []] = [data, metadata?.errors, metadata].map(getLines).filter((lines) => lines.length)
  return [...new Set([...getLines(getReplyMessage(reply)), ...details])]
}

/** A record's keys name units or rows, and go before their lines. Numbers are counts, so they are left out. */
function getLines(value: unknown): string[] {
  if (typeof value === 'string') return [Object.hasOwn(errormsg, value) ? errormsg[value]! : value].filter(Boolean)
  if (Array.isArray(value)) return value.flatMap(getLines)
  if (!value || typeof value !== 'object') return []
  return Object.entries(value).flatMap(([key, inner]) => {
    const text = getLines(inner).join('; ')
    return text ? [`${key}: ${text}`] : []
  })
}
