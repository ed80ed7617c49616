import { natures } from '@/admin/services/deskLookUps'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { OutdatedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { isFlagSet } from '@/common/society/records'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { Pages } from '@/common/ui/lists/Pages'

type Filter = 'ACTIVE' | 'ALL'

const requestOwnComplaints = (filter: Filter, pageNo: number) =>
  DataService.getRequest('staff/mycomplaints', { all: filter === 'ACTIVE' ? undefined : 1, pageNo })

/** Replaces missing remarks by an empty text, as the form does. Otherwise, the remarks would seem to have changed. */
const fillMissingRemarks = (complaint: Complaint) => ({ ...complaint, remarks: complaint.remarks ?? '' })

/** The complaints that are assigned to the signed-in member of the ground staff. */
export class OwnComplaintsController extends Controller {
  filter: Filter = 'ACTIVE'
  readonly staffAllComplaints = this.addController(new Pages<Complaint, Filter>(requestOwnComplaints))

  override start(): void {
    void ignoreFailure(natures.load())
    void this.getStaffComplaints('ACTIVE')
  }

  getStaffComplaints(filter: Filter): Promise<void> {
    this.filter = filter
    return this.staffAllComplaints.search(filter)
  }

  getTypeName({ complaint_type }: Complaint): string {
    return natures.getName(complaint_type)
  }

  canClose({ status }: Complaint): boolean {
    return status !== 'Closed' && status !== 'Cancel'
  }

  async staffComplaints(complaint: Complaint): Promise<void> {
    await openDialog(() => import('./OwnComplaintDialog.vue'), { controller: this, complaint })
  }

  async closeComplaint(complaint: Complaint): Promise<boolean> {
    const answers = await openPrompt({
      heading: `${LANG.CLOSE_THE_COMPLAINT} ${complaint.com_no}`,
      fields: {
        remarks: { type: 'lines', label: LANG.REMARKS, initialValue: complaint.remarks ?? '' },
        otp: { type: 'text', label: LANG.ENTER_OTP, required: true, isVisible: () => isFlagSet(complaint.ask_otp) },
      },
      okLabel: LANG.CLOSE_THE_COMPLAINT,
      onSave: ({ remarks, otp }) => this.updateStaffComplaints(complaint, { remarks, otp: otp || undefined }),
    })
    return Boolean(answers)
  }

  private async updateStaffComplaints(complaint: Complaint, answers: Partial<Complaint>): Promise<boolean> {
    const request = async () => {
      const currentVersion = await this.staffAllComplaints.loadCurrentVersion(complaint)
      if (!this.canClose(currentVersion)) throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
      const shownVersion = fillMissingRemarks(complaint)
      const closedVersion = { ...shownVersion, ...answers, status: 'Closed' }
      return DataService.putRequest(
        'staff/updatecomplaint',
        mergeChanges(fillMissingRemarks(currentVersion), shownVersion, closedVersion),
      )
    }
    if (!(await this.sendWrite(`close ${complaint.id}`, request))) return false
    void this.getStaffComplaints('ALL')
    return true
  }
}
