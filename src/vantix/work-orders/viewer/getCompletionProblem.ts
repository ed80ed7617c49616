import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { isOpen, type Instruction } from '@/vantix/records/instruction'
import type { WorkOrder } from '@/vantix/records/workOrder'
import { parseLogResults } from './storedJson'

/**
 * Returns the reason why the work order can't be completed yet, or undefined if it can. Leave out `logBookIds` if the
 * work order has no asset, because nobody can fill in its log books then.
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
  return text && insertValues(text, { count })
}
