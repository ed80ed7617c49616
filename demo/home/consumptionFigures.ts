// What the home's widgets ask of the sensors. Electricity follows the power meter's log book, and water the units.
import { roundAmount, sumAmounts } from '@/common/format/money'
import { unitsOf } from '../books/plans'
import { isDayBetween } from '../core/records'
import { success, type Call, type Handler, type Routes } from '../core/route'
import { DAY, dayFromToday, toLocalDay, groupBy, nthInCycle, times } from '../core/sample'
import { powerReadingsOf } from '../logs/meters'

type Use = { date: string; used: number }

/** How a day's use spreads over its hours. */
const HOURS = [2, 2, 1, 1, 2, 3, 6, 8, 7, 5, 4, 4, 4, 4, 3, 3, 4, 5, 6, 7, 7, 6, 4, 2]
const LITRES_A_UNIT = 420

/** By the day of the month, or by the hour: as `_group_by` says. */
function buckets(days: Use[], { query }: Call) {
  const [key, , format] = query._group_by.split(',')
  const [from, to] = [toLocalDay(Number(query.from)), toLocalDay(query.to - 1000)]
  const partsOf = ({ date, used }: Use) =>
    format === 'dd'
      ? [{ at: Number(date.slice(8)), used }]
      : HOURS.map((share, at) => ({ at, used: (used * share) / sumAmounts(HOURS) }))
  const parts = days.filter(({ date }) => isDayBetween(date, from, to)).flatMap(partsOf)
  return groupBy(parts, ({ at }) => at).map(([at, own]) => {
    const values = own.map(({ used }) => roundAmount(used))
    const spread = {
      _min: Math.min(...values),
      _max: Math.max(...values),
      _avg: String(sumAmounts(values) / values.length),
    }
    return { [key]: String(at), ...(query._group_by_agg.startsWith('sum:') ? { _sum: sumAmounts(values) } : spread) }
  })
}

export const electricityUse: Handler = (call, site) => {
  const register = call.query._group_by_agg.includes('Dg ') ? 'consumption_dg' : 'consumption_grid'
  const readings = powerReadingsOf(site, call.query.device ?? site.graph.getByName('ASSET', 'Diesel generator')._ID)
  const days = readings.map((reading) => ({ date: reading.date_time.slice(0, 10), used: reading[register] }))
  return success({ efficiency: buckets(days, call) })
}

export const consumptionFigureRoutes: Routes = {
  'GET iot/iot1/v1/waterreadings': (call, site) => {
    const usual = unitsOf(site).length * LITRES_A_UNIT
    const on = (date: string) => ({
      date,
      used: usual * nthInCycle([1, 0.94, 1.18, 1.22, 0.9, 0.97, 1.02], Date.parse(date) / DAY),
    })
    return success({
      reading: buckets(
        times(365, (n) => on(dayFromToday(-n))),
        call,
      ),
    })
  },
  'GET ppm/v3/footfallammonia': () =>
    success(
      times(60, (key) => {
        const footfall = Math.round(60 + 45 * Math.sin(key / 5) + nthInCycle([0, 9, -6], key))
        return {
          key,
          footfall,
          ammonia: key % 13 === 7 ? null : String(Math.round(170 + 55 * Math.sin(key / 5 - 0.7))),
        }
      }),
    ),
}
