import { markRaw } from 'vue'
import { CONSTANTS } from '@/common/constants'
import { parseAmount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { containsList, meansNoData } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { Table } from '@/common/ui/lists/Table'
import { queryString } from '@/common/ui/search/queryString'
import { chooseLastMonth, selectionInWords, type MonthSelection } from '../selection'
import { billsOf, totalsOf, towersOf, type MonthBill, type ReportDetail, type TowerFigures } from './monthFigures'

/** The bills of one month with what was paid on them, by unit and by tower. */
export class BillReportController extends Controller {
  form: MonthSelection = { units: {}, billing_month: '' }
  isUnpaid = false
  /** The report on show, with what was searched for in words. */
  shown?: { source: MonthBill[]; towerSummary: TowerFigures[]; searched: string }
  /** Why the last search brought no report. */
  reason?: string
  readonly table: Table<MonthBill> = new Table(() => this.data)

  get data(): MonthBill[] {
    const source = this.shown?.source ?? []
    return this.isUnpaid ? source.filter(({ pay }) => parseAmount(pay) <= 0) : source
  }

  get billSummary() {
    return totalsOf(this.data)
  }

  override async start(): Promise<void> {
    if (await this.latestResult('month', chooseLastMonth(this.form))) await this.searchItems()
  }

  async searchItems(): Promise<void> {
    const searched = selectionInWords(this.form)
    const { query, message = '' } = queryString('YearMonth', [this.form.billing_month, this.form.units.tower])
    if (!validateForm([[message, message, 'billing_month']])) return
    const request = DataService.getRequest<ReportDetail>(`reportDetail${query}`)
    const found = request.then((reply) => (meansNoData(reply) ? { detail: [] } : reply))
    const outcome = await this.replyOrReason('report', found, (reply) => containsList(reply?.detail))
    if (outcome) this.reason = outcome.reason
    if (!outcome?.reply) return
    this.shown = markRaw({ source: billsOf(outcome.reply), towerSummary: towersOf(outcome.reply), searched })
    this.table.goTo(1)
  }

  async uploadPdf(): Promise<void> {
    await askQuestion({
      heading: LANG.UPLOAD_PDF,
      fields: { file: { type: 'file', label: LANG.BILL_REPORT, required: true } },
      onSave: ({ file }) =>
        this.sendWrite('upload', () =>
          DataService.uploadCSVRequest('sendBillReport', file, { msg: CONSTANTS.MSG_BILL }),
        ),
    })
  }
}
