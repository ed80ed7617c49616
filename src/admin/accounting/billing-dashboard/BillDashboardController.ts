import type { Customer } from '@/admin/books/bill'
import { Outstanding } from '@/admin/books/Outstanding'
import { loadPayments } from '@/admin/books/paymentRequests'
import { createStatementPages } from '@/admin/books/statement'
import { getUserDetails } from '@/admin/services/getUserDetails'
import { valuesForNextScreen } from '@/admin/services/valuesForNextScreen'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { LANG } from '@/common/language/texts'
import { getPlanId } from '@/common/society/plan'
import type { UserEntry } from '@/common/society/records'
import { validateForm } from '@/common/ui/inputs/checks'
import { getUserOfChosenUnit } from '@/common/ui/inputs/unitChoice'
import { Pages } from '@/common/ui/lists/Pages'
import { AllPlansOutstanding } from './AllPlansOutstanding'

const SOCIETIES_WITH_OWN_RECEIPT_FORMAT = [18, 45, 47, 50]

type UserDetails = Customer & Partial<UserEntry>

interface SlipSearch {
  flat_no_x: UserEntry['flat_no']
  bill_type?: number
}

const loadSlipPage = (search: SlipSearch, page_no: number, per_page: number) =>
  loadPayments({ ...search, per_page, page_no })

/** One unit's billing: what it owes, its ledger, and its payments as deposit slips. */
export class BillDashboardController extends AdminScreen {
  selectedFlat?: UserEntry
  plan: number | 'ALL' = 'ALL'
  user?: UserDetails
  currentView: 'ledger' | 'deposit' = 'ledger'
  readonly ledger = this.addController(createStatementPages(20))
  /** Each page shows one payment. */
  readonly slips = this.addController(new Pages<object, SlipSearch>(loadSlipPage, { size: 1 }))
  readonly todayOutstanding = this.addController(new Outstanding())
  readonly todayOutstandingAll = this.addController(new AllPlansOutstanding())

  get outstanding() {
    return this.plan === 'ALL' ? this.todayOutstandingAll : this.todayOutstanding
  }

  get hasOwnReceiptFormat(): boolean {
    return SOCIETIES_WITH_OWN_RECEIPT_FORMAT.includes(Number(this.loggedinUser.societyId))
  }

  selectUnitWithAllPlans(unit?: string): void {
    this.selectedFlat = getUserOfChosenUnit({ unit })
    void this.getUserDetailsById()
    this.selectPlanAndLoad('ALL')
  }

  selectPlanAndLoad(plan: number | 'ALL' = 'ALL'): void {
    this.plan = plan
    for (const controller of [this.ledger, this.slips, this.todayOutstanding, this.todayOutstandingAll])
      controller.clear()
    if (!this.selectedFlat) return
    void this.getOutstanding()
    void this.changeViewPage(this.currentView)
  }

  changeViewPage(view: typeof this.currentView): Promise<void> {
    this.currentView = view
    return view === 'ledger' ? this.userHouseStatement() : this.getDepositSlip()
  }

  async userHouseStatement(): Promise<void> {
    const unit = this.getUnitOrWarn(LANG.PLEASE_SELECT_UNIT)
    if (unit) await this.ledger.search({ unit, plan: this.plan })
  }

  async getDepositSlip(): Promise<void> {
    const unit = this.getUnitOrWarn(LANG.INPUT_NEEDED)
    if (unit) await this.slips.search({ flat_no_x: unit.flat_no, bill_type: getPlanId(this.plan) })
  }

  async getOutstanding(recalculate?: true): Promise<void> {
    const unit = this.getUnitOrWarn(LANG.INPUT_NEEDED)
    if (!unit) return
    if (this.plan === 'ALL') await this.todayOutstandingAll.load(unit, recalculate ? 0 : 1)
    else await this.todayOutstanding.load(unit, { plan: this.plan, recalculate })
  }

  async switchToPaymentModule(): Promise<void> {
    const unit = this.getUnitOrWarn(LANG.PLEASE_SELECT_UNIT)
    if (!unit) return
    valuesForNextScreen.store('dataShare', { flat_no: unit, bill_type: getPlanId(this.plan) })
    await this.shell.navigation.changeModWithView('payment', 'create')
  }

  private async getUserDetailsById(): Promise<void> {
    this.cancelReadsAndTimers('user')
    this.user = undefined
    if (!this.selectedFlat) return
    const request = getUserDetails<UserDetails>(this.selectedFlat.id)
    const user = await this.getResultIfLatest('user', ignoreFailure(request))
    if (user?.id) this.user = user
  }

  private getUnitOrWarn(warningText: string): UserEntry | undefined {
    validateForm([[!this.selectedFlat, warningText, 'unit']])
    return this.selectedFlat
  }
}
