import { stockRecords } from '@demo/stock/ledger'
import { demo } from '@/common/testing/harness'
import { named } from './inStock'

/** The bodies that went to a path of the maintenance service. */
export const sent = (path: string) =>
  demo.requests.filter((call) => call.path === `ppm/v3/${path}`).map(({ body }) => body)

/** What the demo site has in stock now, by the names of a warehouse and an item. */
export function heldAt(warehouse: string, item: string): number {
  const records = stockRecords(demo.site.graph)(named('ITEM', item).uuid)
  return records.find((record) => record.warehouse === named('WAREHOUSE', warehouse).uuid)?.Stock
}
