// What payment entry looks up about the unit that pays.
import { getBillLines } from '@/admin/books/bill'
import { parseAmount, roundAmount, sumAmounts } from '@/common/format/money'
import { isReceived, totalOf } from '../books/Books'
import { cyclesOf } from '../books/cycles'
import { asText, draftBill } from '../books/draftBill'
import { booksOf } from '../books/history'
import { findUnit, plansOf, unitsOf, type Unit } from '../books/plans'
import { listedBill, ofUnit } from '../books/routes'
import { refusal, success, type Handler, type Routes, type Site } from '../core/route'
import { unitRecord } from '../units/register'

const lastBillOf = (site: Site, unit: Unit, plan?: number) =>
  booksOf(site).bills.findLast(({ user_id, bill_type }) => user_id === unit.id && (!plan || bill_type === plan))

const paidAmount = ofUnit((unit, { query }, site) => {
  const bill = lastBillOf(site, unit, Number(query.bill_type))
  if (!bill) return []
  const since = booksOf(site).payments.filter(
    (one) => isReceived(one) && one.id > bill.id && one.user_id === unit.id && one.bill_type === bill.bill_type,
  )
  return { ...listedBill(bill), paid_amount: asText(totalOf(since)) }
})

/** 18 % a year on what is owed, from the last bill's due date. */
const interest: Handler = ({ body }, site) => {
  const unit = findUnit(site, body.user_id)
  const bill = unit && lastBillOf(site, unit, body.bill_type)
  if (!bill) return refusal('This unit has no bill.')
  const days = Math.max(0, (Date.parse(body.date) - Date.parse(bill.bill_due_date)) / 86_400_000)
  const owed = Math.max(0, booksOf(site).outstanding(unit, body.bill_type))
  return success({ interest: { 'Late Interest': asText(roundAmount((owed * 0.18 * days) / 365)) } })
}

/** The amount settles the last bill's charges in their order. */
const allocation = ofUnit((unit, { params }, site) => {
  const bill = lastBillOf(site, unit)
  if (!bill) return refusal('This unit has no bill.')
  let left = parseAmount(params.amount)
  const lines = getBillLines(bill).map(({ chargeId, cur }) => {
    const due = sumAmounts([cur.tamt, cur.ttax])
    const rec = Math.max(0, Math.min(left, due))
    left = sumAmounts([left, -rec])
    return [chargeId, { rec, bal: asText(sumAmounts([due, -rec])), metered: 0 }]
  })
  return success(Object.fromEntries(lines))
})

const singleCharge: Handler = ({ body }, site) => {
  const cycle = cyclesOf(site).findLast(({ bill_type }) => Number(bill_type) === body.bill_type)
  if (!cycle) return refusal('Choose a plan that has a billing cycle.')
  const units = unitsOf(site).filter(({ flat_no }) => flat_no.startsWith(body.unit_like ?? ''))
  const metadata: Record<string, string> = {}
  const rows = units.flatMap((unit) => {
    const bill = draftBill(site, unit, cycle)
    const line = typeof bill === 'string' ? undefined : bill.bill?.[body.charge_id]
    if (typeof bill === 'string') metadata[unit.flat_no] = bill
    return line ? [{ flat_no: unit.flat_no, tamt: line.cur.tamt, ttax: line.cur.ttax }] : []
  })
  return rows.length ? { ...success(rows), metadata } : refusal('None of these units has this charge on this plan.')
}

export const payerRoutes: Routes = {
  'GET main/:society/billtypeidsbyunit': ({ query }, site) => {
    const unit = findUnit(site, query.unit_no)
    return success(unit ? plansOf(site, unit).map(({ id }) => id) : [])
  },
  'GET main/userDetails/:unit': ({ params }, site) => {
    const unit = findUnit(site, params.unit)
    return unit ? [unitRecord(site, unit)] : []
  },
  'GET main/getUserPaidAmount/:unit': paidAmount,
  'POST main/calculateInterest': interest,
  'GET main/userMeterCharge/:unit/:amount/:date': allocation,
  'GET main/userMeterCharge/:unit/:amount/:date/:cheque': allocation,
  'POST main/calcsinglecharge': singleCharge,
  'POST meter/v1/society/:society/meteruser': () => success({ meter: null }),
}
