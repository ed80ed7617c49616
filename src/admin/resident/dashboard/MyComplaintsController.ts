/*
 * Lets a resident read complaints from one of two sources behind a single getter. Provided records
 * win as long as they are kept, and dropping them makes the getter fall back to the `data` that
 * the inherited search fills. Details are always requested from the service.
 */
import { ComplaintController } from '@/admin/help-desk/complaints/ComplaintController'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { DataService } from '@/common/http/DataService'
import { parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { showDetail } from '@/common/ui/dialogs/details'
import type { ProvidedRecords } from './providedRecords'

const COMPLAINT_LABELS = {
  com_no: LANG.COMPLAINT_NO,
  status: LANG.STATUS,
  description: LANG.DESCRIPTION,
  staff_name: LANG.ASSIGNED_STAFF,
  remarks: LANG.REMARKS,
}

/**
 * Shows the complaints from `shell.vesqaDB`, which an embedding page may set. Without them, and after the resident has
 * logged a new complaint, the list comes from the service.
 */
export class MyComplaintsController extends ComplaintController {
  /**
   * Read once, at construction, so `shell.vesqaDB` must be set earlier. An empty array also counts
   * as provided and prevents the first search.
   */
  private providedComplaints = (this.shell.vesqaDB as ProvidedRecords | undefined)?.complain

  get allcomplaints(): Complaint[] {
    return this.providedComplaints ?? this.data
  }

  async complaintDetail(comp_ids: number[]): Promise<void> {
    const reply = await this.getAcceptedReply('details', DataService.postRequest('complaintsByIds', { comp_ids }))
    // Only the first row is shown, even if several ids were sent. Without a row, no dialog opens.
    const [complaint] = parseListReply<Complaint>(reply).rows
    if (complaint)
      void showDetail(
        LANG.COMPLAINT_DETAILS,
        { ...complaint, status: this.getVisibleStatus(complaint) },
        COMPLAINT_LABELS,
      )
  }

  protected override async loadInitialList(): Promise<void> {
    if (!this.providedComplaints) await this.searchComplaints()
  }

  protected override reloadAfterNewComplaint(): Promise<void> {
    // Must be dropped before the search, or `allcomplaints` would keep returning the old records.
    this.providedComplaints = undefined
    return this.searchComplaints()
  }
}
