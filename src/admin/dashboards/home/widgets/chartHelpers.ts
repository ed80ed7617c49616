// Calculations and charts that several widgets use.
import { parseAmount, roundAmount, type Amount } from '@/common/format/money'
import { createSeriesChart } from './charts'

export const [GREEN, BLUE, YELLOW, ORANGE, RED] = ['#3D971B', '#0099C6', '#FFBF00', '#FC753A', '#F03F38']

/** Multiplies first, because 7 / 100 * 100 is slightly more than 7. Callers that round up would get 8. */
export const getPercentage = (part: Amount, whole: Amount) =>
  parseAmount(whole) ? (parseAmount(part) * 100) / parseAmount(whole) : 0

export function createColumnChart(valueTitle: string, rows: [label: string, value: number][]) {
  const points = rows.map(([, value]) => ({ value: roundAmount(value), note: String(roundAmount(value)) }))
  const labels = rows.map(([label]) => label)
  return createSeriesChart({
    kind: 'columns',
    height: 240,
    labelAngle: rows.length > 4 ? 35 : 0,
    valueTitle,
    labels,
    series: [{ colour: BLUE, points }],
  })
}

export const createGaugeBands = (...parts: [to: number, colour: string][]) =>
  parts.map(([to, colour]) => ({ to, colour }))
