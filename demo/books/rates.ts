// How the service reads a charge's rules.
import jsep from 'jsep'
import type { Basis, Charge, Slabs } from '@/admin/books/charge'
import type { Cycle } from '@/admin/books/cycle'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import type { Plan } from '@/common/society/plan'
import { isFlagSet } from '@/common/society/records'
import type { User } from '../accounts/people'
import type { AnyRecord, Site } from '../core/route'
import { detailsOf } from '../units/register'
import { chargesOf } from './charges'
import type { Unit } from './plans'

export type Measures = Partial<Record<Basis, number>>

/** A plan's charges that are in force in a cycle. Formulas come last, since they need the others. */
export function chargesDue(site: Site, plan: Plan, { start_date, end_date }: Cycle): Charge[] {
  const isValid = ({ from_date, to_date }: Charge) =>
    (from_date ?? '') <= end_date && (!parseInt(to_date ?? '') || to_date! >= start_date)
  const place = (charge: Charge) => (charge.unit_column === 'FORMULA' ? 1 + parseAmount(charge.calc_order) : 0)
  return chargesOf(site)
    .filter((charge) => isFlagSet(charge.active) && plan.charges?.includes(charge.code) && isValid(charge))
    .sort((one, other) => place(one) - place(other))
}

/** Undefined: the charge is for other towers or clusters. One that names none is for all. */
export function rateFor(site: Site, unit: Unit, { charge, rules }: Charge): number | undefined {
  const areas = rules?.cluster === 'ALL' ? {} : (rules?.tower ?? rules?.cluster ?? {})
  if (!Object.keys(areas).length) return parseAmount(charge)
  const own = site.society.constantBySociety.find(({ id, name }) => id in areas && unit.flat_no.startsWith(name))
  if (!own) return undefined
  const area = areas[own.id]!
  return parseAmount(area.fc?.[detailsOf(site, unit as User).flat_category] ?? area.charge ?? charge)
}

function bySlabs(slabs: Slabs, quantity: number, isWhole: boolean): number {
  const reached = Object.entries(slabs).filter(([, [from]]) => from !== undefined && quantity > from)
  if (isWhole) return parseAmount(reached.at(-1)?.[0]) * quantity
  return sumAmounts(
    reached.map(([rate, [from, to = Infinity]]) => parseAmount(rate) * (Math.min(quantity, to) - from!)),
  )
}

export function priced({ rules }: Charge, rate: number, quantity: number, measures: Measures): number {
  const measure = measures[(rules?.adv_slab_attr ?? 'AREA') as Basis] ?? 0
  const slabs = rules?.slab ?? rules?.adv_slabs?.find(({ f, t }) => measure >= f && (!t || measure <= t))?.slab
  return slabs ? bySlabs(slabs, quantity, rules?.slab_type === 'WHOLE') : rate * quantity
}

const OPERATORS: Record<string, (one: number, other: number) => number> = {
  '+': (one, other) => one + other,
  '-': (one, other) => one - other,
  '*': (one, other) => one * other,
  '/': (one, other) => one / other,
}

function valueOf(node: jsep.Expression): number {
  const { type, value, operator, left, right, argument } = node as AnyRecord
  if (typeof value === 'number') return value
  if (argument && operator === '-') return -valueOf(argument)
  return type === 'BinaryExpression' ? (OPERATORS[operator]?.(valueOf(left), valueOf(right)) ?? NaN) : NaN
}

/** Undefined for anything but arithmetic. Without `amountOf`, a formula that names a charge is undefined too. */
export function workOut(formula: string, amountOf?: (id: number) => Amount): number | undefined {
  const filled = amountOf
    ? formula.replace(/{{\s*(\d+)\s*}}/g, (_, id) => `(${parseAmount(amountOf(Number(id)))})`)
    : formula
  try {
    const value = valueOf(jsep(filled))
    return Number.isFinite(value) ? value : undefined
  } catch {
    return undefined
  }
}
