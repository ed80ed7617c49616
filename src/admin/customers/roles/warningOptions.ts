import { hasNoError, type ApiReply } from '@/common/http/reply'
import type { SendOptions } from '@/common/screen/Controller'

/** After a change, the service needs this time until its lists contain the change. */
export const RELOAD_DELAY_MS = 3000

export const getWarningMessage = ({ status, message }: ApiReply) => (status === 'warning' ? message : undefined)

/** Options for a request that may be refused with a warning. Shows the message as a warning, not as an error. */
export function createSendOptionsForWarnings(isAccepted = hasNoError): SendOptions<ApiReply> {
  let isLastReplyWarning = false
  return {
    isAccepted(reply) {
      isLastReplyWarning = reply?.status === 'warning'
      return !isLastReplyWarning && isAccepted(reply)
    },
    get failureTone() {
      return isLastReplyWarning ? 'warning' : 'error'
    },
  }
}
