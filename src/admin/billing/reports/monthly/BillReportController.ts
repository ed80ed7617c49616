import { markRaw } from 'vue'
import { CONSTANTS } from '@/common/constants'
import { parseAmount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { containsList, meansNoData } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { Table } from '@/common/ui/lists/Table'
import { queryString } from '@/common/ui/search/queryString'
import { presetLatestMonth, describeSelection, type MonthSelection } from '../selection'
import {
  parseBills,
  sumBillFigures,
  createTowerFigures,
  type MonthBill,
  type ReportDetail,
  type TowerFigures,
} from './monthFigures'

/** The bills of one month and the payments for them, by unit and by tower. */
export class BillReportController extends Controller {
  form: MonthSelection = { units: {}, billing_month: '' }
  isUnpaid = false
  /** The report that is shown. `description` names the month and the units that it covers. */
  shownReport?: { source: MonthBill[]; towerSummary: TowerFigures[]; description: string }
  failureReason?: string
  readonly table: Table<MonthBill> = new Table(() => this.data)

  get data(): MonthBill[] {
    const source = this.shownReport?.source ?? []
    return this.isUnpaid ? source.filter(({ pay }) => parseAmount(pay) <= 0) : source
  }

  get billSummary() {
    return sumBillFigures(this.data)
  }

  override async start(): Promise<void> {
    if (await this.getResultIfLatest('month', presetLatestMonth(this.form))) await this.searchItems()
  }

  async searchItems(): Promise<void> {
    const description = describeSelection(this.form)
    const { query, message = '' } = queryString('YearMonth', [this.form.billing_month, this.form.units.tower])
    if (!validateForm([[message, message, 'billing_month']])) return
    const request = DataService.getRequest<ReportDetail>(`reportDetail${query}`)
    const reportRequest = request.then((reply) => (meansNoData(reply) ? { detail: [] } : reply))
    const outcome = await this.getReplyOrFailureReason('report', reportRequest, (reply) => containsList(reply?.detail))
    if (outcome) this.failureReason = outcome.reason
    if (!outcome?.reply) return
    this.shownReport = markRaw({
      source: parseBills(outcome.reply),
      towerSummary: createTowerFigures(outcome.reply),
      description,
    })
    this.table.goToPage(1)
  }

  async uploadPdf(): Promise<void> {
    await openPrompt({
      heading: LANG.UPLOAD_PDF,
      fields: { file: { type: 'file', label: LANG.BILL_REPORT, required: true } },
      onSave: ({ file }) =>
        this.sendWrite('upload', () =>
          DataService.uploadCSVRequest('sendBillReport', file, { msg: CONSTANTS.MSG_BILL }),
        ),
    })
  }
}
