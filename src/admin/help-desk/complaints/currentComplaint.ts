import type { Complaint } from '@/common/complaints/complaintRecord'
import { at } from '@/common/http/address'
import { current } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { withNumbers } from './searches'

/** The complaint as the service has it now. Updates and assignments send it whole, and a list may be hours old. */
export const currentComplaint = (complaint: Complaint): Promise<Complaint> =>
  current(complaint, DataService.getRequest(at`complaintById/${complaint.id}`).then(withNumbers))
