import { getReplyMessage, type ApiReply } from '@/common/http/reply'
import type { PageRequestSettings } from '@/common/http/request'
import { toast } from '@/common/toast'
import { getSessionParameters } from '../api/AuthService'

export const httpInterceptor: PageRequestSettings = {
  getSessionOptions() {
    const parameters = getSessionParameters()
    return parameters ? { headers: { 'dwl-auth': JSON.stringify(parameters) } } : {}
  },
  showReplyMessage(reply, method, endpoint) {
    const { status } = reply as ApiReply
    if (status !== 'error' && method === 'GET') return
    toast(
      status === 'error' || status === 'warning' || status === 'info' ? status : 'success',
      getReplyMessage(reply),
      {
        actionId: endpoint,
      },
    )
  },
}
