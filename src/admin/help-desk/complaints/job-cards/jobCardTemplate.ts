import type { Complaint } from '@/common/complaints/complaintRecord'
import { formatDateTime } from '@/common/format/dates'
import { withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { getSignedInUser } from '@/common/session/session'
import type { Society } from '@/common/society/records'
import { getComplaintType, getComplaintPlace, getUserName } from '../wording'
import type { JobCard } from './jobCard'

/** The values are nested, because the placeholders in a template are paths such as `jobCard.doc_id`. */
export const prepareJobCardKeyValues = (card: JobCard, complaint: Complaint, society?: Society) => ({
  societyDetail: { name: society?.name ?? '', Address: society?.Address ?? '' },
  jobCard: {
    doc_id: card.doc_id,
    com_no: card.com_no ?? '',
    start_time: formatDateTime(card.start_time),
    end_time: formatDateTime(card.end_time),
    staff_name: card.staff_name,
    action_taken: card.action_taken,
    labour_hour: card.labour_hour,
    total_amount: card.total_amount,
  },
  complaint: {
    display_unit_no: complaint.display_unit_no || getComplaintPlace(complaint),
    complaint_type: getComplaintType(complaint),
    description: complaint.description,
    created_by: getUserName(complaint.created_by),
  },
})

type TemplateReply = ApiReply<string | { body?: string }>

/**
 * Call this for each job card, because the returned template may already contain the values of that job card. In the
 * request, the name of each value is its path, such as "jobCard.doc_id".
 */
export function getSelectedJobCardTemplate(values: ReturnType<typeof prepareJobCardKeyValues>) {
  const customer_id = getSignedInUser().societyId
  const valuesByPath = Object.entries(values).flatMap(([group, fields]) =>
    Object.entries(fields).map(([name, value]) => [`${group}.${name}`, value]),
  )
  const requestBody = { customer_id, type: 'COMPLAINT_JOBCARD_FORMAT', data: Object.fromEntries(valuesByPath) }
  return DataService.postMSGRequest<TemplateReply>(withQuery('v1/getselectedtemplate', { customer_id }), requestBody)
}

export const parseTemplate = (reply: TemplateReply) =>
  (isSuccess(reply) && (typeof reply.data === 'string' ? reply.data : reply.data?.body)) || undefined
