// What the home's widgets ask about the items of all warehouses.
import { sumAmounts } from '@/common/format/money'
import { csvReply, success, type Call, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { getSiteUuid } from '../maintenance/sites'
import { STATES } from '../stock/itemLists'
import { entriesOf } from '../stock/items'
import { linesOf } from '../stock/ledger'

/** An item has a row for each warehouse that keeps it. */
const stocked = ({ user, query }: Call, { graph }: Site): AnyRecord[] =>
  entriesOf(graph, getSiteUuid(user.societyId), query.warehouse_uuid).flatMap(({ item, stock }) =>
    stock.map((record) => ({ ...record, Name: item.Name })),
  )

const inState =
  (fits: (record: AnyRecord) => boolean): Handler =>
  (call, site) =>
    success(stocked(call, site).filter(fits))

export const stockFigureRoutes: Routes = {
  'GET ppm/v3/items/available': inState(STATES.available),
  'GET ppm/v3/items/above/stock': inState(STATES.max_stock),
  'GET ppm/v3/items/under/threshold': inState(STATES.under_threshold),
  'GET ppm/v3/items/out/stock': inState(STATES.out_of_stock),
  'GET ppm/v3/item/distribution': ({ query }, { graph }) => {
    const site_uuid = getSiteUuid(query.society_id)
    const held = entriesOf(graph, site_uuid, query.warehouse_id).filter(({ stock }) => stock.some(STATES.available))
    const countIn = (uuid: string) => held.filter(({ item }) => item.Category === uuid).length
    const categories = graph.findAll('ITEM_CATEGORY', { site_uuid })
    return success(categories.map((category) => ({ category, item_count: countIn(category.uuid) })))
  },
  'GET ppm/v3/item/most/active': ({ query }, { graph }) => {
    const site_uuid = getSiteUuid(query.society_id)
    const lines = graph.findAll('ISSUE', { site_uuid }).flatMap((issue) => linesOf(graph, issue))
    const rows = graph.findAll('ITEM', { site_uuid }).map((item) => ({
      item,
      issued: sumAmounts(lines.map(({ item_uuid, Quantity }) => (item_uuid === item.uuid ? Quantity : 0))),
    }))
    const moved = rows.filter(({ issued }) => issued).sort((one, other) => other.issued - one.issued)
    return success(moved.slice(0, Number(query.per_page)))
  },
  'GET ppm/v3/items/expiry/count/warehouse': ({ query: { warehouse_id, from, to } }, { graph }) =>
    success(
      graph
        .findAll('BATCH', { warehouse: warehouse_id })
        .filter((batch) => batch['Expiry Date'] >= from && batch['Expiry Date'] <= to),
    ),
  'GET ppm/v3/item/availability/count': (call, site) => {
    const records = stocked(call, site)
    const counts = Object.entries(STATES).map(([state, fits]) => [state, records.filter(fits).length])
    return success([Object.fromEntries(counts)])
  },
  'GET ppm/v3/export/items': (call, site) => csvReply(stocked(call, site).map(({ Name, Stock }) => ({ Name, Stock }))),
}
