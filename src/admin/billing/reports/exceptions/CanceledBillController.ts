import type { Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { createUnitFilter } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { presetLatestMonth, getYearMonthDigits, type MonthSelection } from '../selection'

export interface CanceledBill {
  flat_no: string
  billing_month: string
  sequence_no?: string | null
  cur_amt: Amount
  cur_tax: Amount
  remarks?: string | null
  canceled_by?: string | null
  canceled_at?: string | null
  /** The address of the bill's PDF. */
  url?: string | null
}

async function requestCanceledBills(selection: MonthSelection) {
  const query = { billing_month: getYearMonthDigits(selection), units: selection.units.cluster }
  const reply = await DataService.getRequest('cancledbill', query)
  return reply?.status === 'warning' ? { ...reply, status: 'error' } : reply
}

/** Lists a month's deleted bills, with who deleted them and why. */
export class CanceledBillController extends Controller {
  billDetail: MonthSelection = { units: {}, billing_month: '' }
  readonly list: LoadedList<CanceledBill, MonthSelection> = this.addController(
    new LoadedList(requestCanceledBills, this.isInSearchedUnits),
  )

  override async start(): Promise<void> {
    if (await this.getResultIfLatest('month', presetLatestMonth(this.billDetail))) await this.getCancledBill()
  }

  async getCancledBill(): Promise<void> {
    if (!validateForm([[!this.billDetail.billing_month, LANG.CANCELED_BILLS_NEED_CYCLE, 'billing_month']])) return
    await this.list.load({ ...this.billDetail })
  }

  /** The service can only filter by cluster, so this filters by tower and unit. */
  private isInSearchedUnits({ flat_no }: CanceledBill): boolean {
    const { tower, unit } = this.list.lastRequest?.search.units ?? {}
    return unit ? String(flat_no) === unit : createUnitFilter({ tower })(String(flat_no))
  }
}
