import { getRights } from '@/common/rights/hasRight'
import { getSignedInUser } from '@/common/session/session'
import { Table } from '@/common/ui/lists/Table'
import { IssueService } from '../api/IssueService'
import { MovementList } from '../lists/MovementList'
import { employees } from '../lookups/lists'
import type { IssueWithLines } from '../records/transaction'
import { openReturnDialog } from '../returns/openReturnDialog'

export class IssueController extends MovementList<IssueWithLines> {
  readonly canIssue = getRights(getSignedInUser().permissions, 'INV_ISU').create
  readonly canReturn = getRights(getSignedInUser().permissions, 'INV_RET').create
  readonly table = this.addController(new Table(() => this.pages.rows, { pageSize: Infinity }))

  constructor() {
    super({ getPage: IssueService.getIssueOrders, getAllByPeriod: IssueService.getIssueBetweenDates })
  }

  override start(): void {
    super.start()
    void employees.loadIfNeeded()
  }

  async returnIssue({ issue }: IssueWithLines): Promise<void> {
    if (await openReturnDialog(issue.uuid)) await this.pages.reload()
  }
}
