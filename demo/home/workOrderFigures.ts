// What the home's widgets ask about work orders, worked out from those that the maintenance screens show.
import { isDayBetween } from '../core/records'
import { success, type Call, type Routes, type Site } from '../core/route'
import { toLocalDay, HOUR } from '../core/sample'
import type { GraphNode } from '../maintenance/graph'
import { getSiteUuid } from '../maintenance/sites'

const dayRaised = (wo: GraphNode) => toLocalDay(wo.created_at)

/** The work orders of the user's site that were raised in these days, oldest first. */
export const raised = ({ user }: Call, { graph }: Site, from = '', to = '9999') =>
  graph.findAll('WORKORDER', { site_uuid: getSiteUuid(user.societyId) }).filter((wo) => isDayBetween(dayRaised(wo), from, to))

const assignedTo = (wo: GraphNode, { users }: Site) => users.filter(({ id }) => [wo.Assigned].flat().includes(id))

export const isClosed = ({ Status }: GraphNode) => Status === 'COMPLETED' || Status === 'CANCELLED'

export const listedOrder = (wo: GraphNode, site: Site) => ({
  ...{ Sq: wo['Sequence No'], Nm: wo.Name, Typ: wo.Type, St: wo.Status, Cr: wo.created_at },
  Ast: site.graph.get('ASSET', wo.asset_uuid)?.Name ?? null,
  As: assignedTo(wo, site)[0]?.name ?? '',
})

const KINDS: Record<string, (wo: GraphNode) => boolean> = {
  predictive: ({ Type }) => Type === 'INSPECTION',
  preventive: ({ Type }) => Type === 'PLANNED',
  reactive: ({ Type }) => Type !== 'INSPECTION' && Type !== 'PLANNED',
}

function countsOf(orders: GraphNode[]) {
  const [PR, PV, R] = Object.values(KINDS).map((isOfKind) => orders.filter(isOfKind).length)
  return { PR, PV, R }
}

export const workOrderFigureRoutes: Routes = {
  'GET ppm/v3/workordertypesummarydates': (call, site) => {
    const orders = raised(call, site, call.query.from, call.query.to)
    const days = [...new Set(orders.map(dayRaised))].sort()
    const data = days.map((DT) => ({ DT, ...countsOf(orders.filter((wo) => dayRaised(wo) === DT)) }))
    return success({ summary: { total: String(orders.length), ...countsOf(orders) }, data })
  },
  'GET ppm/v3/workorderlistbetweendates': (call, site) => {
    const isAsked = KINDS[call.query.criteria?.replace('=true', '')] ?? (() => true)
    const orders = raised(call, site, call.query.from, call.query.to).filter(isAsked).reverse()
    return success(orders.slice(0, Number(call.query.per_page)).map((wo) => listedOrder(wo, site)))
  },
  'GET ppm/v3/pmcompliance': (call, site) => {
    const planned = raised(call, site, call.query.from).filter(KINDS.preventive!)
    const people = new Set(planned.flatMap((wo) => assignedTo(wo, site)))
    return success(
      [...people].map((user) => {
        const own = planned.filter((wo) => assignedTo(wo, site).includes(user))
        return {
          name: user.name,
          assigned: own.length,
          completed: own.filter((wo) => wo.Status === 'COMPLETED').length,
        }
      }),
    )
  },
  'GET ppm/v3/mtbf': (call, site) => {
    const count = raised(call, site, call.query.from).filter(({ breakdown }) => breakdown).length
    const hours = (Date.now() - Date.parse(call.query.from)) / HOUR
    return success([{ breakdown: count, mtbf: count ? (hours / count).toFixed(1) : null }])
  },
}
