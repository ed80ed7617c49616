// Data for the home's widgets about visitors and the attendance of staff.
import { roundAmount, sumAmounts } from '@/common/format/money'
import { toStaffRecord, STAFF_TYPES } from '../complaints/lookUps'
import { csvReply, success, type Call, type Routes, type Site } from '../core/route'
import { DAY, toLocalDay, groupBy, nthInCycle, pastDays } from '../core/sampleHelpers'
import { householdStaff } from '../visitors/householdStaff'
import { visitorsInside, visits } from '../visitors/visits'

const toDayNumber = (date: string) => Date.parse(date) / DAY

/** Visits to other units, for each day of the week. The records contain only the visits to a single unit. */
const OTHER_UNITS_VISITS = [44, 52, 78, 85, 41, 38, 47]

function countVisits(date: string, site: Site) {
  const shownVisits = visits(site).filter(({ in_time }) => toLocalDay(in_time) === date).length
  const total_visit = shownVisits + nthInCycle(OTHER_UNITS_VISITS, toDayNumber(date)) + (toDayNumber(date) % 5) * 3
  return { date, total_visit, new_visitor: shownVisits + Math.round(total_visit / (3 + (toDayNumber(date) % 3))) }
}

/** The household staff and the technicians. Each person is absent on the same days of every week. */
function getStaffAttendance({ user }: Call, site: Site) {
  const technicians = site.users.filter(({ societyId, role }) => societyId === user.societyId && role === 'groundstaff')
  const getStaffTypeName = (type: unknown) => STAFF_TYPES.find(({ id }) => id === type)?.name ?? 'Other'
  const staff = [
    ...householdStaff(site),
    ...technicians.map((one) => ({ id: one.id, category: getStaffTypeName(toStaffRecord(one).staff_type) })),
  ]
  return staff.map(({ id, category }, n) => ({
    category,
    countDaysPresent: (days: string[]) =>
      days.filter((date) => (toDayNumber(date) + id) % 7 >= nthInCycle([1, 3, 1, 4, 2], n)).length,
  }))
}

export const visitFigureRoutes: Routes = {
  'GET visitor/v2/society/:site/getactivevisit': (_, site) => success(visitorsInside(site)),
  'GET visitor/v1/society/:site/visittrends': (call, site) => {
    const days = pastDays(call.query.from, call.query.to)
    const dailyVisits = days.map((date) => countVisits(date, site))
    const sumVisits = (visitCounts: typeof dailyVisits) => ({
      new_visitor: sumAmounts(visitCounts.map(({ new_visitor }) => new_visitor)),
      total_visit: String(sumAmounts(visitCounts.map(({ total_visit }) => total_visit))),
    })
    const periods = groupBy(dailyVisits, ({ date }) => (call.query.time_type === 'month' ? date.slice(0, 7) : date))
    const daysPresent = getStaffAttendance(call, site).map(({ countDaysPresent }) => countDaysPresent(days))
    const householdStaffDays = sumAmounts(daysPresent.slice(0, householdStaff(site).length))
    const ins = {
      visible_staff: householdStaffDays,
      invisible_staff: sumAmounts(daysPresent) - householdStaffDays,
      visitors: sumVisits(dailyVisits).total_visit,
    }
    return success({
      data: { data: Object.fromEntries(periods.map(([time, periodVisits]) => [time, sumVisits(periodVisits)])), ins },
    })
  },
  'GET visitor/v1/society/:site/datewisevisit': ({ query }, site) =>
    csvReply(pastDays(query.fromDate, query.toDate).map((date) => countVisits(date, site))),
  'GET visitor/kpi/:site/categoryattendance': (call, site) => {
    const days = pastDays(call.query.from, call.query.to)
    const rows = groupBy(getStaffAttendance(call, site), ({ category }) => category).map(
      ([category, categoryStaff]) => {
        const presentShare =
          sumAmounts(categoryStaff.map(({ countDaysPresent }) => countDaysPresent(days))) /
          (categoryStaff.length * days.length)
        return { category, total_staff: categoryStaff.length, present_ratio: String(roundAmount(presentShare * 100)) }
      },
    )
    return success(days.length ? rows : [])
  },
}
