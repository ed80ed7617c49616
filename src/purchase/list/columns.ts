import { formatDate, parseServerTime, type DateValue } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import type { Tone } from '@/common/toast'
import type { Column } from '@/common/ui/lists/Column'
import { employees, resolveEmployee } from '@/stock/lookups/lists'
import type { HistoryEntry } from '../records/document'
import { getEntryName, type Entry } from './entry'
import type { DocumentKind } from './kinds'

// In a narrow column a line breaks only between the day and the time.
export const DAY = 'MMM\u00a0D,\u00a0YYYY'
export const MOMENT = `${DAY} h:mm:ss\u00a0A`

export const STATUSES: Record<HistoryEntry['to'], { label: string; tone: Tone }> = {
  CREATED: { label: LANG.CREATED_STATUS, tone: 'info' },
  NEW: { label: LANG.NEW, tone: 'info' },
  APPROVED: { label: LANG.APPROVED, tone: 'success' },
  RELEASED: { label: LANG.RELEASED, tone: 'success' },
  REJECTED: { label: LANG.REJECTED, tone: 'warning' },
  CANCELLED: { label: LANG.CANCELLED, tone: 'error' },
}

/** A status that only the service knows shows as it is stored. */
export const statusName = (status: HistoryEntry['to']): string => STATUSES[status]?.label ?? status

export const createDateColumn = (label: string, of: (entry: Entry) => DateValue, pattern = DAY): Column<Entry> => ({
  key: label,
  label,
  text: (entry) => formatDate(parseServerTime(of(entry)), pattern),
  sort: (entry) => parseServerTime(of(entry))?.getTime(),
})

export const createPersonColumn = (label: string, of: (entry: Entry) => unknown): Column<Entry> => ({
  key: label,
  label,
  text: (entry) => (employees.loading ? '' : resolveEmployee(of(entry))),
})

export const CREATED_BY = createPersonColumn(LANG.CREATED_BY, ({ head }) => head.created_by)

export const VENDOR: Column<Entry> = { key: 'Vendor', label: LANG.VENDOR, text: ({ vendor }) => vendor?.Name ?? '' }

const valuesIn = (part: unknown): unknown[] =>
  part && typeof part === 'object' ? Object.values(part).flatMap(valuesIn) : [part]

export const columnsOf = (kind: DocumentKind): Column<Entry>[] => [
  { key: 'name', label: kind.noun, text: getEntryName },
  createDateColumn(LANG.DATE, ({ head }) => head.Date),
  createDateColumn(LANG.EXPECTED_DELIVERY, ({ head }) => kind.expected(head)),
  ...kind.columns,
  // Never shown: through it the search reaches the lines, the history and the comments.
  { key: 'contents', label: '', hidden: true, text: (entry) => valuesIn(entry).join('\n') },
]
