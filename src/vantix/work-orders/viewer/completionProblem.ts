import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { isOpen, type Instruction } from '@/vantix/records/instruction'
import type { WorkOrder } from '@/vantix/records/workOrder'
import { logResultsOf } from './storedJson'

/**
 * Why the work order cannot be completed yet; undefined when it can. `books` are the ids of its log books, which nobody
 * can fill in without an asset: leave them out then.
 */
export function completionProblem(
  wo: WorkOrder,
  instructions: readonly Instruction[],
  books: readonly number[] = [],
): string | undefined {
  if (instructions.length && !wo.instruction_remark?.trim()) return LANG.FILL_REMARKS_BEFORE_COMPLETING

  const results = logResultsOf(wo)
  const unfinished: [text: string, count: number][] = [
    [LANG.INSTRUCTIONS_LEFT, instructions.filter(isOpen).length],
    [LANG.LOG_BOOKS_FAILED, books.filter((id) => results[id] && !results[id].status).length],
    [LANG.LOG_BOOKS_LEFT, books.filter((id) => !results[id]).length],
  ]
  const [text, count = 0] = unfinished.find(([, count]) => count) ?? []
  return text && fill(text, { count })
}
