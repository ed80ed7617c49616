// Data for the home's widgets about work orders, computed from the records of the maintenance screens.
import { isDayBetween } from '../core/records'
import { success, type Call, type Routes, type Site } from '../core/route'
import { toLocalDay, HOUR } from '../core/sampleHelpers'
import type { GraphNode } from '../maintenance/graph'
import { getSiteUuid } from '../maintenance/sites'

const getDayRaised = (wo: GraphNode) => toLocalDay(wo.created_at)

/** The work orders of the user's site that were created in the period, oldest first. */
export const findOrdersRaised = ({ user }: Call, { graph }: Site, from = '', to = '9999') =>
  graph
    .findAll('WORKORDER', { site_uuid: getSiteUuid(user.societyId) })
    .filter((wo) => isDayBetween(getDayRaised(wo), from, to))

const getAssignedUsers = (wo: GraphNode, { users }: Site) => users.filter(({ id }) => [wo.Assigned].flat().includes(id))

export const isClosed = ({ Status }: GraphNode) => Status === 'COMPLETED' || Status === 'CANCELLED'

export const toOrderRow = (wo: GraphNode, site: Site) => ({
  ...{ Sq: wo['Sequence No'], Nm: wo.Name, Typ: wo.Type, St: wo.Status, Cr: wo.created_at },
  Ast: site.graph.get('ASSET', wo.asset_uuid)?.Name ?? null,
  As: getAssignedUsers(wo, site)[0]?.name ?? '',
})

const ORDER_KINDS: Record<string, (wo: GraphNode) => boolean> = {
  predictive: ({ Type }) => Type === 'INSPECTION',
  preventive: ({ Type }) => Type === 'PLANNED',
  reactive: ({ Type }) => Type !== 'INSPECTION' && Type !== 'PLANNED',
}

function countByKind(orders: GraphNode[]) {
  const [PR, PV, R] = Object.values(ORDER_KINDS).map((isOfKind) => orders.filter(isOfKind).length)
  return { PR, PV, R }
}

export const workOrderFigureRoutes: Routes = {
  'GET ppm/v3/workordertypesummarydates': (call, site) => {
    const orders = findOrdersRaised(call, site, call.query.from, call.query.to)
    const days = [...new Set(orders.map(getDayRaised))].sort()
    const data = days.map((DT) => ({ DT, ...countByKind(orders.filter((wo) => getDayRaised(wo) === DT)) }))
    return success({ summary: { total: String(orders.length), ...countByKind(orders) }, data })
  },
  'GET ppm/v3/workorderlistbetweendates': (call, site) => {
    const isOfRequestedKind = ORDER_KINDS[call.query.criteria?.replace('=true', '')] ?? (() => true)
    const orders = findOrdersRaised(call, site, call.query.from, call.query.to).filter(isOfRequestedKind).reverse()
    return success(orders.slice(0, Number(call.query.per_page)).map((wo) => toOrderRow(wo, site)))
  },
  'GET ppm/v3/pmcompliance': (call, site) => {
    const planned = findOrdersRaised(call, site, call.query.from).filter(ORDER_KINDS.preventive!)
    const people = new Set(planned.flatMap((wo) => getAssignedUsers(wo, site)))
    return success(
      [...people].map((user) => {
        const userOrders = planned.filter((wo) => getAssignedUsers(wo, site).includes(user))
        return {
          name: user.name,
          assigned: userOrders.length,
          completed: userOrders.filter((wo) => wo.Status === 'COMPLETED').length,
        }
      }),
    )
  },
  'GET ppm/v3/mtbf': (call, site) => {
    const count = findOrdersRaised(call, site, call.query.from).filter(({ breakdown }) => breakdown).length
    const hours = (Date.now() - Date.parse(call.query.from)) / HOUR
    return success([{ breakdown: count, mtbf: count ? (hours / count).toFixed(1) : null }])
  },
}
