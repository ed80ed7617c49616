// Bills, payments and notes over a period, charge by charge.
import { getBillLines, type Bill, type ChargeAmounts } from '@/admin/books/bill'
import type { Payment } from '@/admin/books/payment'
import { parseAmount, roundAmount, sumAmounts } from '@/common/format/money'
import { dateOf, isBill, isReversal, totalOf, type Entry } from '../books/Books'
import { asText } from '../books/draftBill'
import { booksOf } from '../books/history'
import { isDayBetween } from '../core/records'
import { pagedReply, refusal, type Call, type Handler, type Routes, type Site } from '../core/route'
import { isLike, unitsLike } from './monthBills'
import { dayBefore, KINDS } from './summary'

type Type = 'Bill' | keyof typeof KINDS
type Share = readonly [chargeId: number, figures: ChargeAmounts]

const FIGURES = ['tamt', 'SGST', 'CGST'] as const

const sharesOfBill = (bill: Bill) => getBillLines(bill).map(({ chargeId, cur }): Share => [chargeId, cur])

const paidBy = (payment: Payment) => parseAmount(payment.amount) * (isReversal(payment) ? -1 : 1)

/** A payment is spread over the charges of its plan's last bill, in proportion. The first takes what rounding leaves. */
function sharesOfPayment(site: Site, payment: Payment): Share[] {
  const bill = booksOf(site).bills.findLast(
    ({ user_id, bill_type, bill_date }) =>
      user_id === payment.user_id && bill_type === payment.bill_type && bill_date <= dateOf(payment),
  )
  if (!bill) return []
  const part = paidBy(payment) / (sumAmounts([bill.cur_amt, bill.cur_tax]) || 1)
  const shares = sharesOfBill(bill).map(([id, cur]): Share => [
    id,
    Object.fromEntries(FIGURES.map((name) => [name, roundAmount(parseAmount(cur[name]) * part)])),
  ])
  const first = shares[0]?.[1]
  if (first)
    first.tamt = sumAmounts([first.tamt, paidBy(payment), -sumAmounts(shares.flatMap(([, rec]) => Object.values(rec)))])
  return shares
}

/** The entries' figures, added up by charge id. */
function byCharge(site: Site, entries: readonly Entry[]): Record<number, ChargeAmounts> {
  const totals: Record<number, ChargeAmounts> = {}
  const shares = entries.flatMap((entry) => (isBill(entry) ? sharesOfBill(entry) : sharesOfPayment(site, entry)))
  for (const [id, figures] of shares)
    totals[id] = Object.fromEntries(FIGURES.map((name) => [name, sumAmounts([totals[id]?.[name], figures[name]])]))
  return totals
}

function breakdown(site: Site, entries: readonly Entry[], type: Type) {
  const side = type === 'Bill' ? 'cur' : 'rec'
  return Object.fromEntries(Object.entries(byCharge(site, entries)).map(([id, figures]) => [id, { [side]: figures }]))
}

function entriesOf(type: Type, { params: { from = '', to = '', like } }: Call, site: Site): Entry[] {
  const { bills, payments } = booksOf(site)
  const entries: Entry[] = type === 'Bill' ? bills : payments.filter(KINDS[type])
  return entries.filter((entry) => isLike(entry, like) && isDayBetween(dateOf(entry), from, to))
}

const NOTHING = refusal('No record found.')

const ofOneUnit =
  (type: Type): Handler =>
  (call, site) => {
    const rows = entriesOf(type, call, site).map((entry) => {
      const [display_unit_no, figures] = [entry.flat_no, JSON.stringify(breakdown(site, [entry], type))]
      if (isBill(entry)) return { display_unit_no, bill_due_date: entry.bill_due_date, bill: figures }
      const row = {
        display_unit_no,
        transaction_date: dateOf(entry),
        amount: asText(paidBy(entry)),
        remarks: entry.remarks,
      }
      return type === 'Payment' ? { ...row, item_payment: figures } : row
    })
    return rows.length ? pagedReply(rows, call) : NOTHING
  }

const ofManyUnits =
  (type: Type): Handler =>
  (call, site) => {
    const entries = entriesOf(type, call, site)
    if (!entries.length) return NOTHING
    const found = new Set(entries.map(({ user_id }) => user_id))
    const page = pagedReply(
      unitsLike(site).filter(({ id }) => found.has(id)),
      call,
    )
    const isNote = type === 'Debit' || type === 'Credit'
    const data = page.data.map((unit) => {
      const own = entries.filter(({ user_id }) => user_id === unit.id)
      if (isNote) return { flat_no: unit.flat_no, name: unit.name, amount: asText(totalOf(own as Payment[])) }
      const [opn_amt, bal_amt] = [dayBefore(call.params.from!), call.params.to].map((day) =>
        booksOf(site).outstanding(unit, null, day),
      )
      return {
        unitNo: unit.flat_no,
        currentCharges: JSON.stringify({ ...breakdown(site, own, type), opn_amt, bal_amt }),
      }
    })
    return { ...page, data, metadata: { ...page.metadata, sum: isNote ? undefined : byCharge(site, entries) } }
  }

export const chargeReportRoutes: Routes = Object.fromEntries(
  (['Bill', 'Payment', 'Debit', 'Credit'] as const).flatMap((type) => [
    [`GET main/get${type}DetailsByUnit/:from/:to/:like/:page/:perPage`, ofOneUnit(type)],
    [`GET main/get${type}DetailsLikeUnit/:from/:to/:like/:page/:perPage`, ofManyUnits(type)],
    [`GET main/get${type}DetailsBySociety/:from/:to/:page/:perPage`, ofManyUnits(type)],
  ]),
)
