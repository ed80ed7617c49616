// How the service works out a bill. The demo site charges no interest.
import type { Bill, BillLine } from '@/admin/books/bill'
import type { Charge } from '@/admin/books/charge'
import type { Cycle } from '@/admin/books/cycle'
import { parseAmount, formatMoney, roundAmount, sumAmounts, type Amount } from '@/common/format/money'
import type { User } from '../accounts/people'
import type { Site } from '../core/route'
import { nthInCycle } from '../core/sample'
import { findMeter } from '../meters/store'
import { addressOf } from '../society/records'
import { detailsOf } from '../units/register'
import { taxOn } from './charges'
import { cyclesOfMonth } from './cycles'
import { plansOf, type Unit } from './plans'
import { chargesDue, priced, rateFor, workOut, type Measures } from './rates'
import { readingOn } from './readings'
import { isSuspended, termsOf } from './unitTerms'

/** A bill's own period. `raiseBill` gives it its number and the arrears. */
export type Draft = Omit<Bill, 'id' | 'bill_no' | 'amount' | 'tax'>

/** An amount as the services send it. */
export const asText = (value: Amount) => formatMoney(value, { grouped: false })

/** In square feet. Units that lie above each other are alike. */
export const areaOf = ({ flat_no }: Unit) => nthInCycle([1675, 850, 1020, 1185, 1420], Number(flat_no.at(-1)) || 0)

export function billLine(site: Site, charge: Charge, net: number, rules = taxOn(site, charge)?.rules): BillLine {
  const [SGST, CGST, IGST] = [rules?.SGST, rules?.CGST, rules?.IGST].map((rate) =>
    roundAmount((net * parseAmount(rate)) / 100),
  )
  const ttax = sumAmounts([SGST, CGST, IGST])
  return {
    cur: { amt: net, tamt: net, SGST, CGST, IGST, ttax, cur_total: sumAmounts([net, ttax]) },
    bal: { tamt: net },
  }
}

/** A bill of the given lines, by charge id. */
export function draftOf(unit: Unit & { name?: string }, cycle: Cycle, lines: Record<number, BillLine>): Draft {
  const total = (key: 'tamt' | 'ttax') => sumAmounts(Object.values(lines).map(({ cur }) => cur[key]))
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

/** A meter that was fitted within the period counts from the figures that it started with. */
function fittedBetween(site: Site, { flat_no }: Unit, from: string, to: string) {
  const meter = findMeter(site, flat_no, 0)
  const day = meter?.reading_start_date
  if (day && from <= day && day < to) return { grid: parseAmount(meter.grid_start), dg: parseAmount(meter.dg_start) }
}

function metered(site: Site, unit: Unit, cycle: Cycle, register: 'grid' | 'dg') {
  const { s, e } = cycle.service_cycle?.METER ?? { s: cycle.start_date, e: cycle.end_date }
  const prev = (readingOn(site, unit, s) ?? fittedBetween(site, unit, s, e))?.[register]
  const curr = readingOn(site, unit, e)?.[register]
  return prev === undefined || curr === undefined ? undefined : { prev, curr, totalUnit: sumAmounts([curr, -prev]) }
}

/** What a charge's rate is multiplied with, for the bases that need no meter. */
function measuresOf(site: Site, unit: Unit): Measures {
  const { grid_demand_load, dg_demand_load } = detailsOf(site, unit as User)
  return {
    FIXED: 1,
    AREA: areaOf(unit),
    'GRID-LOAD': parseAmount(grid_demand_load),
    'DG-LOAD': parseAmount(dg_demand_load),
  }
}

/** The other plan's bill of the month, with its tax. Plans that would merge each other come to nothing. */
function mergedBill(site: Site, unit: Unit, { cycle }: Cycle, { config }: Charge, within: number[]): number {
  const plan = Number(config?.fetch_bill?.bill_type)
  const other = cyclesOfMonth(site, cycle).find(({ bill_type }) => Number(bill_type) === plan)
  const draft = other && !within.includes(plan) && draftBill(site, unit, other, within)
  return typeof draft === 'object' ? sumAmounts([draft.cur_amt, draft.cur_tax]) : 0
}

/** What a unit's plan comes to in a cycle, or the code of the reason why it can't be billed. Nothing is stored. */
export function draftBill(site: Site, unit: Unit, cycle: Cycle, mergedInto: number[] = []): Draft | string {
  const plan = plansOf(site, unit).find(({ id }) => id === Number(cycle.bill_type))
  if (!plan) return 'ERBL18'
  if (plan.custom_bill_config?.settings?.type === 'manual') return 'The bills of this plan are entered by hand.'
  if (isSuspended(site, unit, cycle)) return 'The unit is suspended.'

  const lines: Record<number, BillLine> = {}
  const readings: Bill['readings'] = {}
  const measures = measuresOf(site, unit)
  for (const charge of chargesDue(site, plan, cycle)) {
    const { times, rate: ownRate, taxRates } = termsOf(site, unit, charge, cycle)
    const rate = rateFor(site, unit, charge)
    if (!times || rate === undefined) continue
    const basis = charge.unit_column
    if (basis === 'GRID' || basis === 'DG') {
      const reading = metered(site, unit, cycle, basis === 'GRID' ? 'grid' : 'dg')
      if (!reading) return basis === 'GRID' ? 'ERBL06' : 'ERBL03'
      readings[charge.id] = reading
    }
    const unit_consumed = readings[charge.id]?.totalUnit
    const quantity = measures[basis] ?? parseAmount(unit_consumed)
    let net = ownRate == null ? priced(charge, rate, quantity, measures) : parseAmount(ownRate) * quantity
    if (basis === 'FORMULA') net = parseAmount(workOut(charge.formula ?? '', (id) => lines[id]?.cur.tamt))
    if (basis === 'BILL') net = mergedBill(site, unit, cycle, charge, [...mergedInto, plan.id])
    const others = Object.values(charge.rules?.oc ?? {})
    const total = roundAmount(sumAmounts([Math.max(net * times, parseAmount(charge.min_charge)), ...others]))
    const line = billLine(site, charge, total, taxRates)
    lines[charge.id] = { ...line, cur: { ...line.cur, unit_consumed } }
  }
  return { ...draftOf(unit, cycle, lines), readings: Object.keys(readings).length ? readings : null }
}
