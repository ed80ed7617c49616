// The line that a field's history is drawn as.
import { getDifferences, groupSamples, type Aggregate, type Group } from '@/common/charts/samples'
import type { Sample } from '@/common/charts/timeLine'
import type { DataPoint } from '@/vantix/api/PPMIotService'
import { parseEpochTime } from '@/vantix/frame/display'

export interface SeriesOptions {
  show_delta: boolean
  group_by?: Group | 'none'
  aggregate?: Aggregate
}

/** The points come newest first. */
export function seriesOf(points: readonly DataPoint[], fieldId: number, options: SeriesOptions): Sample[] {
  const { show_delta, group_by = 'none', aggregate } = options
  const values = points
    .map((point): Sample => [Number(parseEpochTime(point.at)), parseFloat(point[fieldId] ?? '')])
    .filter((sample) => sample.every(Number.isFinite))
  const samples = show_delta ? getDifferences(values) : values
  return group_by !== 'none' && aggregate ? groupSamples(samples, group_by, aggregate) : samples
}
