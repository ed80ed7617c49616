// Passes and visits.
import type { Pass, Visitor } from '@/admin/security/visitors/passes/pass'
import type { Visit } from '@/admin/security/visitors/visits/visit'
import { createCrudHandlers } from '../core/crudHandlers'
import { contains, findById } from '../core/records'
import { textReply, refusal, success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { DAY, dayFromToday, HOUR, timestamp } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'

const SOCIETY_PATH = 'visitor/v1/society/:site'

const KNOWN_VISITORS: Visitor[] = [
  { id: 71, name: 'Sunil Rao', mobile: '9811100001', address: '14 Hill Road, Pune', image: null, block: 0 },
  { id: 72, name: 'Prakash Jain', mobile: '9811100009', address: null, image: null, block: 1 },
]

/** The unit to which the sample visits and passes belong. It is the unit of the demo resident. */
const SAMPLE_HOME = 'A-101'
interface WithHome {
  home?: string
}

const getHome = ({ user }: Call) => user.flat_no ?? SAMPLE_HOME

const filterByHome = <Row extends WithHome>(rows: Row[], call: Call) =>
  rows.filter(({ home = SAMPLE_HOME }) => home === getHome(call))

const passes = lakeviewOnly((): (Pass & WithHome)[] => [
  {
    id: 1,
    name: 'Sunil Rao',
    mobile: '9811100001',
    date_time: `${dayFromToday(2)} 18:30:00`,
    purpose: 'Dinner',
    valid_days: null,
  },
  {
    id: 2,
    name: 'Maya Tutor',
    mobile: 9811100002,
    date_time: `${dayFromToday(-20)} 16:00:00`,
    valid_days: '["1","5"]',
  },
])

export const visits = lakeviewOnly((): (Visit & WithHome)[] => [
  {
    id: 1,
    name: 'Kiran Shetty',
    mobile: '9811100003',
    purpose: 'Delivery',
    in_time: timestamp(-HOUR / 20),
    allow: null,
    data: '{"coming_from":"City Couriers"}',
  },
  { id: 2, name: 'Asha Menon', mobile: '9811100004', purpose: null, in_time: timestamp(-HOUR / 6), data: null },
  {
    id: 3,
    name: 'Maya Tutor',
    mobile: '9811100002',
    purpose: 'Guest',
    in_time: timestamp(-HOUR),
    allow: '1',
    attended: 0,
  },
  {
    id: 4,
    name: 'Dev Anand',
    mobile: '9811100005',
    purpose: 'Cab',
    in_time: timestamp(-DAY),
    out_time: timestamp(HOUR - DAY),
    allow: 1,
  },
  { id: 5, name: 'Ramesh Gill', mobile: '9811100006', purpose: 'Sales', in_time: timestamp(-3 * DAY), allow: 0 },
])

/** Visitors who wait for permission are still at the gate, so they are not included. */
export const visitorsInside = (site: Site) => visits(site).filter(({ allow, out_time }) => !out_time && Number(allow))

const passHandlers = createCrudHandlers(passes, {
  name: 'pass',
  getComputedFields: (_, call) => ({ home: getHome(call) }),
})

const searchByHome = <Row extends (Visit | Pass) & WithHome>(rows: Row[], call: Call) =>
  filterByHome(rows, call).filter(({ name, mobile }) => contains(`${name} ${mobile}`, String(call.body.input)))

const createVisitHandler =
  (message: string, getChanges: (call: Call) => object): Handler =>
  (call, site) => {
    const visit = findById(visits(site), call.body.visitId ?? call.body.visit_id)
    return visit ? success(Object.assign(visit, getChanges(call)), message) : refusal('There is no such visit.')
  }

export const visitRoutes: Routes = {
  'GET main/familyFlatNoById/:id': (call) => textReply(getHome(call)),
  [`POST ${SOCIETY_PATH}/search`]: ({ body }) => success(KNOWN_VISITORS.filter(({ mobile }) => mobile === body.mobile)),
  [`POST ${SOCIETY_PATH}/searchPass`]: (call, site) => success(searchByHome(passes(site), call).toReversed()),
  [`POST ${SOCIETY_PATH}/createpass`]: passHandlers.add,
  [`POST ${SOCIETY_PATH}/editpass`]: passHandlers.update,
  'POST visitor/v1/cancelpass': passHandlers.remove,

  [`POST ${SOCIETY_PATH}/getVisitsForResident`]: (call, site) => success({ visits: searchByHome(visits(site), call) }),
  [`GET ${SOCIETY_PATH}/getVisitById`]: createCrudHandlers(visits, { name: 'visit' }).get,
  [`POST ${SOCIETY_PATH}/getListForAllowVisit`]: (call, site) =>
    success(filterByHome(visits(site), call).filter(({ allow }) => allow == null)),
  [`POST ${SOCIETY_PATH}/allowVisit`]: createVisitHandler('The gate has been told.', ({ body }) => ({
    allow: body.allow,
  })),
  [`POST ${SOCIETY_PATH}/visitAttended`]: createVisitHandler('The visit has been attended.', () => ({ attended: 1 })),
  [`POST ${SOCIETY_PATH}/extendvisittime`]: createVisitHandler('The visit has been extended.', ({ body }) => ({
    extendby: body.extendby,
  })),
  [`DELETE ${SOCIETY_PATH}/residentdeletevisit`]: createCrudHandlers(visits, { name: 'visit' }).remove,
}
