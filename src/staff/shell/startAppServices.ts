// Everything that the page does after its first screen is shown. This file is loaded only then.
import { handleBackButton } from '@/common/ui/dialogs/backButton'
import { checkAppUpdates } from '@/common/ui/updates/checkAppUpdates'
import { LANG } from '@/common/language/texts'
import { hideSplash, onDeviceReady } from '@/common/phone/device'
import { startPushNotifications } from '@/common/phone/push'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { SocietyController } from '@/common/society/SocietyController'
import { loadSite } from '@/vantix/frame/loadSite'
import { confirmLeavingPage } from '@/vantix/frame/signOut'
import { startSession } from '@/vantix/frame/startSession'
import { checkPnPermission } from '../notifications/pushPermission'

export { signOut } from '@/vantix/frame/signOut'

/** The returned controller is still loading the society's data. */
export function startAppServices(user: SessionRecord, openSiteAndCheckSetUp: () => boolean): SocietyController {
  void startSession({ openSiteAndCheckSetUp, loadSite })
  const society = new SocietyController(user)
  void society.load()
  void society.initGlobalConstant()

  hideSplash()
  handleBackButton(() => confirmLeavingPage(LANG.CLOSES_ONCE_SENT))
  onDeviceReady(checkAppUpdates)
  void startPushNotifications()

  checkPnPermission()
  if (!window.phoneBridge) navigator.serviceWorker?.register('service-worker.js').catch(console.info)
  return society
}
