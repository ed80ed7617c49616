import { readBeforeWrite } from '@/common/http/current'
import type { ApiReply } from '@/common/http/reply'
import { mayHaveSucceeded } from '@/common/http/unexpected'

/** For a form whose entry must not be stored twice: after a lost answer, the next save first looks whether it is there. */
export function createOneTimeWrite() {
  let isInDoubt = false
  return async <T>(write: () => Promise<T>, isStored: () => Promise<boolean>): Promise<T | ApiReply> => {
    const isThere = isInDoubt && (await readBeforeWrite(isStored()))
    // Also while it is out: a form may be left then, and opened anew.
    isInDoubt = !isThere
    if (isThere) return { status: 'success' }
    try {
      const reply = await write()
      isInDoubt = false
      return reply
    } catch (error) {
      isInDoubt = mayHaveSucceeded(error)
      throw error
    }
  }
}

/** One of the entries has these values under the same keys. Numbers may come back as texts, and with decimals. */
export const containsEntry = (entries: readonly object[], values: object) =>
  entries.some((entry) =>
    Object.entries(values).every(([key, value]) => {
      const stored = (entry as Record<string, unknown>)[key] ?? ''
      return String(stored) === String(value ?? '') || Number(stored) === Number(value)
    }),
  )
