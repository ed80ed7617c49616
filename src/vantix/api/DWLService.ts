import type { Paging, Period } from '@/vantix/records/node'
import { get, getBare, mainService } from './maintenanceService'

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

type ChartRequest = Period & { complaint_type?: string }

const withType = (chart: ChartRequest) => ({ ...chart, complaint_type: chart.complaint_type ?? '' })

export const DWLService = mainService({
  getAllUsers: getBare<SiteUser[]>('users/{site}', 'site-id'),
  getHelpDeskChart: get<unknown, ChartRequest>('kpi/getComplaintSummary', withType, 'society_id', 'site-id'),
  getMyNotifications: get<UserNotification[], Paging>('getmynotifications', 'site-id'),
  allComplaintCount: getBare<ComplaintCounts>('allComplaintCount', 'site-id'),
})
