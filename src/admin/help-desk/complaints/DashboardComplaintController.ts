import type { Complaint } from '@/common/complaints/complaintRecord'
import { addnoofdays, getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { isSameId } from '@/common/format/lookupMaps'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { Pages } from '@/common/ui/lists/Pages'
import type { SearchValue } from '@/common/ui/search/searchKinds'
import { isResidentRole } from '@/admin/menu'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { createStatusChip, isLimitedToToday, getOrderedStatuses } from './statusCounts'
import { ComplaintLookUpsController } from './ComplaintLookUpsController'
import { parseAmountsInReply, type ComplaintSearch, type ListRequest } from './complaintSearches'
import { StatusController } from './status/StatusController'

/** The base class of the screens with a list of complaints. Subclasses define how the list is searched and reloaded. */
export abstract class DashboardComplaintController extends AdminScreen {
  readonly lookUps = this.addController(new ComplaintLookUpsController(this.shell))
  readonly pages = this.addController(
    new Pages<Complaint, ListRequest>((...args) => this.dataLoad(...args).then(parseAmountsInReply), { size: 50 }),
  )
  readonly statusController: StatusController = this.addController(
    new StatusController(this.shell, {
      getVisibleStatus: this.getVisibleStatus,
      onAccepted: this.updateFieldsAndCounts,
      onUpdated: (previousComplaint) => this.reloadAfterUpdate(previousComplaint),
      onRated: this.pages.reload,
    }),
  )
  /** The search whose results are shown. */
  searchingObj?: ComplaintSearch

  abstract searchItems(kind: string, values: readonly SearchValue[], day?: string): Promise<void>
  protected abstract dataLoad(request: ListRequest, page: number, size: number): Promise<unknown>
  protected abstract reloadAfterNewComplaint(nature: number): Promise<void>
  protected abstract reloadAfterUpdate(previousComplaint: Complaint): Promise<void>

  get data(): Complaint[] {
    return this.pages.rows
  }

  get isResident(): boolean {
    return isResidentRole(this.loggedinUser)
  }

  get canLogComplaints(): boolean {
    return this.hasPermission('COM', 'C')
  }

  get canAssign(): boolean {
    return this.hasPermission('ASNCOM', 'C') || this.hasPermission('ASNCOM', 'U')
  }

  /** The number of complaints by status in the whole society, not only in the list. */
  get statusChips() {
    const { count } = this.lookUps
    return getOrderedStatuses(count ?? {}, this.shell.society.society_const).map((status) => {
      const chip = createStatusChip(status, count ? (count[status] ?? 0) : null)
      return isLimitedToToday(status)
        ? { ...chip, label: insertValues(LANG.STATUS_TODAY, { status: chip.label }) }
        : chip
    })
  }

  override start(): void {
    this.lookUps.start()
  }

  /** Residents see "Resolved" as "Closed". The record keeps the real status, because updates send it back. */
  getVisibleStatus({ status }: Complaint): string {
    return this.isResident && status === 'Resolved' ? 'Closed' : status
  }

  getTodaysClosedComplaint(): Promise<void> {
    return this.searchItems('Status', ['Closed'], today())
  }

  todayAllComplaint(): Promise<void> {
    return this.searchItems('All', [0], today())
  }

  nextDate(): Promise<void> {
    return this.changeDay(1)
  }

  previousDate(): Promise<void> {
    return this.changeDay(-1)
  }

  /** `onComplaintLogged` reloads the list even if the person closes the dialog before the complaint is saved. */
  async openNewComplaintDialog(): Promise<void> {
    const onComplaintLogged = (nature: number) =>
      Promise.all([this.lookUps.allComplaintCountAndTypeList(), this.reloadAfterNewComplaint(nature)])
    const dialogProps = { shell: this.shell, lookUps: this.lookUps, onComplaintLogged }
    await openDialog(() => import('./logging/LoggingDialog.vue'), dialogProps)
  }

  async showComplaintDetail(complaint: Complaint): Promise<void> {
    await openDialog(() => import('./ComplaintDialog.vue'), { controller: this, complaint }, { size: 'lg' })
  }

  async preAssign(complaint: Complaint): Promise<void> {
    const onAssigned = (fields: Partial<Complaint>) => {
      this.updateComplaintFields(complaint, fields)
      return this.reloadAfterAssignmentOrJobCard(complaint)
    }
    const canViewStaff = this.hasPermission('SFD', 'R')
    await openDialog(() => import('./assignment/AssignDialog.vue'), { complaint, canViewStaff, onAssigned })
  }

  async showJobCards(complaint: Complaint): Promise<void> {
    const onChanged = (currentComplaint?: Complaint) => {
      if (currentComplaint) this.updateFieldsAndCounts(complaint, currentComplaint)
      return this.reloadAfterAssignmentOrJobCard(complaint)
    }
    const canUpdate = this.statusController.canUpdate || this.hasPermission('COMJC', 'U')
    const dialogProps = { complaint, onChanged, society: this.shell.society.societyDetail, canUpdate }
    await openDialog(() => import('./job-cards/JobCardsDialog.vue'), dialogProps, { size: 'lg' })
  }

  /** Changes the complaint in the list and in the dialog. After a reload of the list, these are two objects. */
  updateComplaintFields(complaint: Complaint, fields: Partial<Complaint>): void {
    for (const record of [complaint, ...this.data]) if (isSameId(record.id, complaint.id)) Object.assign(record, fields)
  }

  updateCommentCount(complaint: Complaint, change: number): void {
    this.updateComplaintFields(complaint, { comment_count: Number(complaint.comment_count ?? 0) + change })
  }

  protected async reloadAfterAssignmentOrJobCard(_complaint: Complaint): Promise<void> {}

  private updateFieldsAndCounts(complaint: Complaint, fields: Partial<Complaint>): void {
    this.updateComplaintFields(complaint, fields)
    void this.lookUps.allComplaintCountAndTypeList()
  }

  private async changeDay(days: number): Promise<void> {
    const search = this.searchingObj
    if (search?.day) await this.searchItems(search.kind, search.values, getYMD(addnoofdays(search.day, days)))
  }
}
