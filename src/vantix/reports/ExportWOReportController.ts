import { getYMD, subtractnoofdays } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { PMService } from '../api/PMService'
import { isSupportStaff } from '../frame/isSupportStaff'

const MAX_DAYS = 90

/**
 * The dialogs that export maintenance plans and work orders. The screen keeps this controller, so that the chosen dates
 * are still there when a dialog is opened again.
 */
export class ExportWOReportController extends Controller {
  form = { from: getYMD(subtractnoofdays(new Date(), 6)), to: today(), category_uuid: '', future_wo: false }

  async openPmExport(): Promise<void> {
    await openDialog(() => import('./ExportPm.vue'), { exports: this })
  }

  async openWoExport(): Promise<void> {
    await openDialog(() => import('./ExportWo.vue'), { exports: this })
  }

  downloadAllPms(): void {
    PMService.exportAllPms()
  }

  downloadWorkOrdersByCategory(): void {
    const { from, to, category_uuid, future_wo } = this.form
    if (!validateForm([...this.periodChecks, [!category_uuid, LANG.SELECT_ANY_CATEGORY, 'category_uuid']])) return
    const period = { from: `${from} 00:00:00`, to: `${to} 23:59:59` }
    PMService.downloadMultipleWoReport({ ...period, category_uuid, future_wo: future_wo ? 1 : 0 })
  }

  downloadWorkOrders(): void {
    const { from, to } = this.form
    if (validateForm(this.periodChecks)) PMService.downloadWOReport({ from, to })
  }

  private get periodChecks(): Check[] {
    if (isSupportStaff()) return []
    const { from, to } = this.form
    return [
      [from > to, LANG.FROM_AFTER_TO_DATE, 'from'],
      [from < getYMD(subtractnoofdays(to, MAX_DAYS)), LANG.MAX_90_DAYS_EXPORT, 'from'],
    ]
  }
}
