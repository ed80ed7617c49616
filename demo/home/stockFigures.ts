// What the home's widgets ask about the items of all warehouses.
import { csvFile, success, type Call, type Loose, type Routes, type Site } from '../core/route'
import { siteUuidOf } from '../maintenance/sites'
import { STATES } from '../stock/itemLists'
import { entriesOf } from '../stock/items'

/** An item has a row for each warehouse that keeps it. */
export const stocked = ({ user, query }: Call, { graph }: Site): Loose[] =>
  entriesOf(graph, siteUuidOf(user.societyId), query.warehouse_uuid).flatMap(({ item, stock }) =>
    stock.map((record) => ({ ...record, Name: item.Name })),
  )

export const stockFigureRoutes: Routes = {
  'GET ppm/v3/items/under/threshold': (call, site) => success(stocked(call, site).filter(STATES.under_threshold)),
  'GET ppm/v3/item/availability/count': (call, site) => {
    const records = stocked(call, site)
    const counts = Object.entries(STATES).map(([state, fits]) => [state, records.filter(fits).length])
    return success([Object.fromEntries(counts)])
  },
  'GET ppm/v3/export/items': (call, site) => csvFile(stocked(call, site).map(({ Name, Stock }) => ({ Name, Stock }))),
}
