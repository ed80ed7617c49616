import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import type { TaskSummary } from '../api/legacy/DashboardService'

const parseCount = (value: unknown) => Number(value) || 0

export function createTaskTiles({ today = {}, all = {} }: TaskSummary) {
  const formatLabelledCount = (label: string, value: unknown) => `${label}: ${parseCount(value)}`
  return [
    {
      label: LANG.TODAYS_TASK,
      value: parseCount(today?.TOTAL),
      counts: [
        formatLabelledCount(LANG.OPEN, today?.OPEN),
        formatLabelledCount(LANG.CLOSED, today?.DONE),
        formatLabelledCount(LANG.HOLD, today?.PENDING),
      ],
    },
    {
      label: LANG.PENDING_TASKS,
      value: parseCount(all?.PENDING) + parseCount(all?.OPEN),
      counts: [formatLabelledCount(LANG.OPEN, all?.OPEN), formatLabelledCount(LANG.HOLD, all?.PENDING)],
    },
    { label: LANG.UNASSIGNED_TASKS, value: parseCount(all?.TOTAL) - parseCount(all?.ASSIGNED), counts: [] },
  ]
}

export const createTaskSlices = ({ all }: TaskSummary) => [
  { label: LANG.OPEN, value: parseCount(all?.OPEN), colour: '#dc3912' },
  { label: LANG.HOLD, value: parseCount(all?.PENDING), colour: '#808080' },
  { label: LANG.CLOSE, value: parseCount(all?.DONE), colour: '#9acd32' },
]

function createExpiryChart(counts: TaskSummary['forecast_amc'], getLabel: (period: string, at: number) => string) {
  const entries = Object.entries(counts ?? {})
  const points = entries.map(([, value], at) => ({
    value: parseCount(value),
    colour: ['#18a2b8', '#4ec8dc'][at] ?? '#107a89',
    note: insertValues(LANG.EXPIRED_COUNT, { count: parseCount(value) }),
  }))
  return { labels: entries.map(([period], at) => getLabel(period, at)), series: [{ points }] }
}

export const createAmcExpiryChart = ({ forecast_amc }: TaskSummary) =>
  createExpiryChart(forecast_amc, (period) => period)

export const createAgeExpiryChart = ({ forecast_exp }: TaskSummary) =>
  createExpiryChart(forecast_exp, (period, at) => (at ? insertValues(LANG.TILL_PERIOD, { period }) : LANG.THIS_MONTH))
