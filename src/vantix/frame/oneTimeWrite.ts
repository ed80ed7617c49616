import { refuseIfLoadFails } from '@/common/http/currentVersion'
import type { ApiReply } from '@/common/http/reply'
import { mayHaveSucceeded } from '@/common/http/reportError'

/** For an entry that must not be saved twice. After a lost response, the next save checks whether it is stored. */
export function createOneTimeWrite() {
  let mayBeStored = false
  return async <T>(write: () => Promise<T>, isStored: () => Promise<boolean>): Promise<T | ApiReply> => {
    const isAlreadyStored = mayBeStored && (await refuseIfLoadFails(isStored()))
    // Set before the request is sent, because the person may close the form while it is pending, and open it again.
    mayBeStored = !isAlreadyStored
    if (isAlreadyStored) return { status: 'success' }
    try {
      const reply = await write()
      mayBeStored = false
      return reply
    } catch (error) {
      mayBeStored = mayHaveSucceeded(error)
      throw error
    }
  }
}

/** Whether an entry has all these values. The service may return the number 5 as "5.00". */
export const hasMatchingEntry = (entries: readonly object[], values: object) =>
  entries.some((entry) =>
    Object.entries(values).every(([key, value]) => {
      const stored = (entry as Record<string, unknown>)[key] ?? ''
      return String(stored) === String(value ?? '') || Number(stored) === Number(value)
    }),
  )
