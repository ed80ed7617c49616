import type { Complaint, StaffMember } from '@/common/complaints/complaintRecord'
import { parseJsonObject } from '@/common/format/decoded'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { showDetail } from '@/common/ui/dialogs/details'
import type { DashboardComplaintController } from './DashboardComplaintController'

/** One complaint in its dialog. */
export class ComplaintDetailController extends Controller {
  constructor(
    private readonly desk: DashboardComplaintController,
    private readonly complaint: Complaint,
  ) {
    super()
  }

  /** The list that it was opened from may be hours old. */
  override start(): void {
    void this.refresh()
  }

  override reloadShownData(): void {
    void this.refresh()
  }

  async openStaffDetail(): Promise<void> {
    const request = DataService.getRequest<StaffMember>(encodedPath`staffDetail/${this.complaint.staff_id!}`)
    const staff = await this.acceptedReply('staffDetail', request)
    if (!staff) return
    const { stfType } = this.desk.lookUps
    const shown = { ...staff, staff_type: stfType[staff.staff_type ?? ''], custom: parseJsonObject(staff.custom) }
    const labels = { name: LANG.NAME, phone_no: LANG.PHONE_NO, staff_type: LANG.STAFF_TYPE, custom: LANG.DETAILS }
    await showDetail(LANG.STAFF_DETAIL, shown, labels)
  }

  private async refresh(): Promise<void> {
    const before = { ...this.complaint }
    const request = DataService.getRequest(encodedPath`complaintById/${this.complaint.id}`)
    const outcome = await this.replyOrReason('complaint', request, containsList)
    const [now] = parseListReply<Complaint>(outcome?.reply).rows
    // What was done here since is newer than a late reply.
    if (now) this.desk.setFields(this.complaint, mergeChanges(now, before, { ...this.complaint }))
  }
}
