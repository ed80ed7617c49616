import { messageOf, type ApiReply } from '@/common/http/reply'
import type { PageRules } from '@/common/http/request'
import { toast } from '@/common/toast'
import { sessionValues } from '../api/AuthService'

/** On the maintenance side the session travels in a header, and every refusal and every write's message is a toast. */
export const httpInterceptor: PageRules = {
  session() {
    const values = sessionValues()
    return values ? { headers: { 'dwl-auth': JSON.stringify(values) } } : {}
  },
  announce(reply, method, call) {
    const { status } = reply as ApiReply
    if (status !== 'error' && method === 'GET') return
    toast(status === 'error' || status === 'warning' || status === 'info' ? status : 'success', messageOf(reply), {
      about: call,
    })
  },
}
