import type { Complaint } from '@/common/complaints/complaintRecord'
import { addnoofdays, getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { isSameId } from '@/common/format/lookupMaps'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { Pages } from '@/common/ui/lists/Pages'
import type { SearchValue } from '@/common/ui/search/searchKinds'
import { isResidentRole } from '@/admin/menu'
import { AdminScreen } from '@/admin/shell/Screen'
import { chipOf, isByDay, statusesIn } from './counts'
import { DeskLookUpsController } from './DeskLookUpsController'
import { withNumbers, type ComplaintSearch, type Listing } from './searches'
import { StatusController } from './status/StatusController'

/**
 * The complaint desk: a list of complaints, and all that can be done with one of them. It has no view of its own.
 * A screen extends it, says how its list is searched and loaded, and what the list shows after a change.
 */
export abstract class DashboardComplaintController extends AdminScreen {
  readonly lookUps = this.addController(new DeskLookUpsController(this.shell))
  readonly pages = this.addController(
    new Pages<Complaint, Listing>((...asked) => this.dataLoad(...asked).then(withNumbers), { size: 50 }),
  )
  readonly status: StatusController = this.addController(
    new StatusController(this.shell, {
      statusOf: this.getVisibleStatus,
      accepted: this.takeChange,
      updated: (before) => this.afterUpdate(before),
      rated: this.pages.reload,
    }),
  )
  /** The search on view. */
  searchingObj?: ComplaintSearch

  abstract searchItems(kind: string, values: readonly SearchValue[], day?: string): Promise<void>
  protected abstract dataLoad(listing: Listing, page: number, size: number): Promise<unknown>
  protected abstract afterLogging(nature: number): Promise<void>
  protected abstract afterUpdate(before: Complaint): Promise<void>

  get data(): Complaint[] {
    return this.pages.rows
  }

  get isResident(): boolean {
    return isResidentRole(this.loggedinUser)
  }

  get mayLog(): boolean {
    return this.hasPermission('COM', 'C')
  }

  get mayAssign(): boolean {
    return this.hasPermission('ASNCOM', 'C') || this.hasPermission('ASNCOM', 'U')
  }

  /** The whole society's counts. */
  get statusChips() {
    const { count } = this.lookUps
    return statusesIn(count ?? {}, this.shell.society.society_const).map((status) => {
      const chip = chipOf(status, count ? (count[status] ?? 0) : null)
      return isByDay(status) ? { ...chip, label: fill(LANG.STATUS_TODAY, { status: chip.label }) } : chip
    })
  }

  override start(): void {
    this.lookUps.start()
  }

  /** Residents know a resolved complaint as closed. The record keeps its status, since it travels back whole. */
  getVisibleStatus({ status }: Complaint): string {
    return this.isResident && status === 'Resolved' ? 'Closed' : status
  }

  getTodaysClosedComplaint(day = today(), status = 'Closed'): Promise<void> {
    return this.searchItems('Status', [status], day)
  }

  todayAllComplaint(): Promise<void> {
    return this.searchItems('All', [0], today())
  }

  nextDate(): Promise<void> {
    return this.moveDay(1)
  }

  previousDate(): Promise<void> {
    return this.moveDay(-1)
  }

  /** A dialog may be dismissed while its write is out, so what was saved comes back by a hook and not as its answer. */
  async newComplaint(): Promise<void> {
    const logged = (nature: number) =>
      Promise.all([this.lookUps.allComplaintCountAndTypeList(), this.afterLogging(nature)])
    const given = { shell: this.shell, lookUps: this.lookUps, logged }
    await openDialog(() => import('./logging/LoggingDialog.vue'), given)
  }

  async showComplaintDetail(complaint: Complaint): Promise<void> {
    await openDialog(() => import('./ComplaintDialog.vue'), { desk: this, complaint }, { size: 'lg' })
  }

  async preAssign(complaint: Complaint): Promise<void> {
    const assigned = (fields: Partial<Complaint>) => {
      this.setFields(complaint, fields)
      return this.afterAssigning(complaint)
    }
    const seesStaff = this.hasPermission('SFD', 'R')
    await openDialog(() => import('./assignment/AssignDialog.vue'), { complaint, seesStaff, assigned })
  }

  async showJobCards(complaint: Complaint): Promise<void> {
    const changed = (stored?: Complaint) => {
      if (stored) this.takeChange(complaint, stored)
      return this.afterAssigning(complaint)
    }
    const mayUpdate = this.status.mayUpdate || this.hasPermission('COMJC', 'U')
    const given = { complaint, changed, society: this.shell.society.societyDetail, mayUpdate }
    await openDialog(() => import('./job-cards/JobCardsDialog.vue'), given, { size: 'lg' })
  }

  /** A dialog may still show a complaint after the list was loaded anew, so both take the change. */
  setFields(complaint: Complaint, fields: Partial<Complaint>): void {
    for (const record of [complaint, ...this.data]) if (isSameId(record.id, complaint.id)) Object.assign(record, fields)
  }

  updateCommentCount(complaint: Complaint, change: number): void {
    this.setFields(complaint, { comment_count: Number(complaint.comment_count ?? 0) + change })
  }

  /** Also after a job card was written. */
  protected async afterAssigning(_complaint: Complaint): Promise<void> {}

  private takeChange(complaint: Complaint, fields: Partial<Complaint>): void {
    this.setFields(complaint, fields)
    void this.lookUps.allComplaintCountAndTypeList()
  }

  private async moveDay(by: number): Promise<void> {
    const search = this.searchingObj
    if (search?.day) await this.searchItems(search.kind, search.values, getYMD(addnoofdays(search.day, by)))
  }
}
