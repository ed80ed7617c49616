import { formatDate, parseServerTime, type DateValue } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import type { Tone } from '@/common/toast'
import type { Column } from '@/common/ui/lists/Column'
import { employees, resolveEmployee } from '@/stock/lookups/lists'
import type { HistoryEntry } from '../records/document'
import { getEntryName, type Entry } from './entry'
import type { DocumentKind } from './documentKind'

// With these non-breaking spaces, a narrow column breaks the line only between the date and the time.
export const DATE_FORMAT = 'MMM\u00a0D,\u00a0YYYY'
export const DATE_TIME_FORMAT = `${DATE_FORMAT} h:mm:ss\u00a0A`

export const STATUS_BADGES: Record<HistoryEntry['to'], { label: string; tone: Tone }> = {
  CREATED: { label: LANG.CREATED_STATUS, tone: 'info' },
  NEW: { label: LANG.NEW, tone: 'info' },
  APPROVED: { label: LANG.APPROVED, tone: 'success' },
  RELEASED: { label: LANG.RELEASED, tone: 'success' },
  REJECTED: { label: LANG.REJECTED, tone: 'warning' },
  CANCELLED: { label: LANG.CANCELLED, tone: 'error' },
}

/** Returns the stored value itself if the status is unknown. */
export const getStatusLabel = (status: HistoryEntry['to']): string => STATUS_BADGES[status]?.label ?? status

export const createDateColumn = (
  label: string,
  getDate: (entry: Entry) => DateValue,
  pattern = DATE_FORMAT,
): Column<Entry> => ({
  key: label,
  label,
  text: (entry) => formatDate(parseServerTime(getDate(entry)), pattern),
  sort: (entry) => parseServerTime(getDate(entry))?.getTime(),
})

export const createPersonColumn = (label: string, getUserId: (entry: Entry) => unknown): Column<Entry> => ({
  key: label,
  label,
  text: (entry) => (employees.loading ? '' : resolveEmployee(getUserId(entry))),
})

export const CREATED_BY_COLUMN = createPersonColumn(LANG.CREATED_BY, ({ head }) => head.created_by)

export const VENDOR_COLUMN: Column<Entry> = {
  key: 'Vendor',
  label: LANG.VENDOR,
  text: ({ vendor }) => vendor?.Name ?? '',
}

const collectValues = (value: unknown): unknown[] =>
  value && typeof value === 'object' ? Object.values(value).flatMap(collectValues) : [value]

export const createColumns = (kind: DocumentKind): Column<Entry>[] => [
  { key: 'name', label: kind.nameColumnLabel, text: getEntryName },
  createDateColumn(LANG.DATE, ({ head }) => head.Date),
  createDateColumn(LANG.EXPECTED_DELIVERY, ({ head }) => kind.getExpectedDate(head)),
  ...kind.columns,
  // This column is never shown. It makes the search include the lines, the history and the comments.
  { key: 'contents', label: '', hidden: true, text: (entry) => collectValues(entry).join('\n') },
]
