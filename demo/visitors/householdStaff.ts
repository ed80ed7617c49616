import type { Rating } from '@/admin/security/household-staff/RatingsController'
import { stringifyFields } from '../core/crudHandlers'
import { findById, contains } from '../core/records'
import { refusal, success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { dayFromToday, times } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'

const SOCIETY_PATH = 'visitor/v1/society/:site'
const RESIDENT_UNIT = { id: '4', flat_no: 'A-101' }
const TENANT_UNIT = { id: '6', flat_no: 'A-102' }

const createStaff = (
  id: number,
  name: string,
  category: string,
  type: number | string,
  units: (typeof RESIDENT_UNIT)[],
) => ({
  ...{ id, name, category, type, mobile: String(9_822_200_000 + id) },
  work_location: units,
  notify_to: id === 1 ? units.map((unit) => unit.id) : [],
})

export const householdStaff = lakeviewOnly(() => [
  createStaff(1, 'Savita Pawar', 'Housekeeping', 0, [RESIDENT_UNIT, TENANT_UNIT]),
  createStaff(2, 'Ganesh Mali', 'Gardening', '1', [RESIDENT_UNIT]),
  createStaff(3, 'Rekha Jadhav', 'Housekeeping', 1, [TENANT_UNIT]),
  createStaff(4, 'Babu Lal', 'Gardening', 0, []),
])

type HouseholdStaff = ReturnType<typeof createStaff>

const staffRatings = lakeviewOnly((): Rating[] => [
  { user_id: 6, staff_id: 1, rating: '4', remarks: 'Always on time.', anonymousName: 'A-102' },
  { user_id: 110, staff_id: 1, rating: 5, remarks: null, anonymousName: 'Anonymous' },
])

const getRatings = (staffId: unknown, site: Site) =>
  staffRatings(site).filter(({ staff_id }) => staff_id === Number(staffId))

function toStaffRow(staff: HouseholdStaff, site: Site) {
  const ratings = getRatings(staff.id, site)
  const average = ratings.reduce((sum, { rating }) => sum + Number(rating), 0) / ratings.length
  return { ...stringifyFields(staff, ['work_location', 'notify_to']), avg_rating: average ? String(average) : null }
}

const createListHandler =
  (matches: (staff: HouseholdStaff, call: Call) => boolean): Handler =>
  (call, site) =>
    success(householdStaff(site).flatMap((staff) => (matches(staff, call) ? [toStaffRow(staff, site)] : [])))

const createChangeHandler =
  (changeStaff: (staff: HouseholdStaff, call: Call) => void): Handler =>
  (call, site) => {
    const staff = findById(householdStaff(site), call.body.staff_id)
    if (!staff) return refusal('There is no such member of staff.')
    changeStaff(staff, call)
    return success('The change has been saved.')
  }

export const householdStaffRoutes: Routes = {
  [`GET ${SOCIETY_PATH}/:user/staffs`]: createListHandler((staff, { params }) =>
    staff.work_location.some(({ id }) => id === params.user),
  ),
  [`GET ${SOCIETY_PATH}/staff/search`]: createListHandler(({ name, mobile }, { query }) =>
    contains(`${name} ${mobile}`, query.input),
  ),
  [`GET ${SOCIETY_PATH}/getStaffDetailsById`]: createListHandler(({ id }, { query }) => id === Number(query.id)),
  [`GET ${SOCIETY_PATH}/staffbycategory`]: createListHandler(({ category }, { query }) => category === query.category),
  // Staff who work in no unit are counted as absent.
  [`GET ${SOCIETY_PATH}/categorywsieattendancecount`]: (_, site) =>
    [...new Set(householdStaff(site).map(({ category }) => category))].map((category) => {
      const approved = householdStaff(site).filter((staff) => staff.category === category)
      const present = approved.filter(({ work_location }) => work_location.length)
      return { category, present: present.length, approved: String(approved.length) }
    }),
  [`POST ${SOCIETY_PATH}/assignStaff`]: createChangeHandler((staff, { body }) => staff.work_location.push(body.user)),
  [`POST ${SOCIETY_PATH}/unassignStaff`]: createChangeHandler((staff, { body }) => {
    staff.work_location = staff.work_location.filter(({ id }) => id !== body.user)
  }),
  [`POST ${SOCIETY_PATH}/staffnotification`]: createChangeHandler((staff, { body }) => {
    staff.notify_to = [...staff.notify_to.filter((id) => id !== body.user), ...(body.value === '1' ? [body.user] : [])]
  }),
  [`GET ${SOCIETY_PATH}/staff/:id/staffattendance`]: ({ params }) =>
    success(
      times(params.id === '1' ? 24 : 0, (n) => ({
        in_time: `${dayFromToday(-1 - n)} 03:1${n % 9}:00`,
        out_time: `${dayFromToday(-1 - n)} 05:30:00`,
      })),
    ),
  [`GET ${SOCIETY_PATH}/getStaffRatingByStaffId`]: ({ query }, site) => success(getRatings(query.staff_id, site)),
  [`POST ${SOCIETY_PATH}/addOrUpdateRating`]: ({ body, user }, site) => {
    const ownRating = getRatings(body.staff_id, site).find(({ user_id }) => user_id === user.id)
    if (ownRating) Object.assign(ownRating, body)
    else staffRatings(site).push({ ...(body as Rating), user_id: user.id })
    return success(undefined, 'Your rating has been saved.')
  },
}
