import { requestNotificationPermission, getNotificationPermission } from '@/common/phone/webPush'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { isMainWebHost, registerForPush } from './pushRegistration'

const INVITATION_DELAY_MS = 5000

/** If the person has not decided yet whether to allow push messages, a dialog asks after a few seconds. */
export function checkPnPermission(): void {
  if (getNotificationPermission() === 'granted') registerForPush()
  else setTimeout(() => getNotificationPermission() === 'default' && openPnCheckPopup(), INVITATION_DELAY_MS)
}

export async function allowAction(): Promise<void> {
  const answer = await requestNotificationPermission()
  if (!answer) return
  if (answer === 'denied') void openPnCheckPopup({ denied: true })
  registerForPush()
}

async function openPnCheckPopup({ denied = false } = {}): Promise<void> {
  if (!isMainWebHost()) return
  const isAccepted = await openDialog(() => import('./PermissionDialog.vue'), { denied }, { size: 'sm' })
  // After a denial, the browser would refuse again without asking the person, so the permission is not requested again.
  if (isAccepted && !denied) await allowAction()
}
