import { roundAmount, sumAmounts } from '../format/money'
import { tipElement, type Tip } from './tip'

export interface Series {
  /** Named series get a legend. */
  name?: string
  /** Default: the next of the palette. */
  colour?: string
  /** One for each label. A note is written beside its point. Null leaves a gap, which a line bridges. */
  points: readonly { value: number | null; colour?: string; note?: string }[]
  /** A line, also among columns. */
  isLine?: boolean
  /** The lengths of a line's strokes and gaps. */
  dash?: readonly number[]
  /** Measured on the second axis, which is there when the chart has a `rightTitle`. */
  onRight?: boolean
  /** Left out of the legend. */
  unlisted?: boolean
}

export interface SeriesData {
  kind: 'columns' | 'bars' | 'lines'
  labels: readonly string[]
  series: readonly Series[]
  /** "percent" makes every stack equally long. The notes of the last series stand at a stack's end. */
  stacked?: 'sum' | 'percent'
  /** For a stack whose every part has a note: each stands within its part. */
  notesInside?: boolean
  categoryTitle?: string
  valueTitle?: string
  rightTitle?: string
  /** Where the axis of values ends. */
  max?: number
  /** Turns the labels of columns by so many degrees. */
  slant?: number
  smooth?: boolean
  /** Default: at the top. */
  legend?: 'bottom' | 'none'
  /** One for each label, in place of the list of its values. */
  tips?: readonly Tip[]
}

const PALETTE = ['#0f6674', '#e0a030', '#3f7fc4', '#c8553d', '#5a9e5f', '#8762b0', '#56b4bd', '#c06a9a']

const written = (value: number) => value.toLocaleString('en', { maximumFractionDigits: 2 })

/** A value as a percentage of its stack, since the engine has no stacks of 100 %. 0 in an empty stack. */
function shareOf(value: number, place: number, series: readonly Series[]): number {
  const whole = sumAmounts(series.map(({ points }) => Math.abs(points[place]?.value ?? 0)))
  return whole && (value / whole) * 100
}

function drawn({ name, colour, points, isLine, dash, onRight }: Series, data: SeriesData) {
  const { kind, stacked, series, smooth, notesInside } = data
  const position = notesInside ? 'inside' : kind === 'bars' ? 'right' : 'top'
  const line = { type: 'line', smooth, smoothMonotone: 'x', connectNulls: true, lineStyle: { type: dash ?? 'solid' } }
  const isShare = stacked === 'percent'
  const withShare = (share: number, place: number) =>
    `${written(points[place]?.value ?? 0)} (${roundAmount(share, 0)}%)`
  return {
    name,
    color: colour,
    ...(isLine || kind === 'lines'
      ? { ...line, showSymbol: !(smooth || isLine) || points.length === 1 }
      : { type: 'bar' }),
    yAxisIndex: onRight ? 1 : 0,
    stack: stacked,
    labelLayout: { hideOverlap: true },
    barMaxWidth: kind === 'bars' ? 32 : 72,
    tooltip: isShare ? { valueFormatter: withShare } : undefined,
    data: points.map(({ value, colour, note }, place) => ({
      value: isShare ? shareOf(value ?? 0, place, series) : value,
      itemStyle: colour && { color: colour },
      label: { show: Boolean(note), position, formatter: () => note },
    })),
  }
}

/** Room for the longest note beside a bar, in pixels. */
const noteWidth = (series: readonly Series[]) =>
  16 + 6 * Math.max(0, ...series.flatMap(({ points }) => points.map(({ note = '' }) => note.length)))

function axesOf({ kind, labels, stacked, categoryTitle, valueTitle, rightTitle, max, slant }: SeriesData) {
  const isAcross = kind === 'bars'
  // Up to five columns all keep their labels, wrapped to fit a phone. With more, the engine leaves some labels out.
  const lines = { interval: 0, width: 280 / Math.max(1, labels.length), overflow: 'break', lineHeight: 14 }
  const wrapped = labels.length <= 5 && kind === 'columns' ? lines : {}
  const categories = {
    ...{ type: 'category', data: labels, inverse: isAcross, name: categoryTitle, nameLocation: 'middle' },
    axisLabel: isAcross || slant ? { width: 110, overflow: 'truncate', rotate: slant } : wrapped,
  }
  const values = {
    ...{ type: 'value', minInterval: 1, max, name: valueTitle, nameLocation: 'middle' },
    axisLabel: { hideOverlap: true, ...(stacked === 'percent' && { formatter: '{value}%' }) },
    ...(stacked === 'percent' && { max: 100 }),
  }
  const right = rightTitle ? [{ ...values, name: rightTitle, splitLine: { show: false } }] : []
  // The engine moves a title off the labels only as far as they touch.
  const below = { nameGap: 28 }
  return isAcross
    ? { xAxis: { ...values, ...below }, yAxis: categories }
    : { xAxis: { ...categories, ...below }, yAxis: [values, ...right] }
}

export function seriesOption(data: SeriesData) {
  const { kind, series, legend, tips } = data
  const listed = legend === 'none' ? [] : series.flatMap(({ name, unlisted }) => (name && !unlisted ? name : []))
  const isBelow = legend === 'bottom'
  const tipOf = ([point]: { dataIndex: number }[]) => tipElement(tips![point!.dataIndex]!)
  return {
    animationDuration: 300,
    color: PALETTE,
    grid: {
      left: 8,
      right: kind === 'bars' ? noteWidth(series) : 8,
      top: isBelow ? 12 : 32,
      bottom: isBelow ? 56 : 28,
    },
    legend: { show: listed.length > 0, type: 'scroll', itemWidth: 18, data: listed, [isBelow ? 'bottom' : 'top']: 0 },
    tooltip: { trigger: 'axis', confine: true, formatter: tips && tipOf },
    ...axesOf(data),
    series: series.map((one) => drawn(one, data)),
  }
}
