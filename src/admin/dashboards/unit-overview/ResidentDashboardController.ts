/*
 * Shows one unit through views that load on demand. Choosing a unit clears the data of the
 * previous one, loads its details, summary and outstanding amounts, and then opens the current
 * view again for the new unit. Changing the view decides which further request is needed.
 * Residents get their own unit at the start, while others have to choose one first. The loaders
 * read the `unit` field, so it has to be set before they run.
 */
import { UnitPlans } from '@/admin/blocks/UnitPlans'
import { Outstanding } from '@/admin/books/Outstanding'
import { createStatementPages } from '@/admin/books/statement'
import { UnitSummary } from '@/admin/books/UnitSummary'
import { getUsablePlans } from '@/admin/books/usablePlans'
import { isResidentRole } from '@/admin/menu'
import type { NoticeRow } from '@/admin/communication/notices/noticeRecord'
import { flatCategories } from '@/admin/services/flatCategories'
import { getUserDetails } from '@/admin/services/getUserDetails'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { getFlatTenant } from '@/admin/customers/units/tenant/tenantRecord'
import { parseUnit, type Unit } from '@/admin/customers/units/unitRecord'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { isSameId } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { replaceErrorByEmptyList } from '@/common/http/reply'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet } from '@/common/society/records'
import { getPictureAddress } from '@/common/ui/files/storedFiles'
import { getUserOfChosenUnit } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { loadComplaintTypes } from './complaintTypes'
import { isSection, SECTIONS, type SectionKey, type UnitKey } from './sections'

/**
 * The keys of `SECTIONS` share one list. The four names added here are handled separately.
 */
export type View = SectionKey | 'details' | 'ledger' | 'complaints' | 'notices'

type UnitDetails = Unit & { image_src?: string | null }

const createNoticesLoader = (category: string) => () => DataService.getRequest('myNotices', { category })

/** Everything about one unit. Each section loads when it is opened. */
export class ResidentDashboardController extends AdminScreen {
  /**
   * Undefined until a unit is chosen, and again if the choice has no unit number. The methods that
   * load unit data check it first, which is why the loaders may use `unit!`.
   */
  unit?: UnitKey
  view: View = 'details'
  com_status = 'All'
  /** The plan whose ledger is shown. */
  res_bill_type?: number

  /**
   * A reply without an id counts as no details, so the value is undefined instead of a unit with
   * empty fields.
   */
  readonly unitDetail = this.addController(
    new LoadedRecord(
      () => getUserDetails<UnitDetails>(this.unit!.id),
      (reply): UnitDetails | undefined => (reply.id ? parseUnit(reply) : undefined),
    ),
  )
  readonly curTenant = this.addController(
    new LoadedRecord(
      () => getFlatTenant(this.unit!.flat_no),
      (tenant) => tenant,
    ),
  )
  readonly summary = this.addController(new UnitSummary())
  readonly outstanding = this.addController(new Outstanding())
  readonly statement = this.addController(createStatementPages(20))
  readonly unitPlans = this.addController(new UnitPlans())
  /** The rows of the open section. Sections that are not in `SECTIONS`, such as complaints, have their own fields. */
  readonly list = this.addController(new LoadedList<object, SectionKey>((key) => SECTIONS[key].request(this.unit!)))
  /**
   * The service is asked for the complaints of all statuses. The second function filters the
   * loaded rows by `com_status`, so another status needs no request.
   */
  readonly complaints = this.addController(
    new LoadedList<Complaint, UnitKey>(
      ({ flat_no }) =>
        replaceErrorByEmptyList(DataService.getRequest(encodedPath`complaintByFlat/${flat_no}/false/false`)),
      ({ status }) => this.com_status === 'All' || status === this.com_status,
    ),
  )
  readonly commonNotices = this.addController(new LoadedList<NoticeRow>(createNoticesLoader('COMMON')))
  readonly activeNotices = this.addController(new LoadedList<NoticeRow>(createNoticesLoader('NOTICE')))

  /** True for residents, because they see only their own unit. */
  get isOwnUnit(): boolean {
    return isResidentRole(this.loggedinUser)
  }

  /** The owner's picture. Undefined for a rented unit, because the picture then shows the tenant. */
  get pictureAddress(): string | undefined {
    const { value } = this.unitDetail
    // A resident's rented flag comes from the signed-in user, and for others from the loaded
    // details. The picture itself is taken from the details in both cases.
    return isFlagSet((this.isOwnUnit ? this.loggedinUser : value)?.tenant)
      ? undefined
      : getPictureAddress(value?.image_src)
  }

  get plans() {
    // If the unit's own plans couldn't be loaded, the general list of usable plans takes their
    // place, so a ledger can still be opened.
    return this.unitPlans.failure ? getUsablePlans() : this.unitPlans.plans
  }

  /**
   * The types and categories are needed by everyone. The rest is for residents, whose unit is
   * already known; others continue with `chooseUnit`.
   */
  override start(): void {
    void this.getResultIfLatest('types', loadComplaintTypes())
    void this.getResultIfLatest('categories', flatCategories.load())
    if (!this.isOwnUnit) return
    this.chooseUnit()
    this.loadNotices()
  }

  /**
   * For a resident the argument has no effect. Calling it again for the same unit loads everything
   * anew.
   */
  chooseUnit(unit?: string): void {
    const user = this.isOwnUnit ? this.loggedinUser : getUserOfChosenUnit({ unit })
    // Comes before the new unit is set, so that no rows of the previous unit remain, even if the
    // new choice turns out to be empty.
    for (const part of [this.summary, this.outstanding, this.statement, this.list, this.complaints]) part.clear()
    this.com_status = 'All'
    this.unit = user?.flat_no ? { id: user.id, flat_no: user.flat_no } : undefined
    if (!this.unit) return
    void this.unitDetail.load()
    void this.unitSummary()
    void this.getOutstandingAmt()
    // Opens the current view for the new unit. A ledger that was open stays open, now with the
    // other unit's lines.
    this.changeView(this.view)
  }

  changeView(view: View): void {
    // Stored before the check for a unit, so a view picked too early is opened once a unit is
    // chosen.
    this.view = view
    if (!this.unit) return
    if (isSection(view)) void this.list.load(view)
    // Tenants are also a section, so this view sends two requests: one for the list and one for
    // the current tenant.
    if (view === 'tenants') void this.curTenant.load()
    if (view === 'ledger') void this.openLedger(this.unit)
    // Complaints and notices are requested only if that hasn't happened yet. The sections above
    // are loaded at each visit.
    if (view === 'complaints' && !this.complaints.lastRequest) void this.complaints.load(this.unit)
    if (view === 'notices' && !this.activeNotices.lastRequest) this.loadNotices()
  }

  async unitSummary(): Promise<void> {
    if (this.unit) await this.summary.load(this.unit.id)
  }

  async getOutstandingAmt(): Promise<void> {
    if (this.unit) await this.outstanding.load(this.unit)
  }

  /**
   * Without a plan the first billing type of the society is used. If there is none either, the
   * search runs with an undefined plan.
   */
  async userHouseStatement(plan?: number): Promise<void> {
    this.res_bill_type = plan ?? globalCons.bill_type?.[0]?.id
    // Removes the lines of the previous plan before the new ones are requested.
    this.statement.clear()
    if (this.unit) await this.statement.search({ unit: this.unit, plan: this.res_bill_type })
  }

  getComplaintByStatus(status: string): void {
    this.com_status = status
    // The filtered list can be shorter than the page that is open, so the table returns to the
    // first page.
    this.complaints.table.goToPage(1)
  }

  private async openLedger({ flat_no }: UnitKey): Promise<void> {
    this.statement.clear()
    // Stops if the plans didn't load successfully, so no statement is requested with plans that
    // may belong to another unit.
    if (!(await this.unitPlans.load(flat_no))) return
    // Keeps the selected plan if this unit has it, and otherwise takes the unit's first. With plan
    // 1 selected and only plan 2 available, the ledger opens with plan 2.
    const plan = this.plans.find(({ id }) => isSameId(id, this.res_bill_type)) ?? this.plans[0]
    await this.userHouseStatement(plan?.id)
  }

  private loadNotices(): void {
    void this.commonNotices.load()
    void this.activeNotices.load()
  }
}
