import { isSessionRecord, type SessionRecord } from './sessionRecord'
import { forgetStored, readJson } from './stored'

export const SESSION_KEY = 'loggedinUserIndex'

/** The stored record, if it is one that the apps can work with. */
export function readSession(): SessionRecord | undefined {
  const record = readJson(SESSION_KEY)
  return isSessionRecord(record) ? record : undefined
}

/** For code that runs only behind an app's session check. */
export function signedInUser(): SessionRecord {
  const record = readSession()
  if (!record) throw new Error('Nobody is signed in.')
  return record
}

/** After a sign-in or an account switch: nothing that the last session kept is left. */
export function beginSession(record: SessionRecord): void {
  forgetStored()
  refreshSession(record)
}

/** Stores a newer record of the same session. */
export function refreshSession(record: SessionRecord): void {
  localStorage.setItem(SESSION_KEY, JSON.stringify(record))
}

export function endSession(): void {
  forgetStored()
  localStorage.removeItem(SESSION_KEY)
}
