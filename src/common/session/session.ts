import { isSessionRecord, type SessionRecord } from './sessionRecord'
import { removeStoredValues, readStoredJson } from './stored'

export const SESSION_KEY = 'loggedinUserIndex'

/** What a window showed before it followed another one. Kept for that window alone, until it shows a society again. */
export const FORMER_SOCIETY = 'formerSociety'

/** Whom this page shows, once an app has asked. */
let pageSession: SessionRecord | undefined

/** The stored record, if it is one that the apps can work with. */
export function readSession(): SessionRecord | undefined {
  const record = readStoredJson(SESSION_KEY)
  return isSessionRecord(record) ? record : undefined
}

/** Ids come as numbers and as texts. */
const getAccountKey = (record?: SessionRecord) => `${record?.id} ${record?.societyId}`

/** In another window somebody signed out, signed in or switched the account: what this page shows is not theirs. */
export const isSessionReplaced = (page = pageSession): boolean =>
  Boolean(page) && getAccountKey(readSession()) !== getAccountKey(page)

/**
 * Whom this page shows, for code that runs only behind an app's session check. After a sign-out in another window that is
 * still the same person, and the page's requests say why they go no further.
 */
export function getSignedInUser(): SessionRecord {
  const record = isSessionReplaced() ? pageSession : readSession()
  if (!record) throw new Error('Nobody is signed in.')
  pageSession ??= record
  return record
}

/**
 * After a sign-in or an account switch: nothing that another account kept is left. The same person's open pages go on,
 * and still need theirs: without the stored site, what they send would belong to none.
 */
export function beginSession(record: SessionRecord): void {
  if (getAccountKey(readSession()) !== getAccountKey(record)) removeStoredValues()
  // Who signs in here knows which society that is.
  sessionStorage.removeItem(FORMER_SOCIETY)
  // The list may be missing where there are no rights, or come as a record.
  storeSession({ ...record, permissions: Object.values(record.permissions ?? {}) })
}

/** Stores a newer record of the same session. */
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
