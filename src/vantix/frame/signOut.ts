import { briefly } from '@/common/http/quietly'
import { leaveForSignIn } from '@/common/session/leave'
import { endSession, isReplaced } from '@/common/session/session'
import { addLayer, mayLeave } from '@/common/ui/dialogs/backStack'
import { LoginService } from '../api/LoginService'
import { session } from './session'
import { hasUnsent, sendUnsent } from './unsent'

/** Ends the session on this device, whether or not the service can be told. `all` ends it on every other too. */
export async function signOut(all?: 1): Promise<void> {
  await briefly(sendUnsent())
  const unsent = addLayer(() => {}, { changed: hasUnsent, behind: () => true })
  const mayEnd = await mayLeave()
  unsent.remove()
  if (!mayEnd || !session.user) return
  // The request takes its token from the stored session, so it is sent before that is ended.
  const told = briefly(LoginService.logout({ all }).catch(console.warn))
  session.user = undefined
  // One that began in another window is not this page's to end.
  if (!isReplaced()) endSession()
  await told
  leaveForSignIn()
}
