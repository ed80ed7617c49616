import type { CustomSeriesRenderItem } from 'echarts'
import { formatDate, toDate, type DateValue } from '../format/dates'
import { tipElement } from './tip'

export interface Span {
  /** Spans of one name stand in one row. */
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

export const periodOf = ({ from, to }: Span) => `${formatDate(from)} – ${formatDate(to)}`

/** A row has as many lanes as it takes for no span to hide another. A span that lacks a date has no place. */
export function lanesOf(spans: readonly Span[]): Lane[] {
  const dated = spans.flatMap((span) => {
    const [from, to] = [toDate(span.from), toDate(span.to)]
    return from && to ? { ...span, from: Math.min(+from, +to), to: Math.max(+from, +to) } : []
  })
  const rows = new Map<string, Lane[]>(dated.map(({ row }) => [row, []]))
  for (const span of dated.sort((one, other) => one.from - other.from)) {
    const lanes = rows.get(span.row)!
    const free = lanes.find(({ spans }) => spans.at(-1)!.to <= span.from)
    if (free) free.spans.push(span)
    else lanes.push({ row: span.row, spans: [span] })
  }
  return [...rows.values()].flat()
}

const BAR = 20

export function spansOption(lanes: readonly Lane[]) {
  const spans = lanes.flatMap(({ spans }, lane) => spans.map((span) => ({ ...span, lane })))
  const renderItem: CustomSeriesRenderItem = ({ dataIndex }, { coord }) => {
    const { from, to, lane, label, colour = '#0f6674' } = spans[dataIndex]!
    const [x = 0, y = 0] = coord([from, lane])
    const width = Math.max(3, coord([to, lane])[0]! - x)
    return {
      type: 'rect',
      shape: { x, y: y - BAR / 2, width, height: BAR, r: 3 },
      // Only tinted, so that the label can be read on a bar of any colour.
      style: { fill: colour, fillOpacity: 0.3, stroke: colour },
      textConfig: { position: 'insideLeft' },
      textContent: {
        type: 'text',
        style: { text: label, fill: '#1c2a30', fontSize: 11, width: width - 10, overflow: 'truncate' },
      },
    }
  }
  const tipOf = (span: Span) => tipElement({ heading: span.label, rows: [[span.row, periodOf(span)]] })
  return {
    animation: false,
    grid: { left: 8, right: 16, top: 24, bottom: 4 },
    tooltip: { confine: true, formatter: ({ dataIndex }: { dataIndex: number }) => tipOf(spans[dataIndex]!) },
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
