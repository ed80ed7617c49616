// Reads and writes the parts of a work order that are stored as JSON text: its history and its log book results.
import { parseJsonObject } from '@/common/format/parseJson'
import type { LogEntry } from '@/vantix/log-books/logBook'
import { parseStoredList } from '@/vantix/records/node'
import type { HistoryEntry, WorkOrder } from '@/vantix/records/workOrder'

/** For each log book id, the entry that was made for the work order, and whether the service accepted it. */
export type LogResults = Record<string, { status: boolean; response: unknown; data: LogEntry }>

export const parseHistory = ({ _uh }: WorkOrder) => parseStoredList(parseJsonObject<HistoryEntry[]>(_uh))

export const addToHistoryJson = (wo: WorkOrder, entry: HistoryEntry) => JSON.stringify([...parseHistory(wo), entry])

export const parseLogResults = (wo: WorkOrder) => parseJsonObject<LogResults>(wo._log_forms_response) ?? {}
