import { demo, startController } from '@/common/testing/harness'
import { openStockPage } from '@/stock/testing/openStockPage'
import type { PurchaseRecord } from '../list/purchaseRecord'
import { PurchaseListController, type ListOptions } from '../list/PurchaseListController'

export async function openList(options: ListOptions) {
  openStockPage('purchase')
  const list = await startController(new PurchaseListController(options, () => {}))
  const clickAction = (label: string, row: PurchaseRecord) =>
    void options.rowActions.find((action) => action.label === label)!.run(list, row)
  return { list, clickAction }
}

/** Returns the bodies of all writes to a path of the maintenance service. */
export const getSentBodies = (path: string) =>
  demo.requests.filter((call) => call.method !== 'GET' && call.path === `ppm/v3/${path}`).map(({ body }) => body)
