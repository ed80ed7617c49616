import { rightsOn } from '@/common/rights/hasRight'
import { signedInUser } from '@/common/session/session'
import { StockService } from '../api/StockService'
import { MovementList } from '../lists/MovementList'
import { employees } from '../lookups/lists'
import { onWarehouse } from '../lookups/warehouses'
import type { Listed, Return } from '../records/transaction'
import { addReturn } from './addReturn'
import { warehouseIssues } from './warehouseIssues'

export class StockReturnController extends MovementList<Listed<Return>> {
  readonly mayReturn = rightsOn(signedInUser().permissions, 'INV_RET').create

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
    this.onEnd(onWarehouse(() => warehouseIssues().need()))
    void employees.need()
  }

  async addReturn(): Promise<void> {
    if (await addReturn()) await this.pages.reload()
  }
}
