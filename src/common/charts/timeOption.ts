import { formatDate } from '../format/dates'

/** The time is in milliseconds since 1970. */
export type Sample = [time: number, value: number]

/** "log" can't show values of 0 or less. "mirrorLog" can, because its negative half mirrors the positive one. */
export type Scale = 'linear' | 'log' | 'mirrorLog'

export interface TimeChartData {
  /** Describes the values, for example in the tooltip. */
  name: string
  samples: readonly Sample[]
  /** The date format on the time axis and in the tooltip. */
  pattern: string
  scale?: Scale
  /** Shows a dot for each sample instead of a shaded area. */
  showsDots?: boolean
}

const toMirrorLog = (value: number) => Math.sign(value) * Math.log10(1 + Math.abs(value))
const fromMirrorLog = (scaled: number) => Math.sign(scaled) * (10 ** Math.abs(scaled) - 1)
const keepUnchanged = (value: number) => value

/**
 * The chart library has no logarithmic scale for negative values. So "mirrorLog" converts values for drawing, and back
 * for the labels.
 */
export function createTimeChartOption({ name, samples, pattern, scale, showsDots }: TimeChartData) {
  const [toScale, fromScale] = scale === 'mirrorLog' ? [toMirrorLog, fromMirrorLog] : [keepUnchanged, keepUnchanged]
  const formatScaledValue = (scaled: number) => fromScale(scaled).toLocaleString('en', { maximumFractionDigits: 2 })
  const visibleSamples = samples
    .filter(([, value]) => scale !== 'log' || value > 0)
    .sort(([one], [other]) => one - other)
  // Shows the date on a second line, below the time of day.
  const tickPattern = pattern.replace(' a ', ' a\n')
  return {
    animationDuration: 300,
    color: '#0f6674',
    // The margins have space for half a label, because the chart library can centre a label on the chart's edge.
    grid: { left: 36, right: 36, top: 16, bottom: 28 },
    tooltip: { trigger: 'axis', confine: true, valueFormatter: formatScaledValue },
    xAxis: {
      type: 'time',
      axisLabel: { hideOverlap: true, padding: [0, 8], formatter: (time: number) => formatDate(time, tickPattern) },
      axisPointer: { label: { formatter: ({ value }: { value: number }) => formatDate(value, pattern) } },
    },
    yAxis: { type: scale === 'log' ? 'log' : 'value', scale: true, axisLabel: { formatter: formatScaledValue } },
    series: {
      type: 'line',
      name,
      showSymbol: showsDots || visibleSamples.length === 1,
      areaStyle: showsDots ? undefined : { opacity: 0.08 },
      data: visibleSamples.map(([time, value]) => [time, toScale(value)]),
    },
  }
}
