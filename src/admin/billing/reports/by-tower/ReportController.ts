import { PathSearch } from '@/admin/blocks/PathSearch'
import { lastBillMonth } from '@/admin/books/cycle'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { getCurrYM } from '@/common/format/billingMonths'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { Table } from '@/common/ui/lists/Table'
import { createReportColumns, toReportRows, type ReportedBill, type ReportRow } from './towerReport'

/** A month's bills, of all units or of one tower, with a column for each billing item. */
export class ReportController extends AdminScreen {
  readonly bills = this.addController(new PathSearch<ReportedBill>(() => 'getBillReport'))
  readonly table = new Table<ReportRow>(() => this.bills.rows.flatMap(toReportRows))
  private itemNames: string[] = []

  /** Charges that are not in the list of items get a column too, so that the columns add up to the total. */
  get columns() {
    return createReportColumns([...this.itemNames, ...this.table.getRows().flatMap((row) => Object.keys(row.charges))])
  }

  override start(): void {
    void this.loadItemNames()
    void this.searchLatestMonth()
  }

  private async loadItemNames(): Promise<void> {
    const reply = await this.getAcceptedReply('items', DataService.getRequest('billingItemList'), {
      isAccepted: containsList,
    })
    this.itemNames = parseListReply<{ name: string }>(reply).rows.map(({ name }) => name)
  }

  private async searchLatestMonth(): Promise<void> {
    const month = (await this.getResultIfLatest('month', lastBillMonth.load())) || getCurrYM('')
    if (!this.bills.lastSearch) await this.bills.searchItems('YearMonth', [`${month.slice(0, 4)}-${month.slice(4)}`])
  }
}
