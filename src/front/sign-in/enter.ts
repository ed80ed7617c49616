import { getLandingPage, type SignInMethod } from '@/common/session/landing'
import { replacePage } from '@/common/session/leave'
import { beginSession, endSession, readSession, SESSION_KEY } from '@/common/session/session'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { showMessage, UNREADABLE } from '../page'

let targetOf = getLandingPage

/** Says where the roles go from this page. Once, as the page starts. */
export const setLanding = (rule: typeof getLandingPage) => void (targetOf = rule)

/** Opens the app of a record's role. The record always replaces the stored one, which may be another user's. */
export function enter(record: SessionRecord | undefined, wayIn: SignInMethod): void {
  if (!record?.api_token || !record.id) return showMessage('login_error', UNREADABLE)

  const target = targetOf(record, wayIn, localStorage.getItem(SESSION_KEY) !== null)
  if (!target) {
    endSession()
    return showMessage('login_error', 'This is for Technicians only.')
  }
  if (wayIn !== 'stored') beginSession(record)
  // The page stays on view until the app's page arrives, and a second sign-in meanwhile could end the stored one.
  document.body.inert = true
  replacePage(target)
}

export function autoLogin(): void {
  const record = readSession()
  if (record) enter(record, 'stored')
  else if (localStorage.getItem(SESSION_KEY))
    showMessage('login_info', 'Your last sign-in could not be used. Please sign in again.')
}
