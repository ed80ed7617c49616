import type { Complaint } from '@/common/complaints/complaintRecord'
import { isFinished } from '@/common/complaints/statuses'
import { isSameId } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { OutdatedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { parseAmountsInReply } from './complaintSearches'

/** Loads the latest version. An update sends the whole complaint, so an old one would undo other people's changes. */
export const loadCurrentComplaint = (complaint: Complaint): Promise<Complaint> =>
  findCurrentVersion(
    complaint,
    DataService.getRequest(encodedPath`complaintById/${complaint.id}`).then(parseAmountsInReply),
  )

/**
 * Stops a write that would undo a colleague's change. The change is first copied into `shownComplaint`, so that the
 * person sees it and can decide whether to try again.
 */
export function showChangeAndThrow(shownComplaint: Complaint, currentComplaint: Complaint): never {
  Object.assign(shownComplaint, currentComplaint)
  throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
}

/** Throws an error if a colleague has finished the complaint or assigned it to somebody else since it was shown. */
export async function loadAssignableComplaint(shownComplaint: Complaint, staffId: number): Promise<Complaint> {
  const currentComplaint = await loadCurrentComplaint(shownComplaint)
  const isReassigned =
    currentComplaint.staff_id &&
    ![shownComplaint.staff_id, staffId].some((id) => isSameId(id, currentComplaint.staff_id))
  const isNowFinished = isFinished(currentComplaint.status) && !isFinished(shownComplaint.status)
  return isReassigned || isNowFinished ? showChangeAndThrow(shownComplaint, currentComplaint) : currentComplaint
}
