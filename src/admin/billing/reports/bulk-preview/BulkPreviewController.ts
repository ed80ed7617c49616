import { fullmonthyear } from '@/common/format/billingMonths'
import { formatServerTime } from '@/common/format/dates'
import { parseAmount, type Amount } from '@/common/format/money'
import { withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { hasNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { confirmDeletion } from '@/common/ui/dialogs/ask'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import { getUnitNumberPrefix } from '@/common/ui/inputs/unitChoice'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import { getBillPreviewURL, PREVIEW_PATH, validatePreview } from '../openMonthFiles'
import { getUnitSelected, describeUnits, type MonthSelection } from '../selection'

const STATUS_INTERVAL_MS = 10_000
const intervalMaxCount = 30

interface StoredPreview {
  flat_no: string
  billing_month: string
  amount: Amount
  bill_date: string
  created_at: string
}

const STATUS_COLUMNS: Column<StoredPreview>[] = [
  { key: 'flat_no', label: LANG.UNIT_NO },
  dateColumn('billing_month', LANG.BILLING_MONTH, fullmonthyear),
  amountColumn('amount', LANG.AMOUNT),
  dateColumn('bill_date', LANG.BILL_DATE),
  dateColumn('created_at', LANG.GENERATE, formatServerTime),
]

/** When previews are started or deleted, the reply may have no status. So only the status "error" is a refusal. */
const isNotRefused = (reply?: ApiReply) => reply?.status !== 'error'

/** Lets the service calculate and store the preview bills of many units, and shows its progress. */
export class BulkPreviewController extends Controller {
  /** The checkbox "Skip". It adds `skip=1` to the preview request. Only the service knows what is then skipped. */
  skip = false
  /** The number of finished previews and of all previews. `unitsText` names the chosen tower, cluster or flat. */
  COUNT = { done: 0, total: 0, unitsText: '' }
  polledUnits?: string
  progressFailure?: string

  constructor(readonly getSelection: () => MonthSelection) {
    super()
  }

  get percentage(): number {
    const { done, total } = this.COUNT
    return total ? (done / total) * 100 : 0
  }

  async startPreview(): Promise<void> {
    const selection = { ...this.getSelection() }
    if (this.isPending('start') || !validatePreview(selection)) return
    this.resetCount(selection)
    this.startStatusCheck(selection)
    const address = withQuery(getBillPreviewURL(selection, PREVIEW_PATH), { skip: this.skip ? 1 : undefined })
    // A long run can continue after its request has timed out. So a failed request doesn't end the polling, but a
    // refusal does.
    const request = async () => {
      const reply = await DataService.getRequest(address)
      if (!isNotRefused(reply)) this.stopStatusCheck()
      return reply
    }
    await this.sendWrite('start', request, { isAccepted: isNotRefused, successText: false })
  }

  checkPreviewStatus(): Promise<void> {
    return this.loadPreviewProgress(this.getSelection())
  }

  async deletePreview(): Promise<void> {
    const selection = { ...this.getSelection() }
    const lines = [LANG.DELETE_PREVIEWS_QUESTION, describeUnits(selection)]
    if (!(await confirmDeletion(lines, LANG.WARNING))) return
    const request = () => DataService.getRequest('deletepreview', { unit_like: getUnitSelected(selection) })
    if (await this.sendWrite('delete', request, { isAccepted: isNotRefused, place: 'snackbar' }))
      await this.loadPreviewProgress(selection)
  }

  async openDataTableModal(): Promise<void> {
    await showPagedTable<StoredPreview>({
      heading: LANG.PREVIEW_BILL_STATUS,
      columns: STATUS_COLUMNS,
      unit: ['tower', 'unit'],
      load: ({ units }, page_no) =>
        DataService.getRequest('previewstatus', { page_no, unit_no: getUnitNumberPrefix(units) || undefined }),
    })
  }

  private resetCount(selection: MonthSelection): void {
    this.cancelReadsAndTimers('count')
    this.progressFailure = undefined
    this.COUNT = { done: 0, total: 0, unitsText: describeUnits(selection) }
  }

  /** Polls the progress of the units for which the preview was started, even if the person then chooses other units. */
  private startStatusCheck(selection: MonthSelection): void {
    let checkCount = 0
    this.polledUnits = getUnitSelected(selection)
    this.runRepeatedly('status', STATUS_INTERVAL_MS, () => {
      if (++checkCount === intervalMaxCount) this.stopStatusCheck()
      return this.loadPreviewProgress(selection)
    })
  }

  private stopStatusCheck(): void {
    this.cancelReadsAndTimers('status')
    this.polledUnits = undefined
  }

  private async loadPreviewProgress(selection: MonthSelection): Promise<void> {
    const [unit_like, unitsText] = [getUnitSelected(selection), describeUnits(selection)]
    const request = DataService.getRequest<ApiReply<{ done?: Amount; total?: Amount }>>('checkpreviewcount', {
      unit_like,
    })
    const outcome = await this.getReplyOrFailureReason(
      'count',
      request,
      (reply) => hasNoError(reply) && Boolean(reply.data),
    )
    if (!outcome) return
    this.progressFailure = outcome.reason
    const counts = outcome.reply?.data
    if (!counts) return
    this.COUNT = { done: parseAmount(counts.done), total: parseAmount(counts.total), unitsText }
    if (unit_like === this.polledUnits && this.percentage >= 100) this.stopStatusCheck()
  }
}
