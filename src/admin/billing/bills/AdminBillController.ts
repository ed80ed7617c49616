import { getRights, type Rights } from '@/common/rights/hasRight'
import type { Controller } from '@/common/screen/Controller'
import type { Bill } from '@/admin/books/bill'
import { AdminScreen } from '@/admin/shell/Screen'
import { ViewStack } from '@/admin/shell/Views'
import { BillingForm } from './BillingForm'
import { BillChangesController } from './changes/BillChangesController'
import { BillDeletionController } from './changes/BillDeletionController'
import { ShownBillsController } from './display/ShownBillsController'
import { BillListController } from './list/BillListController'
import { BillPdfsController } from './pdfs/BillPdfsController'
import { BillRunController } from './run/BillRunController'
import { BILL_VIEWS, type ViewName } from './sections'
import { SendingController } from './sending/SendingController'

const HEADINGS = Object.fromEntries(Object.entries(BILL_VIEWS).map(([name, { label }]) => [name, label]))

/**
 * The whole life of a bill. Each subject has its controller; this one only leads from one to the next. What a single
 * view needs and no other, that view creates itself, so that it loads with the view.
 */
export class AdminBillController extends AdminScreen {
  readonly page = this.addController(new ViewStack(this.shell, HEADINGS as Record<ViewName, string>))
  readonly list = this.addController(new BillListController())
  readonly billing = this.addController(new BillingForm())
  readonly run = this.addController(new BillRunController(this.billing))
  readonly shown = this.addController(new ShownBillsController())
  readonly sending = this.addController(new SendingController(this.billing))
  readonly pdfs = this.addController(new BillPdfsController(this.list))
  readonly changes = this.addController(new BillChangesController(this.list))
  readonly deletion = this.addController(new BillDeletionController(this.list))
  private readonly lateParts = new Map<unknown, Controller>()
  private handedBill?: Bill

  get may(): Rights {
    return getRights(this.loggedinUser.permissions, 'BILL')
  }

  override start(): void {
    void this.shell.society.reloadAfterChange('plans')
    void this.list.showLatest()
  }

  /** The controller of an action whose code loads when it is first used. It lasts as long as the page. */
  part<T extends Controller>(Class: new (screen: AdminBillController) => T): T {
    if (!this.lateParts.has(Class)) this.lateParts.set(Class, this.addController(new Class(this)))
    return this.lateParts.get(Class) as T
  }

  /** Opens a view that starts from a listed bill, which it fetches with `takeBill`. */
  showFor(view: ViewName, bill: Bill): void {
    this.handedBill = bill
    this.page.show(view)
  }

  takeBill(): Bill | undefined {
    const bill = this.handedBill
    this.handedBill = undefined
    return bill
  }

  async showBill({ id }: Pick<Bill, 'id'>): Promise<void> {
    this.page.showAbove('bill')
    await this.shown.showBill(id)
  }

  async showBills(): Promise<void> {
    if ((await this.shown.showBills(this.billing)) && this.page.view === 'print') this.page.showAbove('items')
  }

  async previewBill(): Promise<void> {
    const isHere = this.page.createStayCheck()
    const preview = await this.run.previewBill()
    if (!preview || !isHere()) return
    this.shown.show(preview.bills, preview.run)
    this.page.showAbove('items')
  }

  async openGenerateBillConfirm(): Promise<void> {
    const previewed = this.page.view === 'items' ? this.shown.run : undefined
    if (!(await this.run.openGenerateBillConfirm(previewed))) return
    if (this.page.view === 'items' && this.shown.isPreview) this.page.close()
    await this.billsAdded()
  }

  billsAdded(): Promise<void> {
    return this.list.billsAdded()
  }

  /** The pickers name the new owner, and the old one's bills have moved to the history. */
  async unitTransferred(): Promise<void> {
    await Promise.all([this.shell.society.reloadAfterChange('users'), this.list.reloadSearch()])
  }
}
