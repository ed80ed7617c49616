// The figures and chart rows of the summary view.
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import type { TaskSummary } from '../api/legacy/DashboardService'

const count = (value: unknown) => Number(value) || 0

export function tilesOf({ today = {}, all = {} }: TaskSummary) {
  const part = (label: string, value: unknown) => `${label}: ${count(value)}`
  return [
    {
      label: LANG.TODAYS_TASK,
      value: count(today?.TOTAL),
      parts: [part(LANG.OPEN, today?.OPEN), part(LANG.CLOSED, today?.DONE), part(LANG.HOLD, today?.PENDING)],
    },
    {
      label: LANG.PENDING_TASKS,
      value: count(all?.PENDING) + count(all?.OPEN),
      parts: [part(LANG.OPEN, all?.OPEN), part(LANG.HOLD, all?.PENDING)],
    },
    { label: LANG.UNASSIGNED_TASKS, value: count(all?.TOTAL) - count(all?.ASSIGNED), parts: [] },
  ]
}

export const taskSummary = ({ all }: TaskSummary) => [
  { label: LANG.OPEN, value: count(all?.OPEN), colour: '#dc3912' },
  { label: LANG.HOLD, value: count(all?.PENDING), colour: '#808080' },
  { label: LANG.CLOSE, value: count(all?.DONE), colour: '#9acd32' },
]

function forecast(counts: TaskSummary['forecast_amc'], labelOf: (period: string, at: number) => string) {
  const entries = Object.entries(counts ?? {})
  const points = entries.map(([, value], at) => ({
    value: count(value),
    colour: ['#18a2b8', '#4ec8dc'][at] ?? '#107a89',
    note: fill(LANG.EXPIRED_COUNT, { count: count(value) }),
  }))
  return { labels: entries.map(([period], at) => labelOf(period, at)), series: [{ points }] }
}

export const amcForecast = ({ forecast_amc }: TaskSummary) => forecast(forecast_amc, (period) => period)

export const ageForecast = ({ forecast_exp }: TaskSummary) =>
  forecast(forecast_exp, (period, at) => (at ? fill(LANG.TILL_PERIOD, { period }) : LANG.THIS_MONTH))
