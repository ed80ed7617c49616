import { AdminScreen } from '@/admin/shell/AdminScreen'
import { getCurrYM } from '@/common/format/billingMonths'
import { openWithSession } from '@/common/http/openWithSession'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import { validateForm } from '@/common/ui/inputs/checks'

export class GstReportController extends AdminScreen {
  form = { monthYear: getCurrYM('-') }

  generateReport(path = 'gstreport'): void {
    const { monthYear } = this.form
    if (!validateForm([[!monthYear, LANG.SELECT_MONTH, 'monthYear']])) return
    const [year, month] = monthYear.split('-').map(Number)
    openWithSession(settings.SERVER_URL + path, { month, year })
  }

  generateGSTR1(): void {
    this.generateReport('gstr1report')
  }
}
