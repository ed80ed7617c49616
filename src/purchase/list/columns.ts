import { formatDate, parseServerTime, type DateValue } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import type { Tone } from '@/common/toast'
import type { Column } from '@/common/ui/lists/Column'
import { employees, resolveEmployee } from '@/stock/lookups/lists'
import type { HistoryEntry } from '../records/document'
import { formatRecordName, type PurchaseRecord } from './purchaseRecord'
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

export const getStatusLabel = (status: HistoryEntry['to']): string => STATUS_BADGES[status]?.label ?? status

export const createDateColumn = (
  label: string,
  getDate: (record: PurchaseRecord) => DateValue,
  pattern = DATE_FORMAT,
): Column<PurchaseRecord> => ({
  key: label,
  label,
  text: (record) => formatDate(parseServerTime(getDate(record)), pattern),
  sort: (record) => parseServerTime(getDate(record))?.getTime(),
})

export const createEmployeeColumn = (
  label: string,
  getUserId: (record: PurchaseRecord) => unknown,
): Column<PurchaseRecord> => ({
  key: label,
  label,
  text: (record) => (employees.loading ? '' : resolveEmployee(getUserId(record))),
})

export const CREATED_BY_COLUMN = createEmployeeColumn(LANG.CREATED_BY, ({ head }) => head.created_by)

export const VENDOR_COLUMN: Column<PurchaseRecord> = {
  key: 'Vendor',
  label: LANG.VENDOR,
  text: ({ vendor }) => vendor?.Name ?? '',
}

const collectValues = (value: unknown): unknown[] =>
  value && typeof value === 'object' ? Object.values(value).flatMap(collectValues) : [value]

export const createColumns = (kind: DocumentKind): Column<PurchaseRecord>[] => [
  { key: 'name', label: kind.nameColumnLabel, text: formatRecordName },
  createDateColumn(LANG.DATE, ({ head }) => head.Date),
  createDateColumn(LANG.EXPECTED_DELIVERY, ({ head }) => kind.getExpectedDate(head)),
  ...kind.columns,
  // This column is never shown. It makes the search include the lines, the history and the comments.
  { key: 'contents', label: '', hidden: true, text: (record) => collectValues(record).join('\n') },
]
