import type { Complaint, StaffMember } from '@/common/complaints/complaintRecord'
import { parseJsonObject } from '@/common/format/parseJson'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { showDetail } from '@/common/ui/dialogs/details'
import type { DashboardComplaintController } from './DashboardComplaintController'

export class ComplaintDetailController extends Controller {
  constructor(
    private readonly listController: DashboardComplaintController,
    private readonly complaint: Complaint,
  ) {
    super()
  }

  /** The complaint is loaded again, because the list from which it was opened may be hours old. */
  override start(): void {
    void this.reloadComplaint()
  }

  override reloadShownData(): void {
    void this.reloadComplaint()
  }

  async openStaffDetail(): Promise<void> {
    const request = DataService.getRequest<StaffMember>(encodedPath`staffDetail/${this.complaint.staff_id!}`)
    const staff = await this.getAcceptedReply('staffDetail', request)
    if (!staff) return
    const { stfType } = this.listController.lookUps
    const details = { ...staff, staff_type: stfType[staff.staff_type ?? ''], custom: parseJsonObject(staff.custom) }
    const labels = { name: LANG.NAME, phone_no: LANG.PHONE_NO, staff_type: LANG.STAFF_TYPE, custom: LANG.DETAILS }
    await showDetail(LANG.STAFF_DETAIL, details, labels)
  }

  private async reloadComplaint(): Promise<void> {
    const complaintBeforeRequest = { ...this.complaint }
    const request = DataService.getRequest(encodedPath`complaintById/${this.complaint.id}`)
    const outcome = await this.getReplyOrFailureReason('complaint', request, containsList)
    const [currentComplaint] = parseListReply<Complaint>(outcome?.reply).rows
    // Fields that were changed here while the request was pending are newer than the reply, so they are kept.
    if (currentComplaint)
      this.listController.updateComplaintFields(
        this.complaint,
        mergeChanges(currentComplaint, complaintBeforeRequest, { ...this.complaint }),
      )
  }
}
