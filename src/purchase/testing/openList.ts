import { demo, startController } from '@/common/testing/harness'
import { openStockPage } from '@/stock/testing/inStock'
import type { Entry } from '../list/entry'
import { PurchaseListController, type ListKind } from '../list/PurchaseListController'

export async function openList(kind: ListKind) {
  openStockPage('purchase')
  const list = await startController(new PurchaseListController(kind, () => {}))
  const press = (label: string, row: Entry) =>
    void kind.actions.find((action) => action.label === label)!.run(list, row)
  return { list, press }
}

/** The bodies of the writes to a path of the maintenance service. */
export const sent = (path: string) =>
  demo.requests.filter((call) => call.method !== 'GET' && call.path === `ppm/v3/${path}`).map(({ body }) => body)
