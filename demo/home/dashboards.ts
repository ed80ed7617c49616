import { LAKEVIEW } from '../accounts/people'
import { collection, withTexts } from '../core/collection'
import { refusal, success, type Handler, type Loose, type Routes, type Site } from '../core/route'
import { share } from '../core/share'
import { components } from './components'

/** What the home opens with: files of catalogue/, in the order in which they stand. A desk has twelve columns. */
const MANAGERS_DAY = [
  'collections-against-dues', // 8
  'dues-by-age', // 4
  'help-desk-trend', // 8
  'complaints-by-status', // 4
  'visit-trend', // 8
  'visitors-inside', // 4
  'electricity-consumption', // 6
  'water-consumption', // 6
  'work-orders-by-type', // 8
  'staff-attendance', // 4
  'equipment-condition', // 4
  'system-status', // 4
  'compliance-score', // 4
  'pm-compliance', // 4
  'item-availability', // 4
  'time-between-failures', // 4
]

const FORECASTS = ['equipment-stock', 'contract-expiry-forecast', 'asset-age-forecast']

/** The public one, which the client names. */
const PUBLIC = 58

interface Dashboard {
  id: number
  name: string
  description: string | null
  is_default: number | string
  components: Loose[]
}

/** A dashboard's components, by the names of their files. */
export const placed = (site: Site, files: string[]) =>
  files.map((file, order) => {
    const listed = components(site).find(({ code }) => code === file)
    if (!listed) throw new Error(`The catalogue has no ${file}.html.`)
    const { html: _html, ...component } = listed
    return { ...component, order, societies: [String(LAKEVIEW)] }
  })

export const dashboards = share((site): Dashboard[] => [
  {
    id: PUBLIC,
    name: "Manager's day",
    description: 'What needs attention across the site',
    is_default: 1,
    components: placed(site, MANAGERS_DAY),
  },
  { id: 59, name: 'Forecasts', description: null, is_default: '0', components: placed(site, FORECASTS) },
])

/** By user. Who has never chosen has the public one. */
const defaults = share(() => new Map<number, number | undefined>())

const register = collection(dashboards, { name: 'dashboard', texts: ['components'] })

const ownDefault: Handler = ({ user }, site) => {
  const chosen = defaults(site).has(user.id) ? defaults(site).get(user.id) : PUBLIC
  const dashboard = dashboards(site).find(({ id }) => id === chosen)
  return success(dashboard ? withTexts(dashboard, ['components']) : null)
}

export const dashboardRoutes: Routes = {
  'GET main/v2/my/dashboards': register.list(),
  'POST main/my/dashboard': (call, site) => (call.body.id ? register.change : register.add)(call, site),
  'DELETE main/my/dashboard': register.remove,
  'POST main/my/dashboarddefault': register.change,
  'GET main/v2/my/defaultdashboard': ownDefault,
  'POST main/v2/my/defaultdashboard': (call, site) => {
    const id = Number(call.body.id) || undefined
    if (id && !dashboards(site).some((one) => one.id === id)) return refusal('There is no such dashboard.')
    defaults(site).set(call.user.id, id)
    return ownDefault(call, site)
  },
}
