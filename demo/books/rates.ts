// Applies the rules of a charge as the billing service does.
import jsep from 'jsep'
import type { Basis, Charge, Slabs } from '@/admin/books/charge'
import type { Cycle } from '@/admin/books/cycle'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import type { Plan } from '@/common/society/plan'
import { isFlagSet } from '@/common/society/records'
import type { User } from '../accounts/people'
import type { AnyRecord, Site } from '../core/route'
import { getUnitDetails } from '../units/register'
import { getCharges } from './charges'
import type { Unit } from './plans'

export type Measures = Partial<Record<Basis, number>>

/** The charges of a plan that are valid in a cycle. Charges with a formula come last, because they use the others. */
export function getChargesInForce(site: Site, plan: Plan, { start_date, end_date }: Cycle): Charge[] {
  const isInForce = ({ from_date, to_date }: Charge) =>
    (from_date ?? '') <= end_date && (!parseInt(to_date ?? '') || to_date! >= start_date)
  const getOrder = (charge: Charge) => (charge.unit_column === 'FORMULA' ? 1 + parseAmount(charge.calc_order) : 0)
  return getCharges(site)
    .filter((charge) => isFlagSet(charge.active) && plan.charges?.includes(charge.code) && isInForce(charge))
    .sort((one, other) => getOrder(one) - getOrder(other))
}

/** Returns undefined if the charge applies only to other towers or clusters. */
export function getChargeRate(site: Site, unit: Unit, { charge, rules }: Charge): number | undefined {
  const areas = rules?.cluster === 'ALL' ? {} : (rules?.tower ?? rules?.cluster ?? {})
  if (!Object.keys(areas).length) return parseAmount(charge)
  const towerName = unit.flat_no.split('-')[0]
  const towerOrCluster = site.society.constantBySociety.find(
    ({ id, type, name }) => id in areas && (type === 'tower' ? name === towerName : unit.flat_no.startsWith(name)),
  )
  if (!towerOrCluster) return undefined
  const areaRate = areas[towerOrCluster.id]!
  return parseAmount(areaRate.fc?.[getUnitDetails(site, unit as User).flat_category] ?? areaRate.charge ?? charge)
}

function calculateSlabPrice(slabs: Slabs, quantity: number, isWhole: boolean): number {
  const reachedSlabs = Object.entries(slabs).filter(([, [from]]) => from !== undefined && quantity > from)
  if (isWhole) return parseAmount(reachedSlabs.at(-1)?.[0]) * quantity
  return sumAmounts(
    reachedSlabs.map(([rate, [from, to = Infinity]]) => parseAmount(rate) * (Math.min(quantity, to) - from!)),
  )
}

export function calculatePrice({ rules }: Charge, rate: number, quantity: number, measures: Measures): number {
  const measure = measures[(rules?.adv_slab_attr ?? 'AREA') as Basis] ?? 0
  const slabs = rules?.slab ?? rules?.adv_slabs?.find(({ f, t }) => measure >= f && (!t || measure <= t))?.slab
  return slabs ? calculateSlabPrice(slabs, quantity, rules?.slab_type === 'WHOLE') : rate * quantity
}

const OPERATORS: Record<string, (one: number, other: number) => number> = {
  '+': (one, other) => one + other,
  '-': (one, other) => one - other,
  '*': (one, other) => one * other,
  '/': (one, other) => one / other,
}

function evaluateNode(node: jsep.Expression): number {
  const { type, value, operator, left, right, argument } = node as AnyRecord
  if (typeof value === 'number') return value
  if (argument && operator === '-') return -evaluateNode(argument)
  return type === 'BinaryExpression' ? (OPERATORS[operator]?.(evaluateNode(left), evaluateNode(right)) ?? NaN) : NaN
}

/**
 * Returns undefined if the formula contains anything other than arithmetic. A formula can refer to another charge, such
 * as `{{12}}`. This works only with `getChargeAmount`.
 */
export function evaluateFormula(formula: string, getChargeAmount?: (id: number) => Amount): number | undefined {
  const expression = getChargeAmount
    ? formula.replace(/{{\s*(\d+)\s*}}/g, (_, id) => `(${parseAmount(getChargeAmount(Number(id)))})`)
    : formula
  try {
    const value = evaluateNode(jsep(expression))
    return Number.isFinite(value) ? value : undefined
  } catch {
    return undefined
  }
}
