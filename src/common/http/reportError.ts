import { LANG } from '../language/texts'
import { SIGN_IN_AGAIN_PAGE } from '../session/replacePage'
import { toast } from '../toast'
import { getFailureReason, UserFacingError } from './reply'
import { RequestFailedError } from './request'

interface ErrorReport {
  /** The screen's own text. It is shown if the service gave no reason. */
  fallbackText?: string
  /**
   * Says what the person should check if the response to a write was lost, because the service may have stored the
   * data. It is shown in place of `fallbackText`.
   */
  lostResponseText?: string
  /** Names the action, so that `removeToasts` can remove the message later. */
  actionId?: string
}

export function reportError(error: unknown, { fallbackText, lostResponseText, actionId }: ErrorReport = {}): void {
  console.error(error)
  const text = getErrorText(error)
  const linkAddress = text === LANG.SESSION_ENDED ? SIGN_IN_AGAIN_PAGE : undefined
  if (!(error instanceof RequestFailedError)) return toast('error', text, { actionId, linkAddress })
  const hasReason = error.httpStatus === 401 || error.httpStatus === 422 || getFailureReason(error.body)
  const lines = [hasReason ? text : !lostResponseText && fallbackText, lostResponseText].flatMap((line) => line || [])
  toast('error', lines.length ? lines : text, {
    actionId: [error.endpoint, actionId].join('\n'),
    linkAddress,
    staysVisible: Boolean(lostResponseText),
  })
}

/** Whether the service may have carried out the request, although no usable response arrived. */
export const mayHaveSucceeded = (error: unknown): boolean =>
  error instanceof RequestFailedError && (error.reason !== 'status' || error.httpStatus! >= 500)

/**
 * Whether it makes sense to send the same request again. If a write was not sent because the app could not load data
 * for it, `error.cause` says why the load failed.
 */
export function canRetryAfter(error: unknown): boolean {
  const cause = error instanceof UserFacingError ? error.cause : error
  return (
    mayHaveSucceeded(cause) ||
    [401, 408, 429].includes((cause as Partial<RequestFailedError> | undefined)?.httpStatus ?? 0)
  )
}

export function getErrorText(error: unknown): string {
  if (error instanceof UserFacingError) return error.message || LANG.COULD_NOT_LOAD
  // The app itself failed, not a request. Without a network, the reason may be that a dialog's code could not be
  // loaded.
  if (!(error instanceof RequestFailedError))
    return navigator.onLine ? LANG.UNEXPECTED_FAILURE : LANG.SERVICE_UNREACHABLE
  if (error.reason === 'unreachable') return LANG.SERVICE_UNREACHABLE
  if (error.httpStatus === 401) return LANG.SESSION_ENDED
  // If the service refuses invalid input (422), its reply contains a list of messages for each field.
  const [fieldMessages] = error.httpStatus === 422 ? Object.values(error.body ?? {}) : []
  return Array.isArray(fieldMessages)
    ? fieldMessages.join('\n')
    : (getFailureReason(error.body) ?? textOrDefault(fieldMessages))
}

const textOrDefault = (value: unknown) => (typeof value === 'string' ? value : LANG.SERVICE_FAILED)
