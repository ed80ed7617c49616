// Prepares meter readings for a chart: groups them by period, sums them up, or calculates the differences between them.
import type { Sample } from './timeOption'

const getSum = (values: number[]) => values.reduce((sum, value) => sum + value, 0)

const AGGREGATE_FUNCTIONS = {
  avg: (values: number[]) => getSum(values) / values.length,
  count: (values: number[]) => values.length,
  max: (values: number[]) => values.reduce((highest, value) => Math.max(highest, value)),
  min: (values: number[]) => values.reduce((lowest, value) => Math.min(lowest, value)),
  sum: getSum,
}

/** Each function returns the start of a period. A week lasts from Sunday to Saturday, but its Monday is returned. */
const PERIOD_START_FUNCTIONS = {
  min: (time: Date) => time.setSeconds(0, 0),
  hour: (time: Date) => time.setMinutes(0, 0, 0),
  day: (time: Date) => time.setHours(0, 0, 0, 0),
  week: (time: Date) => +new Date(time.getFullYear(), time.getMonth(), time.getDate() - time.getDay() + 1),
  month: (time: Date) => +new Date(time.getFullYear(), time.getMonth()),
  year: (time: Date) => +new Date(time.getFullYear(), 0),
}

export type Aggregate = keyof typeof AGGREGATE_FUNCTIONS
export type PeriodUnit = keyof typeof PERIOD_START_FUNCTIONS

export const isPeriodUnit = (name: string): name is PeriodUnit => Object.hasOwn(PERIOD_START_FUNCTIONS, name)

/** Returns how much each value differs from the next older value. Expects the newest sample first. */
export const getDifferences = (samples: Sample[]) =>
  samples.slice(1).map(([, older], index): Sample => {
    const [time, newer] = samples[index]!
    return [time, Number((newer - older).toFixed(2))]
  })

export function aggregateByPeriod(samples: Sample[], periodUnit: PeriodUnit, aggregate: Aggregate): Sample[] {
  const groups = new Map<number, number[]>()
  for (const [time, value] of samples) {
    const start = PERIOD_START_FUNCTIONS[periodUnit](new Date(time))
    if (!groups.get(start)?.push(value)) groups.set(start, [value])
  }
  return [...groups].map(([start, values]) => [start, AGGREGATE_FUNCTIONS[aggregate](values)])
}
