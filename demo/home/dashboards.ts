import { LAKEVIEW } from '../accounts/people'
import { createCrudHandlers, stringifyFields } from '../core/crudHandlers'
import { refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { perSite } from '../core/perSite'
import { components } from './components'

// Files in catalogue/. Each line is a row on the dashboard. The widths of its widgets add up to twelve columns.
const MANAGERS_DAY = [
  ['collections-against-dues', 'dues-by-age'],
  ['help-desk-trend', 'complaints-by-status'],
  ['work-orders-by-type', 'work-orders-by-status'],
  ['visit-trend', 'visitors-inside'],
  ['electricity-consumption', 'water-consumption'],
].flat()

const WEEKLY_REVIEW = [
  ['collection-by-tower'],
  ['equipment-condition', 'system-status', 'compliance-score'],
  ['pm-compliance', 'item-availability', 'time-between-failures'],
  ['work-order-status-all', 'patrol-rounds'],
  ['staff-attendance', 'household-staff-attendance', 'complaints-by-category'],
].flat()

const FORECASTS = ['equipment-stock', 'contract-expiry-forecast', 'asset-age-forecast']

/** In the client, this id is called `DEFAULT_PUBLIC_DASHBOARD`. */
const PUBLIC_DASHBOARD_ID = 58

interface Dashboard {
  id: number
  name: string
  description: string | null
  is_default: number | string
  components: AnyRecord[]
}

/** Returns the components of a dashboard. `files` are the names of their files in catalogue/. */
export const getCatalogueComponents = (site: Site, files: string[]) =>
  files.map((file, order) => {
    const catalogueEntry = components(site).find(({ code }) => code === file)
    if (!catalogueEntry) throw new Error(`The catalogue has no ${file}.html.`)
    const { html: _html, ...component } = catalogueEntry
    return { ...component, order, societies: [String(LAKEVIEW)] }
  })

export const dashboards = perSite((site): Dashboard[] => [
  {
    id: PUBLIC_DASHBOARD_ID,
    name: "Manager's day",
    description: 'What needs attention across the site',
    is_default: 1,
    components: getCatalogueComponents(site, MANAGERS_DAY),
  },
  {
    id: 59,
    name: 'Forecasts',
    description: null,
    is_default: '0',
    components: getCatalogueComponents(site, FORECASTS),
  },
  {
    id: 60,
    name: 'Weekly review',
    description: 'Collection by tower, equipment, stock and staff',
    is_default: 0,
    components: getCatalogueComponents(site, WEEKLY_REVIEW),
  },
])

/** The ids of the chosen default dashboards, by user id. Users who never chose one get the public dashboard. */
const defaultDashboardIds = perSite(() => new Map<number, number | undefined>())

const dashboardHandlers = createCrudHandlers(dashboards, { name: 'dashboard', jsonFields: ['components'] })

const getDefaultDashboard: Handler = ({ user }, site) => {
  const defaultId = defaultDashboardIds(site).has(user.id)
    ? defaultDashboardIds(site).get(user.id)
    : PUBLIC_DASHBOARD_ID
  const dashboard = dashboards(site).find(({ id }) => id === defaultId)
  return success(dashboard ? stringifyFields(dashboard, ['components']) : null)
}

export const dashboardRoutes: Routes = {
  'GET main/v2/my/dashboards': dashboardHandlers.list(),
  'POST main/my/dashboard': (call, site) =>
    (call.body.id ? dashboardHandlers.update : dashboardHandlers.add)(call, site),
  'DELETE main/my/dashboard': dashboardHandlers.remove,
  'POST main/my/dashboarddefault': dashboardHandlers.update,
  'GET main/v2/my/defaultdashboard': getDefaultDashboard,
  'POST main/v2/my/defaultdashboard': (call, site) => {
    const id = Number(call.body.id) || undefined
    if (id && !dashboards(site).some((one) => one.id === id)) return refusal('There is no such dashboard.')
    defaultDashboardIds(site).set(call.user.id, id)
    return getDefaultDashboard(call, site)
  },
}
