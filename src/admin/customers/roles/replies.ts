import { isNoError, type ApiReply } from '@/common/http/reply'
import type { Report } from '@/common/screen/Controller'

/** The service's lists take a moment to show a change. */
export const RELOAD_DELAY_MS = 3000

export const getWarning = ({ status, message }: ApiReply) => (status === 'warning' ? message : undefined)

/** A `Report` for the calls that may refuse a record with a warning, which is then shown as one. */
export function createWarningReport(isAccepted = isNoError): Report<ApiReply> {
  let isWarning = false
  return {
    isAccepted(reply) {
      isWarning = reply?.status === 'warning'
      return !isWarning && isAccepted(reply)
    },
    get failureTone() {
      return isWarning ? 'warning' : 'error'
    },
  }
}
