import { getRights } from '@/common/rights/hasRight'
import { getSignedInUser } from '@/common/session/session'
import { StockService } from '../api/StockService'
import { MovementList } from '../lists/MovementList'
import { employees } from '../lookups/lists'
import { onWarehouseChange } from '../lookups/warehouses'
import type { Listed, Return } from '../records/transaction'
import { addReturn } from './addReturn'
import { warehouseIssues } from './warehouseIssues'

export class StockReturnController extends MovementList<Listed<Return>> {
  readonly mayReturn = getRights(getSignedInUser().permissions, 'INV_RET').create

  constructor() {
    super({
      page: StockService.getReturnOrdersByWarehouse,
      ofPeriod: StockService.filterReturnOrderOnDate,
      ofReason: StockService.filterReturnOrderOnReason,
    })
  }

  override start(): void {
    super.start()
    // A return names its issue only by uuid; the number and the employee are the issue's.
    this.onEnd(onWarehouseChange(() => warehouseIssues().loadIfNeeded()))
    void employees.loadIfNeeded()
  }

  async addReturn(): Promise<void> {
    if (await addReturn()) await this.pages.reload()
  }
}
