// What the three reports ask of the payment service, and what they make of its rows.
import { getBillLines, parseBill, type Bill } from '@/admin/books/bill'
import { charges } from '@/admin/books/charge'
import { parsePayment } from '@/admin/books/payment'
import { parseJsonObject } from '@/common/format/decoded'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { getPlanId } from '@/common/society/plan'
import { getUnitPrefix, type UnitChoice } from '@/common/ui/inputs/unitChoice'
import { wholeDays, withRowsRead, type PaymentRow } from '../paymentRow'

export type ReportKind = 'payments' | 'bills' | 'canceled'

export interface ReportForm {
  units: UnitChoice
  from_date: string
  to_date: string
  mode?: string
  bill_type?: number
  o_bank?: number
}

export interface ReportRow extends PaymentRow {
  /** The bills that it settled, as JSON text. */
  bills?: unknown
  /** What those come to. */
  settled?: ReturnType<typeof settledBy>
  /** Who deleted it, as JSON text. */
  operated_by?: unknown
  deleted_at?: string | null
}

/** Charges that are printed from this place on are of the common areas; those before it, of electricity. */
const FIRST_CAM_PLACE = 10

/** What the bills that a payment settled come to. Without bills, the service sends a list in place of the map. */
function settledBy({ bills }: { bills?: unknown }) {
  const map = parseJsonObject<Record<string, Bill>>(bills)
  const settled = map && !Array.isArray(map) ? Object.values(map).filter(Boolean).map(parseBill) : []
  const lines = settled.flatMap(getBillLines).flatMap(({ chargeId, cur }) => {
    const charge = charges.findById(chargeId)
    return charge ? [{ ...cur, place: parseAmount(charge.disp_order) }] : []
  })
  const total = (of: (line: (typeof lines)[number]) => Amount) => sumAmounts(lines.map(of))
  return {
    invoices: settled.map(({ bill_no }) => bill_no),
    CAM: total(({ place, tamt }) => (place >= FIRST_CAM_PLACE ? tamt : 0)),
    elect: total(({ place, tamt }) => (place > 0 && place < FIRST_CAM_PLACE ? tamt : 0)),
    sgst: total(({ SGST }) => SGST),
    cgst: total(({ CGST }) => CGST),
  }
}

/** `get_all` takes no value. */
function pathOf(name: string, days: object, { units, mode }: ReportForm): string {
  const all = `${withQuery(DataService.societyPath(name), { ...days, flat_no: getUnitPrefix(units) })}&get_all`
  return withQuery(all, { mode })
}

async function paymentReport(form: ReportForm): Promise<unknown> {
  const path = pathOf('getpayments', wholeDays(form.from_date, form.to_date), form)
  return withRowsRead(
    await DataService.getPMTRequest(path, { bill_type: getPlanId(form.bill_type), o_bank: form.o_bank }),
  )
}

async function paymentBillReport(form: ReportForm): Promise<unknown> {
  const path = pathOf('getpaymentsandbillreport', wholeDays(form.from_date, form.to_date), form)
  const [reply] = await Promise.all([
    DataService.getPMTRequest(path, { bill_type: getPlanId(form.bill_type) }),
    charges.load(),
  ])
  return withRowsRead(reply, (sent: ReportRow) => ({ ...parsePayment(sent), settled: settledBy(sent) }))
}

async function cancledPaymentReport(form: ReportForm): Promise<unknown> {
  const { from_date, to_date } = form
  return withRowsRead(await DataService.postPMTRequest(pathOf('getdeletedpayments', { from_date, to_date }, form)))
}

export const REPORTS = { payments: paymentReport, bills: paymentBillReport, canceled: cancledPaymentReport }
