import { round, sum } from '../format/money'

export interface Series {
  /** Named series get a legend. */
  name?: string
  /** Default: the next of the palette. */
  colour?: string
  /** One for each label. A note is written beside its point. */
  points: readonly { value: number; colour?: string; note?: string }[]
}

export interface SeriesData {
  kind: 'columns' | 'bars' | 'lines'
  labels: readonly string[]
  series: readonly Series[]
  /** "percent" makes every stack equally long. The notes of the last series stand at a stack's end. */
  stacked?: 'sum' | 'percent'
  categoryTitle?: string
  valueTitle?: string
}

const written = (value: number) => value.toLocaleString('en', { maximumFractionDigits: 2 })

/** The engine has no stacks of 100 %. A label without any value has none. */
function shareOf(value: number, place: number, series: readonly Series[]): number {
  const whole = sum(series.map(({ points }) => Math.abs(points[place]?.value ?? 0)))
  return whole && (value / whole) * 100
}

function drawn({ name, colour, points }: Series, { kind, stacked, series }: SeriesData) {
  const isShare = stacked === 'percent'
  const withShare = (share: number, place: number) => `${written(points[place]?.value ?? 0)} (${round(share, 0)}%)`
  return {
    name,
    color: colour,
    type: kind === 'lines' ? 'line' : 'bar',
    stack: stacked,
    barMaxWidth: kind === 'bars' ? 32 : 72,
    tooltip: isShare ? { valueFormatter: withShare } : undefined,
    data: points.map(({ value, colour, note }, place) => ({
      value: isShare ? shareOf(value, place, series) : value,
      itemStyle: colour && { color: colour },
      label: { show: Boolean(note), position: kind === 'bars' ? 'right' : 'top', formatter: () => note },
    })),
  }
}

/** Room for the longest note beside a bar, in pixels. */
const noteWidth = (series: readonly Series[]) =>
  16 + 6 * Math.max(0, ...series.flatMap(({ points }) => points.map(({ note = '' }) => note.length)))

export function seriesOption(data: SeriesData) {
  const { kind, labels, series, stacked, categoryTitle, valueTitle } = data
  const isAcross = kind === 'bars'
  // Few columns all keep their labels, broken into lines. Of many, the engine leaves some out.
  const wrapped = labels.length <= 6 && kind === 'columns' ? { interval: 0, width: 60, overflow: 'break' } : {}
  const categories = {
    ...{ type: 'category', data: labels, inverse: isAcross, name: categoryTitle, nameLocation: 'middle' },
    axisLabel: isAcross ? { width: 110, overflow: 'truncate' } : wrapped,
  }
  const values = {
    ...{ type: 'value', minInterval: 1, name: valueTitle, nameLocation: 'middle' },
    axisLabel: { hideOverlap: true, ...(stacked === 'percent' && { formatter: '{value}%' }) },
    ...(stacked === 'percent' && { max: 100 }),
  }
  return {
    animationDuration: 300,
    color: ['#0f6674', '#e0a030', '#3f7fc4', '#c8553d'],
    grid: { left: 8, right: isAcross ? noteWidth(series) : 8, top: 32, bottom: 28 },
    legend: { show: series.some(({ name }) => name), top: 0 },
    tooltip: { trigger: 'axis', confine: true },
    xAxis: isAcross ? values : categories,
    yAxis: isAcross ? categories : values,
    series: series.map((one) => drawn(one, data)),
  }
}
