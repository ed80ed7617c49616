import type { InjectionKey } from 'vue'
import type { Area, Complaint, Nature, StatusCount } from '@/common/complaints/complaintRecord'
import { parseJsonList } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { addConstantByType } from '@/common/society/globalCons'
import { askBeforeDiscarding, closeViewOnBack, type OpenViewOptions } from '@/common/ui/dialogs/backStack'
import { Pages } from '@/common/ui/lists/Pages'
import { DWLService } from '@/vantix/api/DWLService'
import { NewRequestController, type Category } from './NewRequestController'
import { RequestController } from './RequestController'

type ComplaintView = 'read' | 'detail' | 'addComplaint' | 'addComplaintForm'

const DEFAULT_STATUS = 'Open'

export const REQUESTS_CONTROLLER: InjectionKey<ServiceRequestsController> = Symbol()

/** Lists the technician's own service requests. Decides whether the list, one request or a new one is shown. */
export class ServiceRequestsController extends Controller {
  complaintView: ComplaintView = 'read'
  selectedStatus = DEFAULT_STATUS
  allComplaintStatus: StatusCount[] = []
  complaintCategory: Category[] = []
  commonAreas: Area[] = []
  openedRequest?: RequestController

  readonly pages = this.addController(
    new Pages<Complaint>(
      (_, pageNo, per_page) => DataService.getRequest('staff/mycomplaints', { all: 1, pageNo, per_page }),
      { size: 50, append: true },
    ),
  )
  readonly newRequest = this.addController(new NewRequestController(() => this.returnToListFrom('addComplaintForm')))

  /** The keys are request ids. Each controller keeps an unsent comment while the person looks at other requests. */
  private readonly requestControllers = new Map<number, RequestController>()

  constructor(private readonly isOtherTabSelected = () => false) {
    super()
  }

  /**
   * The loaded service requests, without duplicates. If a service request is added while the person loads pages, the
   * last row of one page comes again as the first row of the next page.
   */
  get staffAllComplaints(): Complaint[] {
    return [...new Map(this.pages.rows.map((row) => [row.id, row])).values()]
  }

  /** The service requests whose status contains the selected status. So "Open" also finds "Reopen". */
  get shownComplaints(): Complaint[] {
    const selectedStatus = this.selectedStatus.toLowerCase()
    return this.staffAllComplaints.filter(({ status }) => status?.toLowerCase().includes(selectedStatus))
  }

  override start(): void {
    const { isOtherTabSelected, newRequest } = this
    // The Back button closes an opened request without a question, because its unsent comment is kept.
    const viewOptions: OpenViewOptions = { isInactive: isOtherTabSelected, hasChanges: () => false }
    this.onEnd(closeViewOnBack(() => this.complaintView !== 'read', this.back, viewOptions))
    const hasUnsentComments = () =>
      [...this.requestControllers.values()].some(({ hasUnsentComment }) => hasUnsentComment)
    // Signing out would lose the unsent comments, so the person is asked before that.
    this.onEnd(
      askBeforeDiscarding(
        hasUnsentComments,
        () => {},
        () => true,
      ),
    )
    const formOptions: OpenViewOptions = {
      isInactive: isOtherTabSelected,
      hasChanges: () => newRequest.hasInput,
      isLocked: () => newRequest.isPending('log'),
    }
    this.onEnd(closeViewOnBack(() => this.complaintView === 'addComplaintForm', this.back, formOptions))
    this.refresh()
  }

  /** Reloads the requests. Also loads the choices that could not be loaded before, for example without a network. */
  refresh(): void {
    this.selectedStatus = DEFAULT_STATUS
    if (!this.commonAreas.length) void this.getCommonAreas()
    if (!this.allComplaintStatus.length) void this.getComplaintStatus()
    void this.getComplaintType()
    void this.getStaffComplaints()
    if (!this.complaintCategory.length) void this.getComplaintCategory()
  }

  override reloadShownData(): void {
    void this.getStaffComplaints()
  }

  async getStaffComplaints(): Promise<void> {
    await (this.pages.page ? this.pages.reload() : this.pages.search())
    const { openedRequest } = this
    const row = this.pages.rows.find(({ id }) => id === openedRequest?.staffComObj.id)
    if (openedRequest && row) openedRequest.staffComObj = row
  }

  /**
   * The service can't filter by status. This therefore loads page after page until one has a request with the selected
   * status, or until the last page.
   */
  async loadOlderComplaints(): Promise<void> {
    const { pages, selectedStatus } = this
    const shownCount = this.shownComplaints.length
    let previousCount: number
    do {
      previousCount = this.staffAllComplaints.length
      await pages.showMore()
    } while (
      pages.hasMore &&
      this.staffAllComplaints.length > previousCount &&
      this.selectedStatus === selectedStatus &&
      this.shownComplaints.length === shownCount
    )
  }

  async getComplaintCategory(): Promise<void> {
    const categories = await this.loadList<Category>('getcomplaintcategory')
    this.complaintCategory = categories.map((category) => ({
      ...category,
      sub_catagory: parseJsonList(category.sub_catagory),
    }))
  }

  getCommonArea(id: Complaint['constant_society_id']): string {
    return this.commonAreas.find((area) => isSameId(area.id, id))?.name ?? ''
  }

  getPlace({ display_unit_no, resource, constant_society_id }: Complaint): string {
    return display_unit_no || resource?.Name || this.getCommonArea(constant_society_id)
  }

  changeViewComplaint(view: ComplaintView): void {
    this.complaintView = view
  }

  openRequest(record: Complaint): void {
    const hooks = { loadCurrentVersion: this.pages.loadCurrentVersion, onClosed: this.onRequestClosed }
    const controller =
      this.requestControllers.get(record.id) ?? this.addController(new RequestController(record, hooks))
    this.requestControllers.set(record.id, controller)
    controller.staffComObj = record
    this.openedRequest = controller
    this.complaintView = 'detail'
    void controller.staffComment()
  }

  openForm(category: Category, subCategory: Nature): void {
    this.newRequest.chosenCategory = { category, subCategory }
    this.complaintView = 'addComplaintForm'
  }

  back(): void {
    if (this.complaintView !== 'detail') this.newRequest.clearForm()
    this.complaintView = this.complaintView === 'addComplaintForm' ? 'addComplaint' : 'read'
  }

  private onRequestClosed({ id, status }: Complaint): void {
    // Shows the new status in the list at once, because the reload below may take long.
    const row = this.pages.rows.find((row) => row.id === id)
    if (row) row.status = status
    if (this.openedRequest?.staffComObj.id === id) this.returnToListFrom('detail')
    void this.getStaffComplaints()
  }

  /** Returns to the list only if `view` is still shown. A slow reply must not close a view that was opened later. */
  private returnToListFrom(view: ComplaintView): void {
    if (this.complaintView === view) this.complaintView = 'read'
  }

  private async getCommonAreas(): Promise<void> {
    const areas = await this.loadList<Area>('getAllCustomAndCommonArea')
    this.commonAreas = areas.filter(({ type }) => type?.includes('commonarea'))
  }

  private async getComplaintStatus(): Promise<void> {
    const reply = await this.getResultIfLatest('statuses', DWLService.allComplaintCount())
    if (reply && 'countByStatus' in reply) this.allComplaintStatus = parseJsonList(reply.countByStatus)
  }

  private async getComplaintType(): Promise<void> {
    addConstantByType(await this.loadList<Nature>('complaintTypeList'), 'complainttype', 'id')
  }

  private async loadList<Row>(path: string): Promise<Row[]> {
    return parseListReply<Row>(
      await this.getAcceptedReply(path, DataService.getRequest(path), { isAccepted: containsList }),
    ).rows
  }
}
