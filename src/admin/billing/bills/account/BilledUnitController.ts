import { Outstanding } from '@/admin/books/Outstanding'
import type { Payment } from '@/admin/books/payment'
import { loadPayments } from '@/admin/books/paymentRequests'
import { createStatementPages } from '@/admin/books/statement'
import { UnitSummary } from '@/admin/books/UnitSummary'
import { today } from '@/common/format/dates'
import type { Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { isSuccess, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LoadedList } from '@/common/ui/lists/LoadedList'

export interface BilledUnit {
  id: number
  flat_no: string
}

export interface Reading {
  date_time?: string
  grid?: Amount
  dg?: Amount
}

const MAX_ROWS = 10

async function lastTenPayment(flat_no: string) {
  // `flat_no_x` limits the search to exactly this unit. With `flat_no` alone, A-101 would also find A-1011.
  const query = { flat_no, flat_no_x: flat_no, per_page: MAX_ROWS, page_no: 1 }
  const reply = await loadPayments(query)
  return isSuccess(reply) ? reply : { status: 'error', message: getReplyMessage(reply) ?? LANG.NO_PAYMENTS_FOUND }
}

/** The account of one unit: its balance, its latest entries and payments, and its meter reading. */
export class BilledUnitController extends Controller {
  unit?: BilledUnit
  private plan?: number
  reading?: Reading
  readonly summary = this.addController(new UnitSummary())
  readonly outstanding = this.addController(new Outstanding())
  readonly userLastTenTrans = this.addController(createStatementPages(MAX_ROWS))
  readonly lastPayments = this.addController(new LoadedList<Payment, string>(lastTenPayment))

  /** With `plan`, the balance and the summary cover only that plan. */
  loadUnitAccount(unit?: BilledUnit, plan?: number): void {
    this.cancelReadsAndTimers('reading')
    for (const part of [this.summary, this.outstanding, this.userLastTenTrans, this.lastPayments]) part.clear()
    Object.assign(this, { unit, plan, reading: undefined })
    if (!unit) return
    void this.outstanding.load(unit, { plan, untilDate: today() })
    void this.userLastTenTrans.search({ unit })
    void this.lastPayments.load(unit.flat_no)
    void this.unitSummary()
    void this.loadLatestReading(unit)
  }

  async unitSummary(): Promise<void> {
    if (this.unit) await this.summary.load(this.unit.id, this.plan)
  }

  /** Loads the latest meter reading. A failure shows no error, because many units have no meter. */
  private async loadLatestReading({ flat_no }: BilledUnit): Promise<void> {
    const request = DataService.getMeterRequest<ApiReply<Reading>>(
      DataService.societyPath(encodedPath`unit/${flat_no}/reading`),
    )
    const reply = await this.getResultIfLatest('reading', ignoreFailure(request))
    if (isSuccess(reply)) this.reading = reply!.data
  }
}
