import { isNoError, type ApiReply } from '@/common/http/reply'
import type { Report } from '@/common/screen/Controller'

/** The service's lists take a moment to show a change. */
export const CATCH_UP_MS = 3000

export const warningOf = ({ status, message }: ApiReply) => (status === 'warning' ? message : undefined)

/** A `Report` for the calls that may refuse a record with a warning, which is then shown as one. */
export function mayWarn(isAccepted = isNoError): Report<ApiReply> {
  let warned = false
  return {
    isAccepted(reply) {
      warned = reply?.status === 'warning'
      return !warned && isAccepted(reply)
    },
    get failureTone() {
      return warned ? 'warning' : 'error'
    },
  }
}
