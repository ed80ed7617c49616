import { messageOf, type ApiReply } from '../http/reply'
import { errormsg } from './errorCodes'

/**
 * Why a reply refuses: its message, then the lines of `data` or else of `metadata`, with error codes in words.
 * For a report: `{ failure: reasonsOf }`.
 */
export function reasonsOf(reply: unknown): string[] {
  const { data, metadata } = (reply ?? {}) as ApiReply
  const [details = []] = [data, metadata?.errors, metadata].map(linesOf).filter((lines) => lines.length)
  return [...new Set([...linesOf(messageOf(reply)), ...details])]
}

/** A record's keys name units or rows, and go before their lines. Numbers are counts, so they are left out. */
function linesOf(value: unknown): string[] {
  if (typeof value === 'string') return [Object.hasOwn(errormsg, value) ? errormsg[value]! : value].filter(Boolean)
  if (Array.isArray(value)) return value.flatMap(linesOf)
  if (!value || typeof value !== 'object') return []
  return Object.entries(value).flatMap(([key, inner]) => {
    const text = linesOf(inner).join('; ')
    return text ? [`${key}: ${text}`] : []
  })
}
