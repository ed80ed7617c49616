import type { SessionRecord } from '../session/sessionRecord'
import type { Query } from './address'
import { readOwnSession } from './readOwnSession'

export type Credentials = Pick<SessionRecord, 'id' | 'api_token'>

/** A session as the services read it from an address. Empty when nobody is signed in. */
export function sessionQuery(user: Credentials | undefined = readOwnSession()): Query {
  return user ? { 'api-token': user.api_token, 'user-id': user.id } : {}
}
