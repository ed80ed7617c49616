import { readSession } from '../session/session'
import type { SessionRecord } from '../session/sessionRecord'
import type { Query } from './address'

export type Credentials = Pick<SessionRecord, 'id' | 'api_token'>

/** A session as the services read it from an address. Empty when nobody is signed in. */
export function sessionQuery(user: Credentials | undefined = readSession()): Query {
  return user ? { 'api-token': user.api_token, 'user-id': user.id } : {}
}
