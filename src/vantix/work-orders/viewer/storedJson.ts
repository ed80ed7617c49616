// What a work order keeps as JSON text: its history, and the outcome of its log books.
import { parseJsonObject } from '@/common/format/decoded'
import type { Entry } from '@/vantix/log-books/logBook'
import { parseStoredList } from '@/vantix/records/node'
import type { HistoryEntry, WorkOrder } from '@/vantix/records/workOrder'

/** By form id. */
export type LogResults = Record<string, { status: boolean; response: unknown; data: Entry }>

export const parseHistory = ({ _uh }: WorkOrder) => parseStoredList(parseJsonObject<HistoryEntry[]>(_uh))

export const addToHistory = (wo: WorkOrder, entry: HistoryEntry) => JSON.stringify([...parseHistory(wo), entry])

export const parseLogResults = (wo: WorkOrder) => parseJsonObject<LogResults>(wo._log_forms_response) ?? {}
