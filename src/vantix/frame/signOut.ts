import { leaveForSignIn } from '@/common/session/leave'
import { endSession } from '@/common/session/session'
import { LoginService } from '../api/LoginService'
import { session } from './session'

/** Ends the session on this device, whether or not the service can be told. `all` ends it on every other too. */
export async function signOut(all?: 1): Promise<void> {
  if (!session.user) return
  // The request takes its token from the stored session, so it is sent before that is ended.
  const told = LoginService.logout({ all }).catch(console.warn)
  session.user = undefined
  endSession()
  await told
  leaveForSignIn()
}
