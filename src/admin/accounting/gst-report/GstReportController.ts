import { Screen } from '@/admin/shell/Screen'
import { getCurrYM } from '@/common/format/billingMonths'
import { openWithSession } from '@/common/http/openWithSession'
import { settings } from '@/common/settings'

export class GstReportController extends Screen {
  form = { monthYear: getCurrYM('-') }

  generateReport(path = 'gstreport'): void {
    const [year, month] = this.form.monthYear.split('-').map(Number)
    if (month) openWithSession(settings.SERVER_URL + path, { month, year })
  }

  generateGSTR1(): void {
    this.generateReport('gstr1report')
  }
}
