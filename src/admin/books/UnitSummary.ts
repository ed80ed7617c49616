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

/** Amounts above 0, which the unit owes, get the society's number of decimals. All other amounts get two decimals. */
export function toFixed(value: Amount): string {
  const decimals = parseInt(String(globalCons.societyConfigurations?.bill_round))
  return formatMoney(value, { decimals: parseAmount(value) > 0 && decimals >= 0 ? decimals : 2 })
}

const formatIfPresent = (value: Amount) => (value == null ? '' : toFixed(value))

/** The summary of a unit's last bill and what was paid for it. */
export class UnitSummary extends Controller {
  userSummary?: Summary
  failureReason?: string
  private lastArguments?: [userId: number, plan?: number]

  get facts(): Fact[] {
    const { bill_no, bill_date, bill_due_date, amount, tax, paid_amount, bal_amt } = this.userSummary ?? {}
    return [
      [LANG.LAST_BILL_NO, bill_no],
      [LANG.LAST_BILL_DATE, formatDate(bill_date)],
      [LANG.DUE_DATE, formatDate(bill_due_date)],
      [LANG.AMOUNT, formatIfPresent(amount == null ? null : sumAmounts([amount, tax]))],
      [LANG.PAID, formatIfPresent(paid_amount)],
      [LANG.BALANCE, formatIfPresent(bal_amt)],
    ]
  }

  /** Returns false if the load failed, or if another unit was selected meanwhile. */
  async load(userId: number, bill_type?: number): Promise<boolean> {
    this.clear()
    this.lastArguments = [userId, bill_type]
    const request = DataService.getRequest<ApiReply<Summary>>(encodedPath`billing/summary/user/${userId}`, {
      bill_type,
    })
    const outcome = await this.getReplyOrFailureReason(
      'summary',
      request,
      (reply) => isSuccess(reply) || meansNoData(reply),
    )
    if (!outcome) return false
    this.failureReason = outcome.reason
    this.userSummary = outcome.reply?.data ?? undefined
    return Boolean(outcome.reply)
  }

  override reloadShownData(): void {
    if (this.lastArguments) void this.load(...this.lastArguments)
  }

  clear(): void {
    this.cancelReadsAndTimers('summary')
    this.userSummary = this.failureReason = this.lastArguments = undefined
  }
}
