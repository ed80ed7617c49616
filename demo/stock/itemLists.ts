import { parseAmount } from '@/common/format/money'
import { contains } from '../core/records'
import { csvReply, pagedReply, success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { getWarehouseEntries, getItemEntries } from './items'

export const STOCK_STATES = {
  available: ({ Stock }: AnyRecord) => Stock > 0,
  max_stock: (record: AnyRecord) => parseAmount(record['Max Stock']) > 0 && record.Stock > record['Max Stock'],
  under_threshold: (record: AnyRecord) => record.Stock > 0 && record.Stock < record['Min Stock'],
  out_of_stock: ({ Stock }: AnyRecord) => Stock <= 0,
}

/** Newest first, so that the person sees an item that was just added. */
const listItems =
  (matches: (stock: AnyRecord) => boolean): Handler =>
  (call, { graph }) =>
    pagedReply(
      getWarehouseEntries(graph, call.query.warehouse_id)
        .filter(({ stock }) => matches(stock[0]!))
        .reverse(),
      call,
    )

export const itemListRoutes: Routes = {
  'GET ppm/v3/item/nodes/warehouse': listItems(() => true),
  'GET ppm/v3/items/available/warehouse': listItems(STOCK_STATES.available),
  'GET ppm/v3/items/above/stock/warehouse': listItems(STOCK_STATES.max_stock),
  'GET ppm/v3/items/under/threshold/warehouse': listItems(STOCK_STATES.under_threshold),
  'GET ppm/v3/items/out/stock/warehouse': listItems(STOCK_STATES.out_of_stock),
  'GET ppm/v3/item/availability/count/warehouse': ({ query }, { graph }) => {
    const records = getWarehouseEntries(graph, query.warehouse_id).map(({ stock }) => stock[0]!)
    const counts = Object.entries(STOCK_STATES).map(([state, isInState]) => [state, records.filter(isInState).length])
    return success([Object.fromEntries(counts)])
  },
  'GET ppm/v3/item/filter/category': ({ query }, { graph }) =>
    success(getWarehouseEntries(graph, query.warehouse_id).filter(({ item }) => item.Category === query.category_id)),
  'GET ppm/v3/item/all/warehouse': ({ query }, { graph }) =>
    success(getItemEntries(graph, query.site_uuid).filter(({ item }) => contains(item.Name, query.str))),
  'GET ppm/v3/inventory/warehouseitemsummary': ({ query }, { graph }) =>
    csvReply(
      getWarehouseEntries(graph, query.warehouse_uuid).map(({ item, stock }) => ({
        Item: item.Name,
        Stock: stock[0]!.Stock,
      })),
    ),
}
