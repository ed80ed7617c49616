import { LAKEVIEW } from '../accounts/people'
import { createCrudHandlers, stringifyFields } from '../core/collection'
import { refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { perSite } from '../core/share'
import { components } from './components'

// Files of catalogue/, a row of the desk to a line. Their widths add up to its twelve columns.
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

/** The id of the public dashboard, which the client knows as `DEFAULT_PUBLIC_DASHBOARD`. */
const PUBLIC = 58

interface Dashboard {
  id: number
  name: string
  description: string | null
  is_default: number | string
  components: AnyRecord[]
}

/** A dashboard's components, by the names of their files. */
export const placed = (site: Site, files: string[]) =>
  files.map((file, order) => {
    const listed = components(site).find(({ code }) => code === file)
    if (!listed) throw new Error(`The catalogue has no ${file}.html.`)
    const { html: _html, ...component } = listed
    return { ...component, order, societies: [String(LAKEVIEW)] }
  })

export const dashboards = perSite((site): Dashboard[] => [
  {
    id: PUBLIC,
    name: "Manager's day",
    description: 'What needs attention across the site',
    is_default: 1,
    components: placed(site, MANAGERS_DAY),
  },
  { id: 59, name: 'Forecasts', description: null, is_default: '0', components: placed(site, FORECASTS) },
  {
    id: 60,
    name: 'Weekly review',
    description: 'Collection by tower, equipment, stock and staff',
    is_default: 0,
    components: placed(site, WEEKLY_REVIEW),
  },
])

/** By user. Who has never chosen has the public one. */
const defaults = perSite(() => new Map<number, number | undefined>())

const register = createCrudHandlers(dashboards, { name: 'dashboard', jsonFields: ['components'] })

const ownDefault: Handler = ({ user }, site) => {
  const chosen = defaults(site).has(user.id) ? defaults(site).get(user.id) : PUBLIC
  const dashboard = dashboards(site).find(({ id }) => id === chosen)
  return success(dashboard ? stringifyFields(dashboard, ['components']) : null)
}

export const dashboardRoutes: Routes = {
  'GET main/v2/my/dashboards': register.list(),
  'POST main/my/dashboard': (call, site) => (call.body.id ? register.update : register.add)(call, site),
  'DELETE main/my/dashboard': register.remove,
  'POST main/my/dashboarddefault': register.update,
  'GET main/v2/my/defaultdashboard': ownDefault,
  'POST main/v2/my/defaultdashboard': (call, site) => {
    const id = Number(call.body.id) || undefined
    if (id && !dashboards(site).some((one) => one.id === id)) return refusal('There is no such dashboard.')
    defaults(site).set(call.user.id, id)
    return ownDefault(call, site)
  },
}
