/*
 * Schedules a reminder shortly after the start, checks who is signed in, loads the ending
 * tenancies and shows them in a dialog. Two memories limit it: a set of rights objects stops the
 * scheduling after a reply has arrived, and an entry in local storage silences the popup for one
 * UTC day.
 */
import { AdminScreen } from '@/admin/shell/AdminScreen'
import type { Tenant } from '@/admin/customers/units/tenant/tenantRecord'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { isSuccess, parseListReply } from '@/common/http/reply'
import { openDialog } from '@/common/ui/dialogs/openDialog'

/** Prevents a second reminder until the person's rights are loaded again. `MOD` is then a new object. */
const rightsWithReminder = new WeakSet<object>()

/** Reminds an administrator of the tenancies that are about to end. */
export class TenantExpiry extends AdminScreen {
  override start(): void {
    const { MOD } = this.shell.rights
    if (MOD && !rightsWithReminder.has(MOD)) this.runLater('popup', 1000, this.showPopupForExpiryTenant)
  }

  async showPopupForExpiryTenant(): Promise<void> {
    // Serves as the storage key, such as "2024-05-01". It is taken once, so an answer given after
    // midnight still silences the day on which the reminder was opened.
    const utcDay = new Date().toISOString().slice(0, 10)
    if (localStorage.getItem(utcDay) || this.loggedinUser.role !== 'admin' || !this.hasPermission('TENMGT', 'C')) return

    const reply = await this.getResultIfLatest('expiry', ignoreFailure(DataService.getRequest('tenantexpirydetail')))
    // Read after the request, because the rights may have been replaced while it was running.
    // Without a reply nothing is marked, so a later start can try again.
    const { MOD } = this.shell.rights
    if (reply && MOD) rightsWithReminder.add(MOD)
    const tenants = isSuccess(reply) ? parseListReply<Tenant>(reply).rows : []
    if (!tenants.length) return
    const answer = await openDialog(
      () => import('./TenantExpiryDialog.vue'),
      { tenants },
      { ignoresOutsideClick: true },
    )
    if (answer?.dontShow) localStorage.setItem(utcDay, 'true')
  }
}
