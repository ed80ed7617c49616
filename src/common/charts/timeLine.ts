import { formatDate } from '../format/dates'

/** Milliseconds since 1970, and the value then. */
export type Sample = [time: number, value: number]

/** "log" has no place for values of 0 and less; "mirrorLog" has. */
export type Scale = 'linear' | 'log' | 'mirrorLog'

export interface TimeLine {
  /** What the values are. */
  name: string
  samples: readonly Sample[]
  /** How a time is written. */
  pattern: string
  scale?: Scale
  /** A dot for each sample, in place of a shaded area. */
  dotted?: boolean
}

const mirrored = (value: number) => Math.sign(value) * Math.log10(1 + Math.abs(value))
const unmirrored = (place: number) => Math.sign(place) * (10 ** Math.abs(place) - 1)
const asItIs = (value: number) => value

/** The engine has no mirrored scale, so such values are drawn on a linear one and labelled with what they were. */
export function lineOption({ name, samples, pattern, scale, dotted }: TimeLine) {
  const [place, valueAt] = scale === 'mirrorLog' ? [mirrored, unmirrored] : [asItIs, asItIs]
  const valueText = (at: number) => valueAt(at).toLocaleString('en', { maximumFractionDigits: 2 })
  const drawn = samples.filter(([, value]) => scale !== 'log' || value > 0).sort(([one], [other]) => one - other)
  // The time of day stands above its day.
  const tickPattern = pattern.replace(' a ', ' a\n')
  return {
    animationDuration: 300,
    color: '#0f6674',
    // Half a label fits on either side, since the engine can place one at the very edge.
    grid: { left: 36, right: 36, top: 16, bottom: 28 },
    tooltip: { trigger: 'axis', confine: true, valueFormatter: valueText },
    xAxis: {
      type: 'time',
      axisLabel: { hideOverlap: true, padding: [0, 8], formatter: (time: number) => formatDate(time, tickPattern) },
      axisPointer: { label: { formatter: ({ value }: { value: number }) => formatDate(value, pattern) } },
    },
    yAxis: { type: scale === 'log' ? 'log' : 'value', scale: true, axisLabel: { formatter: valueText } },
    series: {
      type: 'line',
      name,
      showSymbol: dotted || drawn.length === 1,
      areaStyle: dotted ? undefined : { opacity: 0.08 },
      data: drawn.map(([time, value]) => [time, place(value)]),
    },
  }
}
