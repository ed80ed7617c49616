import { watchEffect } from 'vue'
import { waitBriefly } from '@/common/http/ignoreFailure'
import { LANG } from '@/common/language/texts'
import { prompts } from '@/common/screen/prompts'
import { openSignIn } from '@/common/session/replacePage'
import { endSession, isSessionReplaced } from '@/common/session/session'
import { confirmLeaving } from '@/common/ui/dialogs/backStack'
import { LoginService } from '../api/LoginService'
import { session } from './session'
import { removeUnsentEntries, getUnsentLines, resendWaitingEntriesNow, getUnsentEntries } from './unsent'

/** Signs out on this device, even if the service can't be reached. With `all`, signs out on all other devices too. */
export async function signOut(all?: 1): Promise<void> {
  if (!(await confirmLeavingPage(LANG.SIGNS_OUT_ONCE_SENT)) || !session.user) return
  // Sent before the stored session is removed, because the request needs its token.
  const logoutRequest = waitBriefly(LoginService.logout({ all }).catch(console.warn))
  removeUnsentEntries()
  session.user = undefined
  // If another window has signed in with another account, the stored session belongs to that account and must stay.
  if (!isSessionReplaced()) endSession()
  await logoutRequest
  openSignIn()
}

/** Asks about unsent and unsaved changes. `consequence` tells the person what the app will do once all is sent. */
export const confirmLeavingPage = async (consequence: string) =>
  (await sendUnsentOrAskToDiscard(consequence)) && (await confirmLeaving())

async function sendUnsentOrAskToDiscard(consequence: string): Promise<boolean> {
  resendWaitingEntriesNow()
  const allSent = new Promise<void>((resolve) => watchEffect(() => getUnsentEntries().length || resolve()))
  await waitBriefly(allSent)
  if (!getUnsentEntries().length) return true
  const lines = [...getUnsentLines(getUnsentEntries()), consequence]
  const question = {
    heading: LANG.DISCARD_CHANGES,
    lines,
    okLabel: LANG.DISCARD,
    isDangerous: true,
    closesWhenSettled: allSent,
  }
  return Boolean(await prompts.confirm(question)) || !getUnsentEntries().length
}
