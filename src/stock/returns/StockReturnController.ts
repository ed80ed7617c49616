import { getRights } from '@/common/rights/hasRight'
import { getSignedInUser } from '@/common/session/session'
import { StockService } from '../api/StockService'
import { MovementList } from '../lists/MovementList'
import { employees } from '../lookups/lists'
import { watchDefaultWarehouse } from '../lookups/warehouses'
import type { ListedTransaction, Return } from '../records/transaction'
import { openReturnDialog } from './openReturnDialog'
import { getWarehouseIssueList } from './warehouseIssues'

export class StockReturnController extends MovementList<ListedTransaction<Return>> {
  readonly canReturn = getRights(getSignedInUser().permissions, 'INV_RET').create

  constructor() {
    super({
      getPage: StockService.getReturnOrdersByWarehouse,
      getPageByPeriod: StockService.filterReturnOrderOnDate,
      getPageByReason: StockService.filterReturnOrderOnReason,
    })
  }

  override start(): void {
    super.start()
    // The list shows who had received the returned goods. This is only known from the stock issue, the document with
    // which the goods were handed out, so the stock issues are loaded.
    this.onEnd(watchDefaultWarehouse(() => getWarehouseIssueList().loadIfNeeded()))
    void employees.loadIfNeeded()
  }

  async addReturn(): Promise<void> {
    if (await openReturnDialog()) await this.pages.reload()
  }
}
