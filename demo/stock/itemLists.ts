import { parseAmount } from '@/common/format/money'
import { contains } from '../core/records'
import { csvReply, pagedReply, success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { entriesAt, entriesOf } from './items'

export const STATES = {
  available: ({ Stock }: AnyRecord) => Stock > 0,
  max_stock: (record: AnyRecord) => parseAmount(record['Max Stock']) > 0 && record.Stock > record['Max Stock'],
  under_threshold: (record: AnyRecord) => record.Stock > 0 && record.Stock < record['Min Stock'],
  out_of_stock: ({ Stock }: AnyRecord) => Stock <= 0,
}

/** Newest first, so that an item that was just added is on view. */
const page =
  (fits: (stock: AnyRecord) => boolean): Handler =>
  (call, { graph }) =>
    pagedReply(
      entriesAt(graph, call.query.warehouse_id)
        .filter(({ stock }) => fits(stock[0]!))
        .reverse(),
      call,
    )

export const itemListRoutes: Routes = {
  'GET ppm/v3/item/nodes/warehouse': page(() => true),
  'GET ppm/v3/items/available/warehouse': page(STATES.available),
  'GET ppm/v3/items/above/stock/warehouse': page(STATES.max_stock),
  'GET ppm/v3/items/under/threshold/warehouse': page(STATES.under_threshold),
  'GET ppm/v3/items/out/stock/warehouse': page(STATES.out_of_stock),
  'GET ppm/v3/item/availability/count/warehouse': ({ query }, { graph }) => {
    const records = entriesAt(graph, query.warehouse_id).map(({ stock }) => stock[0]!)
    const counts = Object.entries(STATES).map(([state, fits]) => [state, records.filter(fits).length])
    return success([Object.fromEntries(counts)])
  },
  'GET ppm/v3/item/filter/category': ({ query }, { graph }) =>
    success(entriesAt(graph, query.warehouse_id).filter(({ item }) => item.Category === query.category_id)),
  'GET ppm/v3/item/all/warehouse': ({ query }, { graph }) =>
    success(entriesOf(graph, query.site_uuid).filter(({ item }) => contains(item.Name, query.str))),
  'GET ppm/v3/inventory/warehouseitemsummary': ({ query }, { graph }) =>
    csvReply(
      entriesAt(graph, query.warehouse_uuid).map(({ item, stock }) => ({ Item: item.Name, Stock: stock[0]!.Stock })),
    ),
}
