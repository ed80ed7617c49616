import type { Tooltip } from '@/common/charts/tooltip'
import { formatDate } from '@/common/format/dates'
import { parseAmount, roundAmount, sumAmounts, type Amount } from '@/common/format/money'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { parseNumber } from '@/common/ui/inputs/fields'
import { createSeriesChart } from './charts'
import type { PeriodDates } from './ChosenPeriod'
import { formatDayLabel } from './periods'

/** An asset, a category of assets, or "All". */
export interface UptimeObject {
  name?: string
  type?: string
  uuid?: string
}

type UptimeFigures = Record<
  'uptime_per' | 'working_hours' | 'breakdown_closed' | 'breakdown_hours' | 'no_days',
  Amount
> & {
  asset_name: string
  location?: string | null
}

/** The uptimes of assets. The outer keys are the periods, and the inner keys are the assets. */
export type Uptimes = Record<string, Record<string, UptimeFigures | undefined> | null>

const getUptime = (figures?: UptimeFigures) => parseNumber(figures?.uptime_per) ?? null

function getAverageUptime(assets: UptimeFigures[]): number | null {
  const uptimes = assets.map(getUptime).filter((uptime) => uptime !== null)
  return uptimes.length ? roundAmount(sumAmounts(uptimes) / uptimes.length, 1) : null
}

const createUptimeTooltip = (period: string, assets: UptimeFigures[]): Tooltip => ({
  heading: insertValues(LANG.UPTIME_OF_PERIOD, {
    period,
    average: getAverageUptime(assets) ?? '-',
    days: assets[0]?.no_days ?? '-',
  }),
  rows: assets.map((one) => [
    `${one.asset_name} | ${one.location ?? '-'} (${getUptime(one) ?? '-'}%)`,
    insertValues(LANG.UPTIME_WORKING, { hours: parseAmount(one.working_hours) }),
    insertValues(LANG.UPTIME_BREAKDOWNS, {
      count: parseAmount(one.breakdown_closed),
      hours: parseAmount(one.breakdown_hours),
    }),
  ]),
})

/** Shows the assets of the first period. Later periods may lack some of them, or contain them in a different order. */
export function createUptimeChart(uptimes: Uptimes, { name = '', type = '' }: UptimeObject, dates: PeriodDates) {
  const firstPeriodAssets = Object.entries(Object.values(uptimes)[0] ?? {})
  const periods = Object.entries(uptimes).map(([period, byAsset]) => {
    return { period, byAsset, assets: firstPeriodAssets.flatMap(([key]) => byAsset?.[key] ?? []) }
  })
  const assetSeries = firstPeriodAssets.map(([key, first]) => ({
    name: first?.asset_name,
    points: periods.map(({ byAsset }) => ({ value: getUptime(byAsset?.[key]) })),
  }))
  const averages = periods.map(({ assets }) => ({ value: getAverageUptime(assets) }))
  const [from = '', to = ''] = [dates.previousDate, dates.currentDate].map((day) => formatDate(day, 'D MMMM YYYY'))
  return createSeriesChart({
    ...{ kind: 'columns', height: 320, max: 100, smooth: true, legend: 'bottom' },
    title: insertValues(LANG.UPTIME_CHART_TITLE, { type, name, from, to }),
    labels: periods.map(({ period }) => formatDayLabel(period)),
    series: [
      ...assetSeries,
      { name: LANG.AVG, colour: 'black', isLine: true, isHiddenInLegend: true, points: averages },
    ],
    tips: periods.map(({ period, assets }) => createUptimeTooltip(period, assets)),
  })
}
