// Readings are grouped, summed up or turned into differences here before they are drawn.
import type { Sample } from './timeLine'

const total = (values: number[]) => values.reduce((sum, value) => sum + value, 0)

const AGGREGATES = {
  avg: (values: number[]) => total(values) / values.length,
  count: (values: number[]) => values.length,
  max: (values: number[]) => values.reduce((most, value) => Math.max(most, value)),
  min: (values: number[]) => values.reduce((least, value) => Math.min(least, value)),
  sum: total,
}

/** The start of the minute, hour … that a time lies in. A Sunday counts to the week that follows it. */
const GROUPS = {
  min: (time: Date) => time.setSeconds(0, 0),
  hour: (time: Date) => time.setMinutes(0, 0, 0),
  day: (time: Date) => time.setHours(0, 0, 0, 0),
  week: (time: Date) => +new Date(time.getFullYear(), time.getMonth(), time.getDate() - time.getDay() + 1),
  month: (time: Date) => +new Date(time.getFullYear(), time.getMonth()),
  year: (time: Date) => +new Date(time.getFullYear(), 0),
}

export type Aggregate = keyof typeof AGGREGATES
export type Group = keyof typeof GROUPS

export const isGroup = (name: string): name is Group => Object.hasOwn(GROUPS, name)

/** The samples come newest first. */
export const getDifferences = (samples: Sample[]) =>
  samples.slice(1).map(([, older], at): Sample => {
    const [time, newer] = samples[at]!
    return [time, Number((newer - older).toFixed(2))]
  })

export function groupSamples(samples: Sample[], group: Group, aggregate: Aggregate): Sample[] {
  const groups = new Map<number, number[]>()
  for (const [time, value] of samples) {
    const start = GROUPS[group](new Date(time))
    if (!groups.get(start)?.push(value)) groups.set(start, [value])
  }
  return [...groups].map(([start, values]) => [start, AGGREGATES[aggregate](values)])
}
