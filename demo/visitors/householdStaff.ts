import type { Rating } from '@/admin/security/household-staff/RatingsController'
import { stringifyFields } from '../core/collection'
import { findById, contains } from '../core/records'
import { refusal, success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { dayFromToday, times } from '../core/sample'
import { lakeviewOnly } from '../core/share'

const AT = 'visitor/v1/society/:site'
const HERE = { id: '4', flat_no: 'A-101' }
const NEXT_DOOR = { id: '6', flat_no: 'A-102' }

const member = (id: number, name: string, category: string, type: number | string, units: (typeof HERE)[]) => ({
  ...{ id, name, category, type, mobile: String(9_822_200_000 + id) },
  work_location: units,
  notify_to: id === 1 ? units.map((unit) => unit.id) : [],
})

export const householdStaff = lakeviewOnly(() => [
  member(1, 'Savita Pawar', 'Housekeeping', 0, [HERE, NEXT_DOOR]),
  member(2, 'Ganesh Mali', 'Gardening', '1', [HERE]),
  member(3, 'Rekha Jadhav', 'Housekeeping', 1, [NEXT_DOOR]),
  member(4, 'Babu Lal', 'Gardening', 0, []),
])

type Member = ReturnType<typeof member>

const ratings = lakeviewOnly((): Rating[] => [
  { user_id: 6, staff_id: 1, rating: '4', remarks: 'Always on time.', anonymousName: 'A-102' },
  { user_id: 110, staff_id: 1, rating: 5, remarks: null, anonymousName: 'Anonymous' },
])

const ratingsOf = (staffId: unknown, site: Site) => ratings(site).filter(({ staff_id }) => staff_id === Number(staffId))

function asSent(staff: Member, site: Site) {
  const given = ratingsOf(staff.id, site)
  const average = given.reduce((sum, { rating }) => sum + Number(rating), 0) / given.length
  return { ...stringifyFields(staff, ['work_location', 'notify_to']), avg_rating: average ? String(average) : null }
}

const listed =
  (fits: (staff: Member, call: Call) => boolean): Handler =>
  (call, site) =>
    success(householdStaff(site).flatMap((staff) => (fits(staff, call) ? [asSent(staff, site)] : [])))

const onMember =
  (change: (staff: Member, call: Call) => void): Handler =>
  (call, site) => {
    const staff = findById(householdStaff(site), call.body.staff_id)
    if (!staff) return refusal('There is no such member of staff.')
    change(staff, call)
    return success('The change has been saved.')
  }

export const householdStaffRoutes: Routes = {
  [`GET ${AT}/:user/staffs`]: listed((staff, { params }) => staff.work_location.some(({ id }) => id === params.user)),
  [`GET ${AT}/staff/search`]: listed(({ name, mobile }, { query }) => contains(`${name} ${mobile}`, query.input)),
  [`GET ${AT}/getStaffDetailsById`]: listed(({ id }, { query }) => id === Number(query.id)),
  [`GET ${AT}/staffbycategory`]: listed(({ category }, { query }) => category === query.category),
  // Those who work in no unit have no reason to come.
  [`GET ${AT}/categorywsieattendancecount`]: (_, site) =>
    [...new Set(householdStaff(site).map(({ category }) => category))].map((category) => {
      const approved = householdStaff(site).filter((staff) => staff.category === category)
      const present = approved.filter(({ work_location }) => work_location.length)
      return { category, present: present.length, approved: String(approved.length) }
    }),
  [`POST ${AT}/assignStaff`]: onMember((staff, { body }) => staff.work_location.push(body.user)),
  [`POST ${AT}/unassignStaff`]: onMember((staff, { body }) => {
    staff.work_location = staff.work_location.filter(({ id }) => id !== body.user)
  }),
  [`POST ${AT}/staffnotification`]: onMember((staff, { body }) => {
    staff.notify_to = [...staff.notify_to.filter((id) => id !== body.user), ...(body.value === '1' ? [body.user] : [])]
  }),
  [`GET ${AT}/staff/:id/staffattendance`]: ({ params }) =>
    success(
      times(params.id === '1' ? 24 : 0, (n) => ({
        in_time: `${dayFromToday(-1 - n)} 03:1${n % 9}:00`,
        out_time: `${dayFromToday(-1 - n)} 05:30:00`,
      })),
    ),
  [`GET ${AT}/getStaffRatingByStaffId`]: ({ query }, site) => success(ratingsOf(query.staff_id, site)),
  [`POST ${AT}/addOrUpdateRating`]: ({ body, user }, site) => {
    const own = ratingsOf(body.staff_id, site).find(({ user_id }) => user_id === user.id)
    if (own) Object.assign(own, body)
    else ratings(site).push({ ...(body as Rating), user_id: user.id })
    return success(undefined, 'Your rating has been saved.')
  },
}
