// What the home's widgets ask about the gate.
import { roundAmount, sumAmounts } from '@/common/format/money'
import { staffRecord, STAFF_TYPES } from '../complaints/lookUps'
import { csvReply, success, type Call, type Routes, type Site } from '../core/route'
import { DAY, toLocalDay, groupBy, nthInCycle, pastDays } from '../core/sample'
import { householdStaff } from '../visitors/householdStaff'
import { visitorsInside, visits } from '../visitors/visits'

const dayNumber = (date: string) => Date.parse(date) / DAY

/** The visits that the screens show are one unit's. The other units have so many, by the day of the week. */
const OF_OTHERS = [44, 52, 78, 85, 41, 38, 47]

function visitsOn(date: string, site: Site) {
  const own = visits(site).filter(({ in_time }) => toLocalDay(in_time) === date).length
  const total_visit = own + nthInCycle(OF_OTHERS, dayNumber(date)) + (dayNumber(date) % 5) * 3
  return { date, total_visit, new_visitor: own + Math.round(total_visit / (3 + (dayNumber(date) % 3))) }
}

/** The household staff and the technicians. Each is away on a few days of the week, and always the same. */
function staffOf({ user }: Call, site: Site) {
  const technicians = site.users.filter(({ societyId, role }) => societyId === user.societyId && role === 'groundstaff')
  const tradeOf = (type: unknown) => STAFF_TYPES.find(({ id }) => id === type)?.name ?? 'Other'
  const all = [
    ...householdStaff(site),
    ...technicians.map((one) => ({ id: one.id, category: tradeOf(staffRecord(one).staff_type) })),
  ]
  return all.map(({ id, category }, n) => ({
    category,
    daysIn: (days: string[]) => days.filter((date) => (dayNumber(date) + id) % 7 >= nthInCycle([1, 3, 1, 4, 2], n)).length,
  }))
}

export const visitFigureRoutes: Routes = {
  'GET visitor/v2/society/:site/getactivevisit': (_, site) => success(visitorsInside(site)),
  'GET visitor/v1/society/:site/visittrends': (call, site) => {
    const days = pastDays(call.query.from, call.query.to)
    const counted = days.map((date) => visitsOn(date, site))
    const totals = (some: typeof counted) => ({
      new_visitor: sumAmounts(some.map(({ new_visitor }) => new_visitor)),
      total_visit: String(sumAmounts(some.map(({ total_visit }) => total_visit))),
    })
    const times = groupBy(counted, ({ date }) => (call.query.time_type === 'month' ? date.slice(0, 7) : date))
    const entries = staffOf(call, site).map(({ daysIn }) => daysIn(days))
    const atHomes = sumAmounts(entries.slice(0, householdStaff(site).length))
    const ins = {
      visible_staff: atHomes,
      invisible_staff: sumAmounts(entries) - atHomes,
      visitors: totals(counted).total_visit,
    }
    return success({ data: { data: Object.fromEntries(times.map(([time, own]) => [time, totals(own)])), ins } })
  },
  'GET visitor/v1/society/:site/datewisevisit': ({ query }, site) =>
    csvReply(pastDays(query.fromDate, query.toDate).map((date) => visitsOn(date, site))),
  'GET visitor/kpi/:site/categoryattendance': (call, site) => {
    const days = pastDays(call.query.from, call.query.to)
    const rows = groupBy(staffOf(call, site), ({ category }) => category).map(([category, own]) => {
      const share = sumAmounts(own.map(({ daysIn }) => daysIn(days))) / (own.length * days.length)
      return { category, total_staff: own.length, present_ratio: String(roundAmount(share * 100)) }
    })
    return success(days.length ? rows : [])
  },
}
