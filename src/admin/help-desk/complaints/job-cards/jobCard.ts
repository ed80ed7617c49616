import type { Complaint } from '@/common/complaints/complaintRecord'
import type { Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet } from '@/common/society/records'

/** One visit of a staff member to a complaint. Its times are local, as they were typed. */
export interface JobCard {
  doc_id: string | number
  com_no?: string | null
  staff_name?: string | null
  start_time?: string | null
  /** None while the card is open. */
  end_time?: string | null
  action_taken?: string | null
  labour_hour?: Amount
  charge?: Amount
  tax?: Amount
  total_amount?: Amount
}

export interface JobCards {
  cards?: JobCard[] | null
  /** The percentage that applies to charges. */
  tax?: Amount
}

export const getJobCards = (complaintId: number) =>
  DataService.getRequest<JobCards>(encodedPath`getJobCards/${complaintId}`)

/** A society's setting says whether a closed complaint's cards may still be written. */
export const takesJobCards = ({ status }: Complaint) =>
  status !== 'Closed' || isFlagSet(globalCons.societyConfigurations?.closed_com_job_card)
