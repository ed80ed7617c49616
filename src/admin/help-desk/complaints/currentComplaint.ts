import type { Complaint } from '@/common/complaints/complaintRecord'
import { isFinished } from '@/common/complaints/statuses'
import { isSameId } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { findCurrentVersion } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { OutdatedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { withNumbers } from './searches'

/** The complaint as the service has it now. Updates and assignments send it whole, and a list may be hours old. */
export const currentComplaint = (complaint: Complaint): Promise<Complaint> =>
  findCurrentVersion(complaint, DataService.getRequest(encodedPath`complaintById/${complaint.id}`).then(withNumbers))

/** For what would undo a colleague's change unseen: the complaint now shows that change, and only another try goes on. */
export function refuseUnseen(shown: Complaint, now: Complaint): never {
  Object.assign(shown, now)
  throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
}

/** The complaint for an assignment, unless a colleague has closed it or sent somebody else since it was shown. */
export async function assignable(shown: Complaint, staff: number): Promise<Complaint> {
  const now = await currentComplaint(shown)
  const isHandedOn = now.staff_id && ![shown.staff_id, staff].some((id) => isSameId(id, now.staff_id))
  const isEnded = isFinished(now.status) && !isFinished(shown.status)
  return isHandedOn || isEnded ? refuseUnseen(shown, now) : now
}
