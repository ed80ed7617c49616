import { createStockReader } from '@demo/stock/ledger'
import { demo } from '@/common/testing/harness'
import { getDemoRecord } from './openStockPage'

/** The bodies of the requests to this path of the maintenance service. */
export const getSentBodies = (path: string) =>
  demo.requests.filter((call) => call.path === `ppm/v3/${path}`).map(({ body }) => body)

/** The demo site's current stock, by the names of a warehouse and an item. */
export function getDemoStock(warehouse: string, item: string): number {
  const records = createStockReader(demo.site.graph)(getDemoRecord('ITEM', item).uuid)
  return records.find((record) => record.warehouse === getDemoRecord('WAREHOUSE', warehouse).uuid)?.Stock
}
