import { quietly } from '@/common/http/quietly'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { ask } from '@/common/ui/dialogs/ask'

export interface FollowUp {
  /** What the person knows it by, such as the item's name. */
  name: string
  write: () => Promise<unknown>
}

/**
 * The writes that follow a stored document, such as those to the lines of its order. The document stands whatever
 * becomes of them, so the ones that fail are named below `failure`, and can be tried again.
 */
export async function followUp(writes: readonly FollowUp[], failure: string): Promise<void> {
  const replies = await Promise.all(writes.map(({ write }) => quietly(write())))
  const failed = writes.filter((_, at) => !isNoError(replies[at]))
  if (!failed.length) return
  const lines = [failure, failed.map(({ name }) => name).join('\n')]
  if (await ask({ heading: LANG.WARNING, lines, ok: LANG.TRY_AGAIN, cancel: LANG.CLOSE }))
    await followUp(failed, failure)
}
