import type { Complaint } from '@/common/complaints/complaintRecord'
import type { Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet } from '@/common/society/records'

/** The record of a staff member's work on a complaint. Its times are local times, as they were entered. */
export interface JobCard {
  doc_id: string | number
  com_no?: string | null
  staff_name?: string | null
  start_time?: string | null
  /** Empty while the job card is open. */
  end_time?: string | null
  action_taken?: string | null
  labour_hour?: Amount
  charge?: Amount
  tax?: Amount
  total_amount?: Amount
}

export interface JobCardsReply {
  cards?: JobCard[] | null
  /** The percentage of tax on charges. */
  tax?: Amount
}

export const loadJobCards = (complaintId: number) =>
  DataService.getRequest<JobCardsReply>(encodedPath`getJobCards/${complaintId}`)

export const canWriteJobCards = ({ status }: Complaint) =>
  status !== 'Closed' || isFlagSet(globalCons.societyConfigurations?.closed_com_job_card)
