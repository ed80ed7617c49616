import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { isOpen, type Instruction } from '@/vantix/records/instruction'
import type { WorkOrder } from '@/vantix/records/workOrder'
import { parseLogResults } from './storedJson'

/**
 * Why the work order cannot be completed yet; undefined when it can. `books` are the ids of its log books, which nobody
 * can fill in without an asset: leave them out then.
 */
export function getCompletionProblem(
  wo: WorkOrder,
  instructions: readonly Instruction[],
  logBookIds: readonly number[] = [],
): string | undefined {
  if (instructions.length && !wo.instruction_remark?.trim()) return LANG.FILL_REMARKS_BEFORE_COMPLETING

  const results = parseLogResults(wo)
  const openTasks: [text: string, count: number][] = [
    [LANG.INSTRUCTIONS_LEFT, instructions.filter(isOpen).length],
    [LANG.LOG_BOOKS_FAILED, logBookIds.filter((id) => results[id] && !results[id].status).length],
    [LANG.LOG_BOOKS_LEFT, logBookIds.filter((id) => !results[id]).length],
  ]
  const [text, count = 0] = openTasks.find(([, count]) => count) ?? []
  return text && fill(text, { count })
}
