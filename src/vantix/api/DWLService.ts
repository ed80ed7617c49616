import type { ApiReply } from '@/common/http/reply'
import { request } from '@/common/http/request'
import { settings } from '@/common/settings'
import { sessionValues } from '@/vantix/frame/AuthService'

export interface UserNotification {
  message: string
  created_at: string
}

export const DWLService = {
  getMyNotifications: (query: { page_no: number; per_page: number }) =>
    request<ApiReply<UserNotification[]>>('GET', `${settings.SERVER_URL}getmynotifications`, {
      query: { ...query, ...sessionValues() },
    }),
}
