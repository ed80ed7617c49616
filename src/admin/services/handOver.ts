import type { Complaint } from '@/common/complaints/complaintRecord'
import type { OpenedNotification } from '@/common/phone/bridge'
import { appCache } from '@/common/society/appCache'
import type { UserEntry } from '@/common/society/records'

/** All that one screen may leave for another. A new kind of hand-over is a new line here. */
interface HandOvers {
  /** For the complaint console, to open. */
  complaint: Complaint
  /** For the complaint console, to list. */
  complaintStatus: string
  /** For the notice screen, to list. */
  ntc_category: string
  /** The push notification that was opened last. */
  notification: OpenedNotification
  /** From the billing dashboard, for payment entry. `flat_no` is the unit's whole record. */
  dataShare: { flat_no: UserEntry; bill_type?: number | string }
  /** A unit, for payment entry or a new reading, and the amount to pay. */
  objCtrl: { flat_no: string; amount?: number }
}

type Name = keyof HandOvers

const keyOf = (name: Name) => `handOver.${name}`

/** One value of each name. They lie in the cache, so that they end with the session. */
export const screenHandover = {
  leave: <N extends Name>(name: N, value: HandOvers[N]) => appCache.put(keyOf(name), value),

  /** For a value that holds until the next one replaces it. */
  peek: <N extends Name>(name: N) => appCache.get<HandOvers[N]>(keyOf(name)),

  /** Removes the value, so that a later visit of the screen starts afresh. */
  take<N extends Name>(name: N): HandOvers[N] | undefined {
    const value = screenHandover.peek(name)
    appCache.remove(keyOf(name))
    return value
  },
}
