import { formatDate } from '@/common/format/dates'
import { parseAmount, formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, meansNoData, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { globalCons } from '@/common/society/globalCons'
import type { Fact } from '@/common/ui/fact'
import type { Bill } from './bill'

type Summary = Partial<Bill> & { paid_amount?: Amount }

/** An amount that is owed has the society's number of decimals; 0 and an advance have two. */
export function toFixed(value: Amount): string {
  const decimals = parseInt(String(globalCons.societyConfigurations?.bill_round))
  return formatMoney(value, { decimals: parseAmount(value) > 0 && decimals >= 0 ? decimals : 2 })
}

const ifSent = (value: Amount) => (value == null ? '' : toFixed(value))

/** Where a unit's billing stands. */
export class UnitSummary extends Controller {
  userSummary?: Summary
  /** Why there is none. */
  info?: string
  private asked?: [userId: number, plan?: number]

  get facts(): Fact[] {
    const { bill_no, bill_date, bill_due_date, amount, tax, paid_amount, bal_amt } = this.userSummary ?? {}
    return [
      [LANG.LAST_BILL_NO, bill_no],
      [LANG.LAST_BILL_DATE, formatDate(bill_date)],
      [LANG.DUE_DATE, formatDate(bill_due_date)],
      [LANG.AMOUNT, ifSent(amount == null ? null : sumAmounts([amount, tax]))],
      [LANG.PAID, ifSent(paid_amount)],
      [LANG.BALANCE, ifSent(bal_amt)],
    ]
  }

  /** False also when another unit was chosen since. */
  async load(userId: number, bill_type?: number): Promise<boolean> {
    this.clear()
    this.asked = [userId, bill_type]
    const request = DataService.getRequest<ApiReply<Summary>>(encodedPath`billing/summary/user/${userId}`, {
      bill_type,
    })
    const outcome = await this.replyOrReason('summary', request, (reply) => isSuccess(reply) || meansNoData(reply))
    if (!outcome) return false
    this.info = outcome.reason
    this.userSummary = outcome.reply?.data ?? undefined
    return Boolean(outcome.reply)
  }

  override reloadShownData(): void {
    if (this.asked) void this.load(...this.asked)
  }

  clear(): void {
    this.cancelPending('summary')
    this.userSummary = this.info = this.asked = undefined
  }
}
