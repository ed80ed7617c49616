/*
 * Keeps the account of one chosen unit: its summary, outstanding amounts and ledger. A new choice
 * first clears everything, then passes the unit to the ledger and loads the summary, and only
 * after a successful summary the outstanding amounts. The chosen unit and plan are kept, so that a
 * reload can repeat the same steps and the amounts can be calculated again alone.
 */
import type { Customer } from '@/admin/books/bill'
import { Outstanding } from '@/admin/books/Outstanding'
import { UnitSummary } from '@/admin/books/UnitSummary'
import { getUserDetails } from '@/admin/services/getUserDetails'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { validateForm } from '@/common/ui/inputs/checks'
import { LedgerController, type LedgerUnit } from '../ledger/LedgerController'

/** This society also sees the customer's address and tax numbers beside the outstanding amounts. */
const SOCIETY_WITH_USER_DETAILS = 74

/** The account of the unit that is chosen on a dashboard. `UnitAccount.vue` shows it. */
export class CommonDashboardController extends Controller {
  selectedFlat?: LedgerUnit
  paymentUserDetails?: Customer
  /**
   * Not cleared with the other data. `unitSummary` overwrites it with each valid choice.
   */
  private plan?: number
  readonly summary = this.addController(new UnitSummary())
  readonly outstanding = this.addController(new Outstanding())
  readonly ledger: LedgerController

  constructor(hooks: { searchVehicle?: (unit: LedgerUnit) => unknown } = {}) {
    super()
    this.ledger = this.addController(new LedgerController(hooks.searchVehicle))
  }

  /** Selects a unit and loads its account. Removes the previous unit's data and cancels its requests. */
  async unitSummary(unit?: LedgerUnit, plan?: number): Promise<void> {
    // Comes before the check, so a missing unit leaves an empty account and not the previous one.
    this.clearPreData()
    if (!validateForm([[!unit, LANG.PLEASE_SELECT_INPUT]]) || !unit) return
    this.selectedFlat = unit
    this.plan = plan
    // The ledger gets a copy, so replacing a field of its unit doesn't change `selectedFlat`.
    this.ledger.setUnit({ ...unit }, plan)
    if (await this.summary.load(unit.id, plan)) await this.getOutstandingAmt()
  }

  reload(): Promise<void> {
    // Both arguments are read before `unitSummary` clears `selectedFlat`, so the unit isn't lost.
    return this.unitSummary(this.selectedFlat, this.plan)
  }

  async getOutstandingAmt(recalculate?: true): Promise<void> {
    const unit = this.selectedFlat
    if (!unit) return
    // The details are loaded alongside and not awaited, so they don't delay the amounts.
    if (Number(getSignedInUser().societyId) === SOCIETY_WITH_USER_DETAILS) void this.loadUserDetails(unit)
    await this.outstanding.load(unit, { plan: this.plan, recalculate })
  }

  refreshOutstanding(): Promise<void> {
    // Doesn't depend on the summary, so the amounts can be requested even after the summary was
    // refused.
    return this.getOutstandingAmt(true)
  }

  clearPreData(): void {
    // Stops a pending request for user details, which could otherwise fill in the previous
    // customer after the fields are cleared.
    this.cancelReadsAndTimers('user')
    this.selectedFlat = this.paymentUserDetails = undefined
    this.summary.clear()
    this.outstanding.clear()
    this.ledger.setUnit()
  }

  private async loadUserDetails({ id }: LedgerUnit): Promise<void> {
    const details = await this.getResultIfLatest('user', ignoreFailure(getUserDetails<Customer>(id)))
    // After a failure the field stays undefined, and no message is needed because the amounts are
    // shown without it.
    if (details) this.paymentUserDetails = details
  }
}
