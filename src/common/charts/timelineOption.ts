import type { CustomSeriesRenderItem } from 'echarts'
import { formatDate, toDate, type DateValue } from '../format/dates'
import { createTooltip } from './tooltip'

export interface Span {
  row: string
  label: string
  colour?: string
  from: DateValue
  to: DateValue
}

interface Lane {
  row: string
  spans: (Span & { from: number; to: number })[]
}

export const formatPeriod = ({ from, to }: Span) => `${formatDate(from)} – ${formatDate(to)}`

/** Puts overlapping spans of a row into separate lanes. Leaves out spans without a start or end date. */
export function separateOverlappingSpans(spans: readonly Span[]): Lane[] {
  const spansWithTimestamps = spans.flatMap((span) => {
    const [from, to] = [toDate(span.from), toDate(span.to)]
    return from && to ? { ...span, from: Math.min(+from, +to), to: Math.max(+from, +to) } : []
  })
  const rows = new Map<string, Lane[]>(spansWithTimestamps.map(({ row }) => [row, []]))
  for (const span of spansWithTimestamps.sort((one, other) => one.from - other.from)) {
    const lanes = rows.get(span.row)!
    const freeLane = lanes.find(({ spans }) => spans.at(-1)!.to <= span.from)
    if (freeLane) freeLane.spans.push(span)
    else lanes.push({ row: span.row, spans: [span] })
  }
  return [...rows.values()].flat()
}

const BAR_HEIGHT = 20

export function createTimelineChartOption(lanes: readonly Lane[]) {
  const spans = lanes.flatMap(({ spans }, lane) => spans.map((span) => ({ ...span, lane })))
  const renderItem: CustomSeriesRenderItem = ({ dataIndex }, { coord }) => {
    const { from, to, lane, label, colour = '#0f6674' } = spans[dataIndex]!
    const [x = 0, y = 0] = coord([from, lane])
    const width = Math.max(3, coord([to, lane])[0]! - x)
    return {
      type: 'rect',
      shape: { x, y: y - BAR_HEIGHT / 2, width, height: BAR_HEIGHT, r: 3 },
      // The fill is almost transparent, so that the label is readable on any colour.
      style: { fill: colour, fillOpacity: 0.3, stroke: colour },
      textConfig: { position: 'insideLeft' },
      textContent: {
        type: 'text',
        style: { text: label, fill: '#1c2a30', fontSize: 11, width: width - 10, overflow: 'truncate' },
      },
    }
  }
  const createSpanTooltip = (span: Span) =>
    createTooltip({ heading: span.label, rows: [[span.row, formatPeriod(span)]] })
  return {
    animation: false,
    grid: { left: 8, right: 16, top: 24, bottom: 4 },
    tooltip: {
      confine: true,
      formatter: ({ dataIndex }: { dataIndex: number }) => createSpanTooltip(spans[dataIndex]!),
    },
    xAxis: { type: 'time', position: 'top', splitLine: { show: true }, axisLabel: { hideOverlap: true } },
    yAxis: {
      type: 'category',
      inverse: true,
      data: lanes.map(({ row }, at) => (row === lanes[at - 1]?.row ? '' : row)),
      axisLabel: { interval: 0, width: 110, overflow: 'truncate' },
    },
    series: {
      type: 'custom',
      renderItem,
      encode: { x: [1, 2], y: 0 },
      data: spans.map(({ lane, from, to }) => [lane, from, to]),
    },
  }
}
