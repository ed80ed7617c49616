// All that the page does besides drawing its first screen. This file is fetched once that screen is drawn.
import { handleBackButton } from '@/common/ui/dialogs/backButton'
import { checkAppUpdates } from '@/common/ui/updates/checkAppUpdates'
import { LANG } from '@/common/language/texts'
import { hideSplash, onDeviceReady } from '@/common/phone/device'
import { startPush } from '@/common/phone/push'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { SocietyController } from '@/common/society/SocietyController'
import { loadSite } from '@/vantix/frame/loadSite'
import { confirmLeavingPage } from '@/vantix/frame/signOut'
import { startSession } from '@/vantix/frame/startSession'
import { checkPnPermission } from '../notifications/pushPermission'

export { signOut } from '@/vantix/frame/signOut'

/** Answers the society, whose record and look-ups are then on their way. */
export function startAfterFirstScreen(user: SessionRecord, openUsableSite: () => boolean): SocietyController {
  void startSession({ openUsableSite: openUsableSite, loadSite })
  const society = new SocietyController(user)
  void society.load()
  void society.initGlobalConstant()

  hideSplash()
  handleBackButton(() => confirmLeavingPage(LANG.CLOSES_ONCE_SENT))
  onDeviceReady(checkAppUpdates)
  void startPush()

  checkPnPermission()
  if (!window.phoneBridge) navigator.serviceWorker?.register('service-worker.js').catch(console.info)
  return society
}
