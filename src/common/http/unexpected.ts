import { LANG } from '../language/texts'
import { toast } from '../toast'
import { messageOf, Refused } from './reply'
import { RequestFailed } from './request'

/** Where every failure ends that no screen has words of its own for. */
export function unexpected(error: unknown): void {
  console.error(error)
  toast('error', explain(error), { about: error instanceof RequestFailed ? error.call : undefined })
}

/** A failure in words for the person. */
export function explain(error: unknown): string {
  if (error instanceof Refused) return error.message || LANG.COULD_NOT_LOAD
  // Without a network, a dialog's code may be what could not be fetched.
  if (!(error instanceof RequestFailed)) return navigator.onLine ? LANG.UNEXPECTED_FAILURE : LANG.SERVICE_UNREACHABLE
  if (error.reason === 'unreachable') return LANG.SERVICE_UNREACHABLE
  if (error.httpStatus === 401) return LANG.SESSION_ENDED
  // A failed validation lists its messages by field.
  const [firstField] = error.httpStatus === 422 ? Object.values(error.body ?? {}) : []
  return Array.isArray(firstField) ? firstField.join('\n') : (messageOf(error.body) ?? textOr(firstField))
}

const textOr = (value: unknown) => (typeof value === 'string' ? value : LANG.SERVICE_FAILED)
