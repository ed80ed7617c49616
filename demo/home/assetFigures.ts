// Data for the home's widgets about assets and their breakdowns.
import { success, type Call, type Routes, type Site } from '../core/route'
import type { GraphNode } from '../maintenance/graph'
import { getSiteUuid } from '../maintenance/sites'
import { isClosed, toOrderRow, findOrdersRaised } from './workOrderFigures'

export const getSiteAssets = ({ user }: Call, { graph }: Site) =>
  graph.findAll('ASSET', { site_uuid: getSiteUuid(user.societyId) })

const findBreakdowns = (call: Call, site: Site, from?: string) =>
  findOrdersRaised(call, site, from).filter((wo) => wo.breakdown)

/** All assets, each with those of the given work orders that belong to it. */
const pairAssetsWithOrders = (call: Call, site: Site, orders: GraphNode[]) =>
  getSiteAssets(call, site).map((asset) => ({
    asset,
    assetOrders: orders.filter(({ asset_uuid }) => asset_uuid === asset.uuid),
  }))

const findAssetsWithOrders = (call: Call, site: Site, orders: GraphNode[]) =>
  pairAssetsWithOrders(call, site, orders).filter(({ assetOrders }) => assetOrders.length)

export const assetFigureRoutes: Routes = {
  'GET ppm/v3/asset/society/all': (call, site) => {
    const assets = getSiteAssets(call, site)
    return { ...success(assets), metadata: { count: assets.length } }
  },
  'GET ppm/v3/asset/breakdown/open': (call, site) => {
    const open = findBreakdowns(call, site).filter((wo) => !isClosed(wo))
    return success(findAssetsWithOrders(call, site, open).map(({ asset }) => asset))
  },
  'GET ppm/v3/asset/breakdown/count': (call, site) => {
    const rows = findAssetsWithOrders(call, site, findBreakdowns(call, site, call.query.from_date))
    return success(rows.map(({ asset, assetOrders }) => ({ asset, breakdown_count: assetOrders.length })))
  },
  'GET ppm/v3/asset/workorder/dates': (call, site) =>
    success(
      findAssetsWithOrders(call, site, findOrdersRaised(call, site, call.query.from_date)).map(({ asset }) => asset),
    ),
  'GET ppm/v3/asset/health': (call, site) => {
    const rows = pairAssetsWithOrders(call, site, findBreakdowns(call, site, call.query.from))
    return success(rows.map(({ asset, assetOrders }) => ({ asset, breakdown: assetOrders.length })))
  },
  'GET ppm/v3/workorder/breakdown/all/date': (call, site) => success(findBreakdowns(call, site, call.query.date)),
  'GET ppm/v3/asset/breakdown/all': (call, site) => {
    const assetWithOrders = pairAssetsWithOrders(call, site, findBreakdowns(call, site)).find(
      ({ asset }) => asset._ID === Number(call.query.id),
    )
    return success(assetWithOrders?.assetOrders.map((wo) => toOrderRow(wo, site)))
  },
  // If the request chooses no assets, list all that ever had a breakdown.
  'GET ppm/v3/assetsbreakdownsummary': (call, site) => {
    const chosenIds = call.query.asset_ids?.split(',').map(Number)
    return success(
      pairAssetsWithOrders(call, site, findBreakdowns(call, site))
        .filter(({ asset, assetOrders }) => (chosenIds ? chosenIds.includes(asset._ID) : assetOrders.length))
        .map(({ asset: { _ID, Name }, assetOrders }) => {
          return { _ID, Name, total: assetOrders.length, open: assetOrders.filter((wo) => !isClosed(wo)).length }
        }),
    )
  },
}
