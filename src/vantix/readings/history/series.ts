// The line that a field's history is drawn as.
import type { Sample } from '@/common/charts/timeLine'
import type { DataPoint } from '@/vantix/api/PPMIotService'
import { epochTime } from '@/vantix/frame/display'

const total = (values: number[]) => values.reduce((sum, value) => sum + value, 0)

const AGGREGATES = {
  avg: (values: number[]) => total(values) / values.length,
  count: (values: number[]) => values.length,
  max: (values: number[]) => values.reduce((most, value) => Math.max(most, value)),
  min: (values: number[]) => values.reduce((least, value) => Math.min(least, value)),
  sum: total,
}

/** When the group of a time begins. A Sunday counts to the week that follows it. */
const GROUPS = {
  min: (time: Date) => time.setSeconds(0, 0),
  hour: (time: Date) => time.setMinutes(0, 0, 0),
  day: (time: Date) => time.setHours(0, 0, 0, 0),
  week: (time: Date) => +new Date(time.getFullYear(), time.getMonth(), time.getDate() - time.getDay() + 1),
  month: (time: Date) => +new Date(time.getFullYear(), time.getMonth()),
  year: (time: Date) => +new Date(time.getFullYear(), 0),
}

export interface SeriesOptions {
  show_delta: boolean
  group_by?: keyof typeof GROUPS | 'none'
  aggregate?: keyof typeof AGGREGATES
}

/** The points come newest first. */
export function seriesOf(points: readonly DataPoint[], fieldId: number, options: SeriesOptions): Sample[] {
  const { show_delta, group_by = 'none', aggregate } = options
  const values = points
    .map((point): Sample => [Number(epochTime(point.at)), parseFloat(point[fieldId] ?? '')])
    .filter((sample) => sample.every(Number.isFinite))
  const samples = show_delta ? deltasOf(values) : values
  return group_by !== 'none' && aggregate ? grouped(samples, GROUPS[group_by], AGGREGATES[aggregate]) : samples
}

const deltasOf = (samples: Sample[]) =>
  samples.slice(1).map(([, older], at): Sample => {
    const [time, newer] = samples[at]!
    return [time, Number((newer - older).toFixed(2))]
  })

function grouped(samples: Sample[], startOf: (time: Date) => number, reduce: (values: number[]) => number): Sample[] {
  const groups = new Map<number, number[]>()
  for (const [time, value] of samples) {
    const start = startOf(new Date(time))
    if (!groups.get(start)?.push(value)) groups.set(start, [value])
  }
  return [...groups].map(([start, values]) => [start, reduce(values)])
}
