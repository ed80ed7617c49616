// How the service works out a bill. The demo site knows flat rates only: no slabs, formulas or interest.
import type { Bill, BillLine } from '@/admin/books/bill'
import type { Charge } from '@/admin/books/charge'
import type { Cycle } from '@/admin/books/cycle'
import { amount, money, round, sum, type Amount } from '@/common/format/money'
import { isSet } from '@/common/society/records'
import type { Site } from '../core/route'
import { nth } from '../core/sample'
import { addressOf } from '../society/records'
import { chargesOf, taxOn } from './charges'
import { plansOf, type Unit } from './plans'
import { readingOn } from './readings'
import { isSuspended, termsOf } from './unitTerms'

/** A bill's own period. `raiseBill` gives it its number and the arrears. */
export type Draft = Omit<Bill, 'id' | 'bill_no' | 'amount' | 'tax'>

/** An amount as the services send it. */
export const asText = (value: Amount) => money(value, { grouped: false })

/** In square feet. Units that lie above each other are alike. */
export const areaOf = ({ flat_no }: Unit) => nth([1675, 850, 1020, 1185, 1420], Number(flat_no.at(-1)) || 0)

export function billLine(site: Site, charge: Charge, net: number, rules = taxOn(site, charge)?.rules): BillLine {
  const [SGST, CGST, IGST] = [rules?.SGST, rules?.CGST, rules?.IGST].map((rate) => round((net * amount(rate)) / 100))
  const ttax = sum([SGST, CGST, IGST])
  return { cur: { amt: net, tamt: net, SGST, CGST, IGST, ttax, cur_total: sum([net, ttax]) }, bal: { tamt: net } }
}

/** A bill of the given lines, by charge id. */
export function draftOf(unit: Unit & { name?: string }, cycle: Cycle, lines: Record<number, BillLine>): Draft {
  const total = (key: 'tamt' | 'ttax') => sum(Object.values(lines).map(({ cur }) => cur[key]))
  return {
    user_id: unit.id,
    flat_no: unit.flat_no,
    display_unit_no: unit.flat_no,
    bill_type: Number(cycle.bill_type) || null,
    billing_month: cycle.cycle,
    billing_cycle: cycle.cycle,
    bill_date: cycle.bill_date,
    bill_start_date: cycle.start_date,
    bill_end_date: cycle.end_date,
    bill_due_date: cycle.bill_due_date,
    cur_amt: asText(total('tamt')),
    cur_tax: asText(total('ttax')),
    bill: { ...lines, cur_amt: total('tamt'), cur_tax: total('ttax') },
    bill_data: { user: { name: unit.name, address: addressOf(unit.flat_no) } },
  }
}

function metered(site: Site, unit: Unit, cycle: Cycle, register: 'grid' | 'dg') {
  const { s, e } = cycle.service_cycle?.METER ?? { s: cycle.start_date, e: cycle.end_date }
  const [prev, curr] = [s, e].map((day) => readingOn(site, unit, day)?.[register])
  return prev === undefined || curr === undefined ? undefined : { prev, curr, totalUnit: sum([curr, -prev]) }
}

/** What a unit's plan comes to in a cycle, or the code of the reason why it can't be billed. Nothing is stored. */
export function draftBill(site: Site, unit: Unit, cycle: Cycle): Draft | string {
  const plan = plansOf(site, unit).find(({ id }) => id === Number(cycle.bill_type))
  if (!plan) return 'ERBL18'
  if (isSuspended(site, unit, cycle)) return 'The unit is suspended.'

  const lines: Record<number, BillLine> = {}
  const readings: Bill['readings'] = {}
  for (const charge of chargesOf(site).filter(({ code, active }) => isSet(active) && plan.charges?.includes(code))) {
    const { times, rate, taxRates } = termsOf(site, unit, charge, cycle)
    if (!times) continue
    const basis = charge.unit_column
    if (basis === 'GRID' || basis === 'DG') {
      const reading = metered(site, unit, cycle, basis === 'GRID' ? 'grid' : 'dg')
      if (!reading) return basis === 'GRID' ? 'ERBL06' : 'ERBL03'
      readings[charge.id] = reading
    }
    const unit_consumed = readings[charge.id]?.totalUnit
    const quantity = basis === 'FIXED' ? 1 : basis === 'AREA' ? areaOf(unit) : amount(unit_consumed)
    const net = Math.max(round(amount(rate ?? charge.charge) * quantity * times), amount(charge.min_charge))
    const line = billLine(site, charge, net, taxRates)
    lines[charge.id] = { ...line, cur: { ...line.cur, unit_consumed } }
  }
  return { ...draftOf(unit, cycle, lines), readings: Object.keys(readings).length ? readings : null }
}
