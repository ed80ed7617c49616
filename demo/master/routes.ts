import type { Band, Service } from '@/admin/dashboards/master/services'
import { CEDAR, OAKWOOD, SOCIETIES } from '../accounts/people'
import { createCrudHandlers } from '../core/crudHandlers'
import { refusal, success, type Call, type Routes, type Site } from '../core/route'
import { HOUR, timestamp } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'
import { getServiceFigure, getServiceRows, SERVICES } from './details'

const BAND_COLOURS = ['#2e9e5b', '#e0a030', '#d1453b']

function createSampleBands(service: Service): Band[] {
  const step = { 'billing-due': 400_000, 'esc-complaint': 5, 'staff-attendence': 4 }[service as string] ?? 20
  const colours = service === 'staff-attendence' ? BAND_COLOURS.toReversed() : BAND_COLOURS
  return colours.map((c, n) => ({ f: n && n * step + 1, t: n < 2 ? (n + 1) * step : null, c }))
}

/** The limits and colours for each figure. They are not set yet for the visits at Oakwood. */
const serviceRecords = perSite(() =>
  SOCIETIES.flatMap(({ id: society_id, name: society_name }) =>
    SERVICES.map((name) => ({
      name,
      company_id: 1,
      society_id: society_id as number,
      config:
        society_id === OAKWOOD && name === 'visitor' ? null : { society_name, threshold: createSampleBands(name) },
    })),
  ).map((record, n) => ({ id: n + 1, ...record })),
)

const thresholdHandlers = createCrudHandlers(serviceRecords, { name: 'threshold', jsonFields: ['config'] })

function createFiguresBySociety(service: Service, call: Call, site: Site) {
  const figures = SOCIETIES.map(({ id: society_id, name: society_name }) => {
    const figure = getServiceFigure(service, society_id, call, site)
    const record = serviceRecords(site).findLast((one) => one.name === service && Number(one.society_id) === society_id)
    const bands = record?.config?.threshold ?? []
    const bandIndex = bands.findIndex(({ t }) => t == null || figure <= t)
    return { society_id, society_name, u: String(figure), ...bands[bandIndex], l: bandIndex + 1 || undefined }
  })
  return {
    info: { max_level: BAND_COLOURS.length, def_color: 'grey' },
    groups: [
      { group_name: 'Pune', data: figures.filter(({ society_id }) => society_id !== CEDAR) },
      { group_name: 'Bengaluru', data: figures.filter(({ society_id }) => society_id === CEDAR) },
    ],
  }
}

export const masterRoutes: Routes = {
  'GET main/md/servicewisegroup': (call, site) =>
    success(Object.fromEntries(SERVICES.map((service) => [service, createFiguresBySociety(service, call, site)]))),
  'GET main/md/configuration': () => success({ company: 'Greenfield Estates', group_by: 'City' }),
  'GET main/md/servicedata': (call, site) => {
    const { type, society_id } = call.query
    const society = SOCIETIES.find(({ id }) => id === Number(society_id))
    if (!society || !SERVICES.includes(type)) return refusal('There is no such service.')
    return success({ data: getServiceRows(type, society.id, call, site) })
  },
  'GET main/md/companyroleandservice': (_, site) =>
    success({
      company: {
        id: 1,
        society_ids: JSON.stringify(SOCIETIES.map(({ id }) => id)),
        roles: [
          { id: 1, name: 'Portfolio Manager', config: '{"cities":["Bengaluru","Pune"]}' },
          { id: 2, name: 'Auditor', config: null },
        ],
      },
      societies: SOCIETIES,
      services: serviceRecords(site).map((one) => ({ ...one, config: one.config && JSON.stringify(one.config) })),
    }),
  'POST main/md/companyservice': thresholdHandlers.add,
  'PUT main/md/companyservice': thresholdHandlers.update,
  'GET main/md/getcompanyuseractivity': (_, { users }) =>
    success(
      users
        .filter(({ role }) => role === 'admin' || role === 'supervisor')
        .map(({ name, designation_name, societyId }, n) => ({
          name,
          role: designation_name,
          society: SOCIETIES.find(({ id }) => id === societyId)?.name,
          last_seen: timestamp(-(n * 9 + 1) * HOUR),
        })),
    ),
  'GET main/md/misdata': (call, site) =>
    success(
      SOCIETIES.map(({ id, name }) => ({
        society: name,
        open_requests: getServiceFigure('open-complaint', id, call, site),
        staff_present: getServiceFigure('staff-attendence', id, call, site),
        dues: getServiceFigure('billing-due', id, call, site).toFixed(2),
        open_tasks: getServiceFigure('ppm-notclosed', id, call, site),
        visits: getServiceFigure('visitor', id, call, site),
      })),
    ),
}
