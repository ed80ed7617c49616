import { formatDateTime, formatServerDate } from '@/common/format/dates'
import { sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'

/** The service sends numbers either as numbers or as texts. */
export type ReportRow = Record<string, Amount>

type Columns = Column<ReportRow>[]

const createCountColumns = (labels: Record<string, string>): Columns =>
  Object.entries(labels).map(([key, label]) => ({
    key,
    label,
    numeric: true,
    total: (rows) => String(sumAmounts(rows.map((row) => row[key]))),
  }))

const createTotalledAmountColumn = (key: string, label: string) =>
  amountColumn<ReportRow>(key, label, undefined, { total: true })

const STATUS_COUNT_COLUMNS = createCountColumns({
  total: LANG.TOTAL,
  open: LANG.OPEN,
  wip: LANG.IN_PROGRESS,
  closed: LANG.CLOSED,
})

export const colAll: Columns = [
  { key: 'date', label: LANG.DATE, text: ({ date }) => formatServerDate(String(date ?? '')) },
  ...STATUS_COUNT_COLUMNS,
  ...createCountColumns({ paid: LANG.PAID }),
  createTotalledAmountColumn('amount', LANG.AMOUNT),
]

export const STAFF_REPORT_COLUMNS: Columns = [
  { key: 'name', label: LANG.STAFF_NAME },
  { key: 'staff_type', label: LANG.STAFF_TYPE },
  ...STATUS_COUNT_COLUMNS,
  createTotalledAmountColumn('amount', LANG.AMOUNT),
]

export const colTyp: Columns = [
  { key: 'name', label: LANG.NATURE },
  ...STATUS_COUNT_COLUMNS,
  ...createCountColumns({ onhold: LANG.ON_HOLD, reopen: LANG.RE_OPEN, cancel: LANG.CANCELLED }),
  ...createCountColumns({ remarks: LANG.REMARKS, stars: LANG.RATING }).map((column) => ({ ...column, hidden: true })),
]

const createJobCardColumns = (taxes: Record<string, string>): Columns => [
  { key: 'flat_no', label: LANG.FLAT_NO },
  { key: 'raised_by', label: LANG.RAISED_BY },
  { key: 'doc_id', label: LANG.JOB_CARD_NO },
  { key: 'com_no', label: LANG.COMPLAINT_NO },
  { key: 'start_time', label: LANG.START_DATE_AND_TIME, text: (row) => formatDateTime(String(row.start_time ?? '')) },
  { key: 'end_time', label: LANG.ENS_DATE_AND_TIME, text: (row) => formatDateTime(String(row.end_time ?? '')) },
  ...Object.entries(taxes).map(([key, label]) => createTotalledAmountColumn(key, label)),
  createTotalledAmountColumn('charge', LANG.AMOUNT),
  { key: 'staff_name', label: LANG.ATTENDED_BY },
  { key: 'action_taken', label: LANG.ACTION_TAKEN },
  { key: 'labour_hour', label: LANG.LABOUR_HOUR, numeric: true },
  amountColumn('total', LANG.TOTAL, (row) => row.total_amount ?? sumAmounts([row.charge, row.tax]), { total: true }),
  { key: 'complaint_type', label: LANG.COMPLAINT_TYPE },
]

export const colJC = createJobCardColumns({
  service_tax: LANG.SERVICE_TAX,
  sbc: LANG.SBC,
  kkc: LANG.KKC,
})
export const colJCGST = createJobCardColumns({ sgst: LANG.SGST, cgst: LANG.CGST, igst: LANG.IGST })
