import { charges } from '@/admin/books/charge'
import { fullmonthyear } from '@/common/format/billingMonths'
import { formatStamp } from '@/common/format/dates'
import { decoded } from '@/common/format/decoded'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, messageOf, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { reasonsOf } from '@/common/society/reasonsOf'
import { passes } from '@/common/ui/inputs/checks'
import { unitLike } from '@/common/ui/inputs/unitChoice'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import { Pages } from '@/common/ui/lists/Pages'
import { chooseLastMonth, displayedUnit, monthOf, type MonthSelection } from '../selection'

export interface UnbilledUnit {
  flat_no: string
  billing_month: string
  updated_at?: string
  /** JSON text: error codes, as a list or by the id of the charge that failed. */
  errors?: unknown
}

function errorsInWords({ errors }: UnbilledUnit): string {
  const value = decoded(errors) ?? errors
  const isByCharge = value && typeof value === 'object' && !Array.isArray(value)
  const data = isByCharge ? Object.entries(value).map(([id, codes]) => ({ [charges.nameOf(id) || id]: codes })) : value
  return reasonsOf({ data }).join('; ')
}

export const UNBILLED_COLUMNS: Column<UnbilledUnit>[] = [
  { key: 'flat_no', label: LANG.UNIT_NO, text: (row) => displayedUnit(row.flat_no) },
  dateColumn('billing_month', LANG.BILLING_MONTH, fullmonthyear),
  dateColumn('updated_at', LANG.LAST_UPDATED, formatStamp),
  { key: 'errors', label: LANG.ERROR, text: errorsInWords, wide: true },
]

async function loadPage(selection: MonthSelection, page: number, size: number): Promise<ApiReply> {
  const [month, key] = [monthOf(selection), unitLike(selection.units)]
  const path = key ? at`getErrorByFlatClusterTower/${month}/${key}` : at`getAllErrorData/${month}`
  const reply = await DataService.getRequest(path + at`/${page}/${size}`)
  if (reply?.status === 'warning') return { ...reply, status: 'error' }
  // A success in words says why there are no rows.
  const notice = isSuccess(reply) && messageOf(reply)
  return notice ? { status: 'success', data: [], metadata: { notice } } : reply
}

/** The units whose bill a run could not make, and why. */
export class BillNotGeneratedReportController extends Controller {
  billDetail: MonthSelection = { units: {}, billing_month: '' }
  /** The selection of the list on show. */
  searched?: MonthSelection
  readonly pages = this.has(new Pages<UnbilledUnit, MonthSelection>(loadPage, { size: 20 }))

  /** What the service says in place of rows. */
  get notice(): string | undefined {
    return this.pages.metadata?.notice as string | undefined
  }

  override async start(): Promise<void> {
    void this.newest('charges', charges.load())
    if (await this.newest('month', chooseLastMonth(this.billDetail))) await this.getBillsNotGenerated()
  }

  async getBillsNotGenerated(): Promise<void> {
    if (this.hasMonth()) await this.show({ ...this.billDetail })
  }

  /** The reply would list the whole month, so it is ignored and the chosen units are searched again. */
  async synchroniseReport(): Promise<void> {
    if (!this.hasMonth()) return
    const selection = { ...this.billDetail }
    const request = () => DataService.getRequest(at`synchBillNotGeneratedReport/${monthOf(selection)}`)
    if (await this.send('synchronise', request)) await this.show(selection)
  }

  private hasMonth(): boolean {
    const text = LANG.PLEASE_SELECT_AT_LEAST_BILLING_CYCLE_AND_CLUSTER
    return passes([[!this.billDetail.billing_month, text, 'billing_month']])
  }

  private show(selection: MonthSelection): Promise<void> {
    this.pages.clear()
    this.searched = selection
    return this.pages.search(selection)
  }
}
