import { LAKEVIEW } from '../accounts/people'
import { acknowledge, refusal, success, type Call, type AnyRecord, type Routes } from '../core/route'
import { perSite } from '../core/perSite'
import { addInstruction } from './instructions'
import { addStatuses } from './sampleWorkOrders'
import { getSiteUuid } from './sites'

/** These requests contain the site's id only in the session header. */
const getSessionSiteId = ({ headers }: Call): number => Number(JSON.parse(headers['dwl-auth']!)['site-id'])

/** The settings by site id. */
const siteSettings = perSite((): Record<number, AnyRecord> => ({
  [LAKEVIEW]: { site_id: LAKEVIEW, report_emails: { inventory_stock_alerts: ['stores@demo.example'] } },
}))

export const setupRoutes: Routes = {
  'POST ppm/v3/setup': (call, { siteRecords, graph }) => {
    const record = siteRecords.find(({ site_id }) => site_id === getSessionSiteId(call))
    if (!record?.uuid) return refusal('This site has no maintenance record.')
    if (!graph.findAll('STATUS', { site_uuid: record.uuid }).length) addStatuses(graph, record.uuid)
    return success(Object.assign(record, { [`is_setup_${call.body.service.toLowerCase()}`]: true }))
  },
  'POST ppm/v3/setup/sitecloner': acknowledge('The site is being set up.'),
  'POST ppm/v3/setup/sitecloner/checklists': (call, { graph }) => {
    const checklists = graph.findAll('CHECKLIST', { site_uuid: getSiteUuid(call.body.from_site_id) })
    for (const { uuid, Name } of checklists) {
      const clone = graph.add('CHECKLIST', getSiteUuid(getSessionSiteId(call))!, { Name })
      for (const step of graph.findAll('INSTRUCTION', { ref_uuid: uuid })) addInstruction(graph, clone, step)
    }
    return checklists.length ? success(undefined, 'Checklists cloned.') : refusal('That site has no checklists.')
  },
  'GET ppm/v3/sitesettings': ({ query }, site) => siteSettings(site)[query.site_id] ?? {},
  'POST ppm/v3/sitesettings': (call, site) =>
    success((siteSettings(site)[getSessionSiteId(call)] = call.body.data), 'Settings saved.'),
}
