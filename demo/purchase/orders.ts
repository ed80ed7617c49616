import { sum } from '@/common/format/money'
import { countTotals } from '@/stock/lines/amounts'
import type { Routes } from '../core/route'
import { DAY, day, nth, stamp } from '../core/sample'
import type { Graph } from '../maintenance/graph'
import { byUuidAsSiteId, list } from '../maintenance/handlers'
import { SUPERVISOR } from '../maintenance/people'
import { nextNumber } from '../maintenance/sequences'
import { LAKEVIEW_UUID } from '../maintenance/sites'
import { addDocument, linesOf } from '../stock/ledger'

const RELEASED: Record<string, [item: string, ordered: number, received?: number][]> = {
  'Lighting for the car park': [
    ['LED tube 20 W', 10, 4],
    ['LED bulb 9 W', 50],
    ['Insulation tape', 20],
  ],
  'Pump overhaul': [
    ['Bearing 6204', 4],
    ['Mechanical seal 25 mm', 2],
  ],
}

export function addOrders(graph: Graph): void {
  for (const [n, [Title, lines]] of Object.entries(RELEASED).entries()) {
    const line_items = lines.map(([Name, Quantity, Received]) => {
      const item = graph.named('ITEM', Name)
      const Price = Number(item['Purchase Price'])
      const delivered = Received && { Received, Pending: Quantity - Received }
      return {
        item_id: item.uuid,
        Name,
        Quantity,
        Price,
        Amount: sum([Price * Quantity]),
        Priority: 'normal',
        ...(delivered || {}),
      }
    })
    addDocument(graph, 'PURCHASE_ORDER', LAKEVIEW_UUID, {
      Title,
      'Sequence No': nextNumber(graph, LAKEVIEW_UUID, 'PURCHASE_ORDER'),
      Date: day(n - 9),
      Vendor: nth(graph.all('VENDOR'), n).uuid,
      Status: 'RELEASED',
      line_items,
      ...countTotals(line_items),
      'Total Amount': sum(line_items.map(({ Amount }) => Amount)).toFixed(2),
      created_by: SUPERVISOR,
      created_at: stamp((n - 9) * DAY),
    })
  }
}

export const orderRoutes: Routes = {
  'GET ppm/v3/purchase/order/released': list(
    'PURCHASE_ORDER',
    (query) => ({ ...byUuidAsSiteId(query), Status: 'RELEASED' }),
    (order, graph) => ({
      order,
      vendor: [graph.get('VENDOR', order.Vendor) ?? []].flat(),
      items: linesOf(graph, order),
    }),
  ),
}
