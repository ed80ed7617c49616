// What a work order keeps as JSON text: its history, and the outcome of its log books.
import type { Entry } from '@/vantix/log-books/logBook'
import type { HistoryEntry, WorkOrder } from '@/vantix/records/workOrder'

/** By form id. */
export type LogResults = Record<string, { status: boolean; response: unknown; data: Entry }>

/** A text that cannot be read must not keep the work order from being shown and worked on. */
function parsed(text: string | undefined): unknown {
  try {
    return JSON.parse(text || 'null')
  } catch {
    return null
  }
}

export function historyOf({ _uh }: WorkOrder): HistoryEntry[] {
  const history = parsed(_uh)
  return Array.isArray(history) ? history : []
}

export const historyWith = (wo: WorkOrder, entry: HistoryEntry) => JSON.stringify([...historyOf(wo), entry])

export const logResultsOf = (wo: WorkOrder) => (parsed(wo._log_forms_response) ?? {}) as LogResults
