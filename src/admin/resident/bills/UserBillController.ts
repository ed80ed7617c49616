/*
 * Shows a unit's bills as a list and opens one of them in a second view. The list and the record
 * each hold a request function, so they read the signed-in user and `openedBill` at the moment of
 * loading. Rows from `shell.vesqaDB` fill the table until the service has replied, and the same
 * load runs again two seconds after the start.
 */
import type { Bill } from '@/admin/books/bill'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { ViewStack } from '@/admin/shell/ViewStack'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { isFlagSet } from '@/common/society/records'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { openPopupWindow } from '@/common/ui/windows'

const VIEW_HEADINGS = { read: LANG.BILLS, bill: LANG.BILL, stats: LANG.ANALYTICS, statement: LANG.HOUSE_STATEMENT }

/** The bills of the signed-in resident's unit. */
export class UserBillController extends AdminScreen {
  readonly page = this.addController(new ViewStack(this.shell, VIEW_HEADINGS))
  readonly list = this.addController(new LoadedList<Bill>(() => this.requestUnitBills()))
  /** The service may return several rows for one bill. */
  readonly openedBillRows = this.addController(
    new LoadedRecord(() => DataService.getRequest(encodedPath`bill/${this.openedBill!.id}`), parseBillsIfAny),
  )
  openedBill?: Bill

  override start(): void {
    this.list.table.pageSize = 50
    void this.getMyBills()
    // This runs before a reply can arrive, so the provided rows can't overwrite loaded ones.
    this.list.rows = (this.shell.vesqaDB?.bill as Bill[] | undefined) ?? []
    this.runLater('again', 2000, this.getMyBills)
  }

  /** Loads the bills. The ones on screen stay visible until the reply arrives. */
  async getMyBills(): Promise<void> {
    // Without a unit, nothing is requested. The delayed second call therefore also serves a unit
    // that was missing at the first one.
    if (this.sessionValue('flat_no')) await (this.list.lastRequest ? this.list.reload() : this.list.load())
  }

  async showBill(bill: Bill): Promise<void> {
    // The request reads the id from `openedBill`, so it must be set before `load()`.
    this.openedBill = bill
    this.page.show('bill')
    await this.openedBillRows.load()
  }

  openPopupWindow({ url }: Bill): void {
    openPopupWindow(url)
  }

  private requestUnitBills(): Promise<unknown> {
    const { flat_no, tenant, role } = this.loggedinUser
    const isTenant = isFlagSet(tenant) || role === 'tenant'
    // The service gets 1 for a tenant, otherwise 0. The `!` relies on the check in `getMyBills`,
    // which a direct `list.load()` would skip.
    return DataService.getRequest(encodedPath`getBillsByFlat/${flat_no!}`, { tenant: Number(isTenant) })
  }
}

function parseBillsIfAny(reply: unknown): Bill[] | undefined {
  const { rows } = parseListReply<Bill>(reply)
  return rows.length ? rows : undefined
}
