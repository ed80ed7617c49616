import type { Tooltip } from '@/common/charts/tip'
import { formatDate } from '@/common/format/dates'
import { parseAmount, roundAmount, sumAmounts, type Amount } from '@/common/format/money'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { parseNumber } from '@/common/ui/inputs/fields'
import { series } from './charts'
import type { Dates } from './ChosenPeriod'
import { dayLabel } from './periods'

/** An asset, a category of them, or "All". */
export interface UptimeObject {
  name?: string
  type?: string
  uuid?: string
}

type Figures = Record<'uptime_per' | 'working_hours' | 'breakdown_closed' | 'breakdown_hours' | 'no_days', Amount> & {
  asset_name: string
  location?: string | null
}

/** By period, and then by asset. */
export type Uptimes = Record<string, Record<string, Figures | undefined> | null>

const uptimeOf = (figures?: Figures) => parseNumber(figures?.uptime_per) ?? null

/** Of those that have a figure. */
function averageOf(assets: Figures[]): number | null {
  const known = assets.map(uptimeOf).filter((uptime) => uptime !== null)
  return known.length ? roundAmount(sumAmounts(known) / known.length, 1) : null
}

const tipOf = (period: string, assets: Figures[]): Tooltip => ({
  heading: fill(LANG.UPTIME_OF_PERIOD, { period, average: averageOf(assets) ?? '-', days: assets[0]?.no_days ?? '-' }),
  rows: assets.map((one) => [
    `${one.asset_name} | ${one.location ?? '-'} (${uptimeOf(one) ?? '-'}%)`,
    fill(LANG.UPTIME_WORKING, { hours: parseAmount(one.working_hours) }),
    fill(LANG.UPTIME_BREAKDOWNS, { count: parseAmount(one.breakdown_closed), hours: parseAmount(one.breakdown_hours) }),
  ]),
})

/** The assets are those of the first period. A later one may lack some, or name them in another order. */
export function uptimeChart(uptimes: Uptimes, { name = '', type = '' }: UptimeObject, dates: Dates) {
  const tracked = Object.entries(Object.values(uptimes)[0] ?? {})
  const periods = Object.entries(uptimes).map(([period, byAsset]) => {
    return { period, byAsset, assets: tracked.flatMap(([key]) => byAsset?.[key] ?? []) }
  })
  const columns = tracked.map(([key, first]) => ({
    name: first?.asset_name,
    points: periods.map(({ byAsset }) => ({ value: uptimeOf(byAsset?.[key]) })),
  }))
  const averages = periods.map(({ assets }) => ({ value: averageOf(assets) }))
  const [from = '', to = ''] = [dates.previousDate, dates.currentDate].map((day) => formatDate(day, 'D MMMM YYYY'))
  return series({
    ...{ kind: 'columns', height: 320, max: 100, smooth: true, legend: 'bottom' },
    title: fill(LANG.UPTIME_CHART_TITLE, { type, name, from, to }),
    labels: periods.map(({ period }) => dayLabel(period)),
    series: [...columns, { name: LANG.AVG, colour: 'black', isLine: true, isHiddenInLegend: true, points: averages }],
    tips: periods.map(({ period, assets }) => tipOf(period, assets)),
  })
}
