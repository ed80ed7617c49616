// The keys are stored as they stand here, in the JSON text of a life-cycle record.
import { getYMD } from '@/common/format/calendarDays'
import { toDate } from '@/common/format/dates'
import { parseAmount, sumAmounts } from '@/common/format/money'

export interface Parameters {
  'Purchase Cost'?: number
  'Installation Date'?: string
  'Salvage Value'?: number
  /** In years. */
  Life?: number
  'Maintenance per hr Cost'?: number
  DepreciationMethod?: Method
}

export type Depreciation = Parameters & Partial<ReturnType<typeof depreciate>>

interface Terms {
  cost: number
  salvage: number
  life: number
}

/** For each year of a life, how much of the life is left when it begins. The last year may be a part of one. */
const yearsLeft = (life: number) => Array.from({ length: Math.ceil(life) }, (_, year) => life - year)

const weighted =
  (weightOf: (left: number) => number) =>
  ({ cost, salvage, life }: Terms) => {
    const whole = yearsLeft(life).reduce((total, left) => total + weightOf(left) * Math.min(1, left), 0)
    return yearsLeft(life).map((left) => (sumAmounts([cost, -salvage]) * weightOf(left)) / whole)
  }

/** It goes over to a straight line once that writes off more, or it would not arrive at the salvage value. */
function doubleDeclining({ cost, salvage, life }: Terms): number[] {
  let book = cost
  return yearsLeft(life).map((left) => {
    const rest = book - salvage
    const annual = Math.max(Math.min((book * 2) / life, rest), rest / left)
    book -= annual
    return annual
  })
}

/** Each method's annual amounts, year by year. */
export const METHODS = {
  straight: weighted(() => 1),
  double: doubleDeclining,
  sum: weighted((left) => left),
  square: weighted((left) => left ** 2),
}

export type Method = keyof typeof METHODS

/** Whole calendar months, and the part of the next one that has passed. */
export function monthsSince(day: string, now: Date): number {
  const start = toDate(day)!
  const [year, month] = [start.getFullYear(), start.getMonth()]
  // A month that lacks the day ends on its last one.
  const after = (months: number) =>
    Math.min(new Date(year, month + months, start.getDate()).getTime(), new Date(year, month + months + 1, 0).getTime())
  const begun = (now.getFullYear() - year) * 12 + now.getMonth() - month
  const whole = after(begun) > now.getTime() ? begun - 1 : begun
  return whole + (now.getTime() - after(whole)) / (after(whole + 1) - after(whole))
}

/** For parameters that have passed `parameterChecks`. Where the annual amount changes, it is that of the current year. */
export function depreciate(parameters: Parameters, now = new Date()) {
  const [cost, salvage] = [parseAmount(parameters['Purchase Cost']), parseAmount(parameters['Salvage Value'])]
  const life = parseAmount(parameters.Life)
  const total = sumAmounts([cost, -salvage])
  const annuals = METHODS[parameters.DepreciationMethod!]({ cost, salvage, life })

  const months = monthsSince(parameters['Installation Date']!, now)
  const used = Math.max(0, months)
  const year = Math.min(Math.floor(used / 12), annuals.length - 1)
  const annual = annuals[year]!
  const before = annuals.slice(0, year).reduce((all, one) => all + one, 0)
  const depreciated = used < life * 12 ? before + ((used - year * 12) * annual) / 12 : total

  return {
    'Total Depreciable Cost': total,
    'Annual Depreciation Amount': annual,
    'Monthly Depreciation Amount': annual / 12,
    'Depreciation Rate': (annual * 100) / cost,
    'Current Date': getYMD(now),
    'Current Diff': months,
    'Current Date Depreciated': depreciated,
    'Current Date Value': cost - depreciated,
  }
}
