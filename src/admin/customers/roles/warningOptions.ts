import { hasNoError, type ApiReply } from '@/common/http/reply'
import type { Report } from '@/common/screen/Controller'

/** After a change, the service needs a moment until its lists contain it. */
export const RELOAD_DELAY_MS = 3000

export const getWarning = ({ status, message }: ApiReply) => (status === 'warning' ? message : undefined)

/** For requests that the service may refuse with a warning. The message then appears as a warning, not as an error. */
export function createWarningOptions(isAccepted = hasNoError): Report<ApiReply> {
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
