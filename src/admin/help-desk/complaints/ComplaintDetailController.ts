import type { Complaint, StaffMember } from '@/common/complaints/complaintRecord'
import { decoded } from '@/common/format/decoded'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isList, rowsOf } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { laidOver } from '@/common/screen/laidOver'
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

  override readAgain(): void {
    void this.refresh()
  }

  async openStaffDetail(): Promise<void> {
    const request = DataService.getRequest<StaffMember>(at`staffDetail/${this.complaint.staff_id!}`)
    const staff = await this.read('staffDetail', request)
    if (!staff) return
    const { stfType } = this.desk.lookUps
    const shown = { ...staff, staff_type: stfType[staff.staff_type ?? ''], custom: decoded(staff.custom) }
    const labels = { name: LANG.NAME, phone_no: LANG.PHONE_NO, staff_type: LANG.STAFF_TYPE, custom: LANG.DETAILS }
    await showDetail(LANG.STAFF_DETAIL, shown, labels)
  }

  private async refresh(): Promise<void> {
    const before = { ...this.complaint }
    const request = DataService.getRequest(at`complaintById/${this.complaint.id}`)
    const outcome = await this.outcomeOf('complaint', request, isList)
    const [now] = rowsOf<Complaint>(outcome?.reply).rows
    // What was done here since is newer than a late reply.
    if (now) this.desk.setFields(this.complaint, laidOver(now, before, { ...this.complaint }))
  }
}
