// What a work order keeps as JSON text: its history, and the outcome of its log books.
import { parseJsonObject } from '@/common/format/decoded'
import type { Entry } from '@/vantix/log-books/logBook'
import { parseStoredList } from '@/vantix/records/node'
import type { HistoryEntry, WorkOrder } from '@/vantix/records/workOrder'

/** By form id. */
export type LogResults = Record<string, { status: boolean; response: unknown; data: Entry }>

export const historyOf = ({ _uh }: WorkOrder) => parseStoredList(parseJsonObject<HistoryEntry[]>(_uh))

export const historyWith = (wo: WorkOrder, entry: HistoryEntry) => JSON.stringify([...historyOf(wo), entry])

export const logResultsOf = (wo: WorkOrder) => parseJsonObject<LogResults>(wo._log_forms_response) ?? {}
