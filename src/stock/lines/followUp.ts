import { amount, sum, type Amount } from '@/common/format/money'
import { isNoError } from '@/common/http/reply'
import { mayHaveArrived } from '@/common/http/unexpected'
import { LANG } from '@/common/language/texts'
import { ask } from '@/common/ui/dialogs/ask'

export interface FollowUp<Now = unknown> {
  /** What the person knows it by, such as the item's name. */
  name: string
  write: (now: Now) => Promise<unknown>
}

/**
 * The writes that follow a stored document, such as those to the lines of its order. The document stands whatever
 * becomes of them, so the ones that fail are named below `failure`, and can be tried again. What they add to comes
 * from `now`, which is read before each try.
 */
export async function followUp<Now>(
  writes: readonly FollowUp<Now>[],
  failure: string,
  now?: () => Promise<Now>,
): Promise<void> {
  if (!writes.length) return
  const read = now?.() as Promise<Now>
  const outcomes = await Promise.allSettled(writes.map(async ({ write }) => write(await read)))
  const failed = writes.filter((_, at) => {
    const outcome = outcomes[at]!
    return outcome.status === 'rejected' || !isNoError(outcome.value)
  })
  if (!failed.length) return
  const mayBeDone = !now && outcomes.some((outcome) => outcome.status === 'rejected' && mayHaveArrived(outcome.reason))
  const lines = [failure, failed.map(({ name }) => name).join('\n'), ...(mayBeDone ? [LANG.MAY_BE_DONE] : [])]
  if (await ask({ heading: LANG.WARNING, lines, ok: LANG.TRY_AGAIN, cancel: LANG.CLOSE }))
    await followUp(failed, failure, now)
}

/** Adds `quantity` to a stored count in one write, whose first try may have got through though its answer was lost. */
export function addOnce(quantity: number): (count: Amount) => number {
  let added: number | undefined
  return (count) => (added = amount(count) === added ? added : sum([count, quantity]))
}
