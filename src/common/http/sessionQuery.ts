import { LANG } from '../language/texts'
import { isReplaced, readSession } from '../session/session'
import type { SessionRecord } from '../session/sessionRecord'
import type { Query } from './address'
import { Refused } from './reply'

export type Credentials = Pick<SessionRecord, 'id' | 'api_token'>

/** A session as the services read it from an address. Empty when nobody is signed in. */
export function sessionQuery(user: Credentials | undefined): Query {
  return user ? { 'api-token': user.api_token, 'user-id': user.id } : {}
}

export const ownSessionQuery = () => sessionQuery(readOwnSession())

/**
 * Whom a request is sent for. A page that the person would not leave, for what is typed there, still shows the old
 * account, and must send nothing for a new one.
 */
export function readOwnSession(): SessionRecord | undefined {
  if (isReplaced()) throw replacedSession()
  return readSession()
}

export const replacedSession = () => new Refused(LANG.SESSION_REPLACED)
