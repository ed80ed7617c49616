import type { Paging, Period } from '@/vantix/records/node'
import { get, getRawReply, createMainService } from './createService'

export interface UserNotification {
  message: string
  created_at: string
}

export interface SiteUser {
  id: number
  name: string
  flat_no?: string | null
}

export interface ComplaintCounts {
  countByStatus: { status: string; count: number; count_today?: number }[]
}

type ChartQuery = Period & { complaint_type?: string }

const fillMissingType = (query: ChartQuery) => ({ ...query, complaint_type: query.complaint_type ?? '' })

export const DWLService = createMainService({
  getAllUsers: getRawReply<SiteUser[]>('users/{site}', 'site-id'),
  getHelpDeskChart: get<unknown, ChartQuery>('kpi/getComplaintSummary', fillMissingType, 'society_id', 'site-id'),
  getMyNotifications: get<UserNotification[], Paging>('getmynotifications', 'site-id'),
  allComplaintCount: getRawReply<ComplaintCounts>('allComplaintCount', 'site-id'),
})
