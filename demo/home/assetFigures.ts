// What the home's widgets ask about assets and their breakdowns.
import { success, type Call, type Routes, type Site } from '../core/route'
import type { GraphNode } from '../maintenance/graph'
import { getSiteUuid } from '../maintenance/sites'
import { isClosed, listedOrder, raised } from './workOrderFigures'

export const assetsOf = ({ user }: Call, { graph }: Site) =>
  graph.findAll('ASSET', { site_uuid: getSiteUuid(user.societyId) })

const breakdowns = (call: Call, site: Site, from?: string) => raised(call, site, from).filter((wo) => wo.breakdown)

/** Every asset, with its share of these work orders. */
const withOrders = (call: Call, site: Site, orders: GraphNode[]) =>
  assetsOf(call, site).map((asset) => ({ asset, own: orders.filter(({ asset_uuid }) => asset_uuid === asset.uuid) }))

const concerned = (call: Call, site: Site, orders: GraphNode[]) =>
  withOrders(call, site, orders).filter(({ own }) => own.length)

export const assetFigureRoutes: Routes = {
  'GET ppm/v3/asset/society/all': (call, site) => {
    const assets = assetsOf(call, site)
    return { ...success(assets), metadata: { count: assets.length } }
  },
  'GET ppm/v3/asset/breakdown/open': (call, site) => {
    const open = breakdowns(call, site).filter((wo) => !isClosed(wo))
    return success(concerned(call, site, open).map(({ asset }) => asset))
  },
  'GET ppm/v3/asset/breakdown/count': (call, site) => {
    const rows = concerned(call, site, breakdowns(call, site, call.query.from_date))
    return success(rows.map(({ asset, own }) => ({ asset, breakdown_count: own.length })))
  },
  'GET ppm/v3/asset/workorder/dates': (call, site) =>
    success(concerned(call, site, raised(call, site, call.query.from_date)).map(({ asset }) => asset)),
  'GET ppm/v3/asset/health': (call, site) => {
    const rows = withOrders(call, site, breakdowns(call, site, call.query.from))
    return success(rows.map(({ asset, own }) => ({ asset, breakdown: own.length })))
  },
  'GET ppm/v3/workorder/breakdown/all/date': (call, site) => success(breakdowns(call, site, call.query.date)),
  'GET ppm/v3/asset/breakdown/all': (call, site) => {
    const found = withOrders(call, site, breakdowns(call, site)).find(
      ({ asset }) => asset._ID === Number(call.query.id),
    )
    return success(found?.own.map((wo) => listedOrder(wo, site)))
  },
  // Without a choice, those that have ever broken down.
  'GET ppm/v3/assetsbreakdownsummary': (call, site) => {
    const chosen = call.query.asset_ids?.split(',').map(Number)
    return success(
      withOrders(call, site, breakdowns(call, site))
        .filter(({ asset, own }) => (chosen ? chosen.includes(asset._ID) : own.length))
        .map(({ asset: { _ID, Name }, own }) => {
          return { _ID, Name, total: own.length, open: own.filter((wo) => !isClosed(wo)).length }
        }),
    )
  },
}
