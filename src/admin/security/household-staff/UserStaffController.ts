import { addYearMonth, getYMD } from '@/common/format/calendarDays'
import { formatServerTime } from '@/common/format/dates'
import { encodedPath } from '@/common/http/address'
import { containsList, getReplyMessage, parseListReply, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { SendOptions } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { confirmWarning } from '@/common/ui/dialogs/ask'
import { showTableDetail } from '@/common/ui/dialogs/details'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import { popupMsg } from '@/common/ui/messages'
import { visitorService } from '@/admin/services/visitorService'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { ViewStack } from '@/admin/shell/ViewStack'
import { RatingsController } from './RatingsController'
import type { StaffMember } from './staffMember'

interface Attendance {
  in_time?: string
  out_time?: string | null
}

const ATTENDANCE_COLUMNS: Column<Attendance>[] = [
  dateColumn('in_time', LANG.ENTRY, formatServerTime),
  dateColumn('out_time', LANG.EXIT, formatServerTime),
]

const VIEW_HEADINGS = {
  read: LANG.MY_STAFF,
  create: LANG.ASSOCIATE_STAFF,
  update: LANG.MY_ADDED_STAFF,
  found: LANG.STAFF_DETAILS,
}

/** The staff who work in the resident's household, and the search for other staff. */
export class UserStaffController extends AdminScreen {
  readonly page = this.addController(new ViewStack(this.shell, VIEW_HEADINGS))
  /** The last search for other staff. Undefined before the first one, and after the category was deselected. */
  lastSearch?: { input: string } | { category: string }

  readonly result = this.addController(
    new LoadedRecord(() => visitorService.get(encodedPath`${this.loggedinUser.id}/staffs`), getRowsIfList<StaffMember>),
  )
  readonly staffs = this.addController(
    new LoadedRecord(
      () => visitorService.get(this.category ? 'staffbycategory' : 'staff/search', this.lastSearch),
      getRowsIfList<StaffMember>,
    ),
  )
  readonly allStaffCategory = this.addController(
    new LoadedRecord(() => visitorService.get('allstaffcategory'), getRowsIfList<{ name: string }>),
  )
  readonly ratings = this.addController(new RatingsController(() => this.reloadLists()))

  get category(): string {
    return this.lastSearch && 'category' in this.lastSearch ? this.lastSearch.category : ''
  }

  override start(): void {
    void this.result.load()
    void this.allStaffCategory.load()
  }

  openStaffSearch(): void {
    this.lastSearch = undefined
    this.page.show('create')
  }

  async searchStaff(input: string): Promise<void> {
    this.lastSearch = { input }
    await this.staffs.load()
  }

  async staffByCategory(category: string): Promise<void> {
    this.lastSearch = category ? { category } : undefined
    if (category) await this.staffs.load()
  }

  async openStaffDetails(staff: StaffMember): Promise<void> {
    const detailsView = this.page.view === 'create' ? 'found' : 'update'
    this.page.showSubview(detailsView)
    await this.ratings.getMaidRating(staff)
  }

  async associateStaff(staff: StaffMember): Promise<void> {
    const { id, name, flat_no } = this.loggedinUser
    const isViewStillOpen = this.page.createStillOpenCheck()
    const body = { user: { flat_no, id: String(id), name }, staff_id: staff.id }
    const isDone = await this.confirmAndSend(
      staff,
      LANG.SURE_TO_ASSOCIATE_STAFF,
      'assignStaff',
      body,
      LANG.STAFF_ASSOCIATED,
    )
    if (isDone && isViewStillOpen()) this.page.show('read')
  }

  async dismissStaff(staff: StaffMember): Promise<void> {
    await this.confirmAndSend(
      staff,
      LANG.SURE_TO_DISMISS_STAFF,
      'unassignStaff',
      this.getUserAndStaffIds(staff),
      LANG.STAFF_DISMISSED,
    )
  }

  async enableDisableNotification(staff: StaffMember, value: 0 | 1): Promise<void> {
    const question = value ? LANG.SURE_TO_ENABLE_STAFF_NOTICE : LANG.SURE_TO_DISABLE_STAFF_NOTICE
    const getSuccessText = (reply: ApiReply) => (typeof reply.data === 'string' ? reply.data : getReplyMessage(reply))
    const body = { ...this.getUserAndStaffIds(staff), value: String(value) }
    await this.confirmAndSend(staff, question, 'staffnotification', body, getSuccessText)
  }

  async getAttendenceByStaff({ id }: StaffMember): Promise<void> {
    const fromDate = getYMD(addYearMonth(new Date(), 0, -1))
    const request = visitorService.get(encodedPath`staff/${id}/staffattendance`, { fromDate })
    const reply = await this.getAcceptedReply('attendance', request, { isAccepted: containsList })
    if (!reply) return
    const { rows } = parseListReply<Attendance>(reply)
    if (rows.length) await showTableDetail(LANG.ATTENDANCE_OF_30_DAYS, rows, { columns: ATTENDANCE_COLUMNS })
    else popupMsg({ info: LANG.NO_STAFF_ATTENDANCE })
  }

  private getUserAndStaffIds(staff: StaffMember) {
    return { user: String(this.loggedinUser.id), staff_id: String(staff.id) }
  }

  private async confirmAndSend(
    { id, name }: StaffMember,
    question: string,
    path: string,
    body: object,
    successText: SendOptions<ApiReply>['successText'],
  ): Promise<boolean> {
    if (!(await confirmWarning([question, name ?? '']))) return false
    if (!(await this.sendWrite(`${path} ${id}`, () => visitorService.post(path, body), { successText }))) return false
    void this.result.reload()
    return true
  }

  private reloadLists(): void {
    void this.result.reload()
    if (this.lastSearch) void this.staffs.reload()
  }
}
