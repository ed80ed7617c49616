import { watchEffect } from 'vue'
import { waitBriefly } from '@/common/http/quietly'
import { LANG } from '@/common/language/texts'
import { prompts } from '@/common/screen/prompts'
import { openSignIn } from '@/common/session/leave'
import { endSession, isSessionReplaced } from '@/common/session/session'
import { confirmLeaving } from '@/common/ui/dialogs/backStack'
import { LoginService } from '../api/LoginService'
import { session } from './session'
import { removeUnsent, getUnsentLines, sendAtOnce, unsent } from './unsent'

/** Ends the session on this device, whether or not the service can be told. `all` ends it on every other too. */
export async function signOut(all?: 1): Promise<void> {
  if (!(await confirmLeavingPage(LANG.SIGNS_OUT_ONCE_SENT)) || !session.user) return
  // The request takes its token from the stored session, so it is sent before that is ended.
  const told = waitBriefly(LoginService.logout({ all }).catch(console.warn))
  removeUnsent()
  session.user = undefined
  // One that began in another window is not this page's to end.
  if (!isSessionReplaced()) endSession()
  await told
  openSignIn()
}

/** Before the page ends, with all that it holds. `outlook` says what follows once everything is sent. */
export const confirmLeavingPage = async (outlook: string) =>
  (await mayForgetUnsent(outlook)) && (await confirmLeaving())

/** What is still to be sent holds it up, until the person gives it up. */
async function mayForgetUnsent(outlook: string): Promise<boolean> {
  sendAtOnce()
  const sent = new Promise<void>((resolve) => watchEffect(() => unsent().length || resolve()))
  await waitBriefly(sent)
  if (!unsent().length) return true
  const lines = [...getUnsentLines(unsent()), outlook]
  const question = { heading: LANG.DISCARD_CHANGES, lines, okLabel: LANG.DISCARD, isDangerous: true, closesAfter: sent }
  return Boolean(await prompts.confirm(question)) || !unsent().length
}
