import { LANG } from '../language/texts'
import { isReplaced, readSession } from '../session/session'
import type { SessionRecord } from '../session/sessionRecord'
import { Refused } from './reply'

/**
 * Whom a request is sent for. A page that the person would not leave, for what is typed there, still shows the old
 * account, and must send nothing for a new one.
 */
export function readOwnSession(): SessionRecord | undefined {
  if (isReplaced()) throw new Refused(LANG.SESSION_REPLACED)
  return readSession()
}
