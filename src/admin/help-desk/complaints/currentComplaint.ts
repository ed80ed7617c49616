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

/** For what would undo a colleague's change unseen: the complaint now shows that change, and only another try goes on. */
export function refuseUnseen(shown: Complaint, now: Complaint): never {
  Object.assign(shown, now)
  throw new Outdated(LANG.RECORD_HAS_CHANGED)
}

/** The complaint for an assignment, unless a colleague has closed it or sent somebody else since it was shown. */
export async function assignable(shown: Complaint, staff: number): Promise<Complaint> {
  const now = await currentComplaint(shown)
  const isHandedOn = now.staff_id && ![shown.staff_id, staff].some((id) => isSameId(id, now.staff_id))
  const isEnded = isOver(now.status) && !isOver(shown.status)
  return isHandedOn || isEnded ? refuseUnseen(shown, now) : now
}
