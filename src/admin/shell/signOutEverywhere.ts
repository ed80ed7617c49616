import { LANG } from '@/common/language/texts'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { confirmLeaving } from '@/common/ui/dialogs/backStack'
import type { SessionController } from './SessionController'

export async function signOutEverywhere(session: SessionController): Promise<void> {
  const question = { heading: LANG.SIGN_OUT_EVERYWHERE, lines: [LANG.SIGN_OUT_EVERYWHERE_QUESTION] }
  if (!(await confirmLeaving()) || !(await openPrompt({ ...question, okLabel: LANG.SIGN_OUT, isDangerous: true })))
    return
  const onAllDevices = 1
  await session.logout(onAllDevices)
}
