import { isSessionRecord, type SessionRecord } from './sessionRecord'
import { removeStoredValues, readStoredJson } from './storedValue'

export const SESSION_KEY = 'loggedinUserIndex'

/** The storage key for the name of the society that this window showed before another window changed the session. */
export const FORMER_SOCIETY_KEY = 'formerSociety'

/** The session whose data this page shows. It is set by the first call of `getSignedInUser`. */
let pageSession: SessionRecord | undefined

export function readSession(): SessionRecord | undefined {
  const record = readStoredJson(SESSION_KEY)
  return isSessionRecord(record) ? record : undefined
}

/** Joins the ids as text, because the services send the same id as a number or as text. */
const getAccountKey = (record?: SessionRecord) => `${record?.id} ${record?.societyId}`

/** Whether the person has signed out or changed the account in another window. */
export const isSessionReplaced = (session = pageSession): boolean =>
  Boolean(session) && getAccountKey(readSession()) !== getAccountKey(session)

/**
 * The user whose data this page shows. Call this function only after the app has checked the session. After a sign-out
 * in another window, it still returns this user. The requests of the page then fail and tell the person why.
 */
export function getSignedInUser(): SessionRecord {
  const record = isSessionReplaced() ? pageSession : readSession()
  if (!record) throw new Error('Nobody is signed in.')
  pageSession ??= record
  return record
}

/**
 * Stores the session after a sign-in or a change of account, and removes the values that another account has stored. If
 * the same account signs in again, its values stay, because its open pages still need them, for example the chosen
 * site.
 */
export function beginSession(record: SessionRecord): void {
  if (getAccountKey(readSession()) !== getAccountKey(record)) removeStoredValues()
  // The person has just chosen this account, so the page needn't tell them that the society has changed.
  sessionStorage.removeItem(FORMER_SOCIETY_KEY)
  // The permissions may be missing if the user has none. They may also be a record with numbers as keys.
  storeSession({ ...record, permissions: Object.values(record.permissions ?? {}) })
}

/** Before the call, check that no other window has changed the account. Otherwise, this overwrites the new session. */
export function updateSession(record: SessionRecord): void {
  pageSession = record
  storeSession(record)
}

const storeSession = (record: SessionRecord) => localStorage.setItem(SESSION_KEY, JSON.stringify(record))

export function endSession(): void {
  pageSession = undefined
  removeStoredValues()
  localStorage.removeItem(SESSION_KEY)
}
