// Older routes of the maintenance dashboard, which have the society's id in the path.
import { success, type Routes } from '../core/route'
import { dayFromToday } from '../core/sampleHelpers'
import type { GraphNode } from './graph'
import { getSiteUuid } from './sites'

function countOrders(orders: GraphNode[]) {
  const count = (test: (wo: GraphNode) => unknown) => String(orders.filter(test).length)
  return {
    TOTAL: orders.length,
    ASSIGNED: count(({ Assigned }) => Assigned?.length),
    OPEN: count(({ Status }) => Status === 'OPEN'),
    PENDING: count(({ Status }) => Status === 'HOLD'),
    DONE: count(({ Status }) => Status === 'COMPLETED'),
    PLANNED: count(({ Type }) => Type === 'PLANNED'),
    UNPLANNED: count(({ Type }) => Type !== 'PLANNED'),
  }
}

const formatMonth = (days: number) =>
  new Date(dayFromToday(days)).toLocaleDateString('en', { month: 'short', year: 'numeric' })

const createForecast = (...counts: number[]) =>
  Object.fromEntries(counts.map((count, n) => [formatMonth(n * 92), count]))

export const summaryRoutes: Routes = {
  'GET ppm/v1/society/:site/dashboard': ({ params }, { graph }) => {
    const orders = graph.findAll('WORKORDER', { site_uuid: getSiteUuid(params.site) })
    const today = countOrders(orders.filter((wo) => wo['Due Date'] === dayFromToday(0)))
    return success({
      today,
      all: countOrders(orders),
      forecast_amc: createForecast(1, 3, 2),
      forecast_exp: createForecast(0, 2, 5),
    })
  },
  'GET ppm/v1/society/:site/assets': ({ params }, { graph }) => {
    const assets = graph.findAll('ASSET', { site_uuid: getSiteUuid(params.site) })
    const toAssetRow = ({ _ID, Name, location, created_at }: GraphNode) => {
      return { id: _ID, name: Name, location: graph.get('LOCATION', location)?.Name, created_at, data: '{}' }
    }
    return success(assets.map(toAssetRow))
  },
}
