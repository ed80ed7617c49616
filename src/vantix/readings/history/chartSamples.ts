import { getDifferences, aggregateByPeriod, type Aggregate, type PeriodUnit } from '@/common/charts/samples'
import type { Sample } from '@/common/charts/timeOption'
import type { DataPoint } from '@/vantix/api/PPMIotService'
import { toMillisecondsIfEpoch } from '@/vantix/frame/display'

export interface ChartOptions {
  show_delta: boolean
  group_by?: PeriodUnit | 'none'
  aggregate?: Aggregate
}

/** Expects the newest point first. */
export function createChartSamples(points: readonly DataPoint[], fieldId: number, options: ChartOptions): Sample[] {
  const { show_delta, group_by = 'none', aggregate } = options
  const pointSamples = points
    .map((point): Sample => [Number(toMillisecondsIfEpoch(point.at)), parseFloat(point[fieldId] ?? '')])
    .filter((sample) => sample.every(Number.isFinite))
  const samples = show_delta ? getDifferences(pointSamples) : pointSamples
  return group_by !== 'none' && aggregate ? aggregateByPeriod(samples, group_by, aggregate) : samples
}
