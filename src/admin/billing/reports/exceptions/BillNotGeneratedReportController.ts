import { charges } from '@/admin/books/charge'
import { fullmonthyear } from '@/common/format/billingMonths'
import { formatServerTime } from '@/common/format/dates'
import { parseJsonObject } from '@/common/format/parseJson'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { validateForm } from '@/common/ui/inputs/checks'
import { getUnitNumberPrefix } from '@/common/ui/inputs/unitChoice'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import { Pages } from '@/common/ui/lists/Pages'
import { presetLatestMonth, getDisplayUnit, getYearMonthDigits, type MonthSelection } from '../selection'

export interface UnbilledUnit {
  flat_no: string
  billing_month: string
  updated_at?: string
  /** Error codes as JSON text: either a list, or an object with charge ids as keys and lists of codes as values. */
  errors?: unknown
}

function describeErrors({ errors }: UnbilledUnit): string {
  const value = parseJsonObject(errors) ?? errors
  const isByCharge = value && typeof value === 'object' && !Array.isArray(value)
  const data = isByCharge ? Object.entries(value).map(([id, codes]) => ({ [charges.getName(id) || id]: codes })) : value
  return getRefusalReasons({ data }).join('; ')
}

export const UNBILLED_COLUMNS: Column<UnbilledUnit>[] = [
  { key: 'flat_no', label: LANG.UNIT_NO, text: (row) => getDisplayUnit(row.flat_no) },
  dateColumn('billing_month', LANG.BILLING_MONTH, fullmonthyear),
  dateColumn('updated_at', LANG.LAST_UPDATED, formatServerTime),
  { key: 'errors', label: LANG.ERROR, text: describeErrors, wide: true },
]

async function requestUnbilledUnits(selection: MonthSelection, page: number, size: number): Promise<ApiReply> {
  const [month, unitPrefix] = [getYearMonthDigits(selection), getUnitNumberPrefix(selection.units)]
  const path = unitPrefix
    ? encodedPath`getErrorByFlatClusterTower/${month}/${unitPrefix}`
    : encodedPath`getAllErrorData/${month}`
  const reply = await DataService.getRequest(path + encodedPath`/${page}/${size}`)
  if (reply?.status === 'warning') return { ...reply, status: 'error' }
  // If a successful reply has a message, there are no rows, and the message says why.
  const notice = isSuccess(reply) && getReplyMessage(reply)
  return notice ? { status: 'success', data: [], metadata: { notice } } : reply
}

/** Lists the units for which a bill run could not create a bill, with the reasons. */
export class BillNotGeneratedReportController extends Controller {
  billDetail: MonthSelection = { units: {}, billing_month: '' }
  /** The selection with which the shown list was loaded. */
  shownSelection?: MonthSelection
  readonly pages = this.addController(new Pages<UnbilledUnit, MonthSelection>(requestUnbilledUnits, { size: 20 }))

  /** The service's message if it sent no rows. */
  get notice(): string | undefined {
    return this.pages.metadata?.notice as string | undefined
  }

  override async start(): Promise<void> {
    void this.getResultIfLatest('charges', charges.load())
    if (await this.getResultIfLatest('month', presetLatestMonth(this.billDetail))) await this.getBillsNotGenerated()
  }

  async getBillsNotGenerated(): Promise<void> {
    if (this.validateMonth()) await this.loadUnbilledUnits({ ...this.billDetail })
  }

  /**
   * Lets the service update the list. The reply contains all units of the month, so the units that the person has
   * chosen are loaded separately.
   */
  async synchroniseReport(): Promise<void> {
    if (!this.validateMonth()) return
    const selection = { ...this.billDetail }
    const request = () =>
      DataService.getRequest(encodedPath`synchBillNotGeneratedReport/${getYearMonthDigits(selection)}`)
    if (await this.sendWrite('synchronise', request)) await this.loadUnbilledUnits(selection)
  }

  private validateMonth(): boolean {
    const text = LANG.PLEASE_SELECT_AT_LEAST_BILLING_CYCLE_AND_CLUSTER
    return validateForm([[!this.billDetail.billing_month, text, 'billing_month']])
  }

  private loadUnbilledUnits(selection: MonthSelection): Promise<void> {
    this.pages.clear()
    this.shownSelection = selection
    return this.pages.search(selection)
  }
}
