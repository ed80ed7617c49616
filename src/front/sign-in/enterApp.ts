import { getLandingPage, type SignInMethod } from '@/common/session/landing'
import { replacePage } from '@/common/session/replacePage'
import { beginSession, endSession, readSession, SESSION_KEY } from '@/common/session/session'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { showMessage, UNREADABLE_REPLY_TEXT } from '../page'

let getTargetPage = getLandingPage

/** Sets the rule that chooses which page opens after a sign-in. Call this before the first sign-in. */
export const setLandingPageRule = (rule: typeof getLandingPage) => void (getTargetPage = rule)

/** Opens the app for the user's role. A new sign-in replaces the stored session, even that of a different user. */
export function enterApp(record: SessionRecord | undefined, signInMethod: SignInMethod): void {
  if (!record?.api_token || !record.id) return showMessage('login_error', UNREADABLE_REPLY_TEXT)

  const targetPage = getTargetPage(record, signInMethod, localStorage.getItem(SESSION_KEY) !== null)
  if (!targetPage) {
    endSession()
    return showMessage('login_error', 'This is for Technicians only.')
  }
  if (signInMethod !== 'stored') beginSession(record)
  // Block the page until the app's page has loaded, because a second sign-in could end the new session.
  document.body.inert = true
  replacePage(targetPage)
}

export function autoLogin(): void {
  const record = readSession()
  if (record) enterApp(record, 'stored')
  else if (localStorage.getItem(SESSION_KEY))
    showMessage('login_info', 'Your last sign-in could not be used. Please sign in again.')
}
