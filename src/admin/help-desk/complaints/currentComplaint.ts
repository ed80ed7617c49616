import type { Complaint } from '@/common/complaints/complaintRecord'
import { isOver } from '@/common/complaints/statuses'
import { isSameId } from '@/common/format/lookupMaps'
import { at } from '@/common/http/address'
import { current } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { Outdated } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { withNumbers } from './searches'

/** The complaint as the service has it now. Updates and assignments send it whole, and a list may be hours old. */
export const currentComplaint = (complaint: Complaint): Promise<Complaint> =>
  current(complaint, DataService.getRequest(at`complaintById/${complaint.id}`).then(withNumbers))

/**
 * The same for an assignment. A colleague may have closed the complaint or sent somebody else since it was shown: then
 * it shows that, and only another try goes on.
 */
export async function assignable(shown: Complaint, staff: number): Promise<Complaint> {
  const now = await currentComplaint(shown)
  const isHandedOn = now.staff_id && ![shown.staff_id, staff].some((id) => isSameId(id, now.staff_id))
  if (isHandedOn || (isOver(now.status) && !isOver(shown.status))) {
    Object.assign(shown, now)
    throw new Outdated(LANG.RECORD_HAS_CHANGED)
  }
  return now
}
