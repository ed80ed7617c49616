import { formatDate, parseServerTime, toDate, type DateValue } from '@/common/format/dates'
import { formatMoney, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Fact } from '@/common/ui/fact'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import type { MeterKey } from './meterRecord'

export interface MeterReading extends MeterKey {
  date_time: string
  grid?: Amount
  dg?: Amount
  /** The consumption since the previous reading, which was taken at `prev_date_time`. */
  consumption_grid?: Amount
  consumption_dg?: Amount
  prev_date_time?: string | null
  /** The remaining credit of a prepaid meter: `balance` for electricity, `cam_balance` for the common areas. */
  balance?: Amount
  cam_balance?: Amount
  /** When the service received the reading. */
  created_at?: string | null
  tag?: string | null
}

export const isFromMeterChange = ({ tag }: MeterReading) => tag === 'METER_CHANGE_READING'

export const getDateTime = (date: DateValue) => formatDate(date, 'DD-MMM-YY h:mm A')

export const getDate = (date: DateValue) => formatDate(date, 'DD-MMM-YY')

/** For example "1 day 3 hrs". Empty for less than an hour. */
export function getDateDiff(from: DateValue, to: DateValue): string {
  const hours = Math.floor((Number(toDate(to)) - Number(toDate(from))) / 3_600_000)
  return (hours >= 24 ? `${Math.floor(hours / 24)} day ` : '') + (hours % 24 >= 1 ? `${hours % 24} hrs` : '')
}

/** A missing value stays empty, because it doesn't mean 0. */
export const formatReading = (value: Amount) => ((value ?? '') === '' ? '' : formatMoney(value))

function formatBalances({ balance, cam_balance }: MeterReading): string {
  const texts = [balance, cam_balance].map(formatReading)
  return texts.some(Boolean) ? texts.map((text) => text || '-').join(' | ') : ''
}

const REGISTER_COLUMNS = [amountColumn<MeterReading>('grid', LANG.GRID), amountColumn<MeterReading>('dg', LANG.DG)]

const formatSyncTime = ({ created_at }: MeterReading) => getDateTime(parseServerTime(created_at))

export const READING_COLUMNS: Column<MeterReading>[] = [
  { key: 'unit_no', label: `${LANG.UNIT_NO}/${LANG.ASSET}` },
  { key: 'date_time', label: LANG.DATE_TIME, text: (row) => getDateTime(row.date_time) },
  ...REGISTER_COLUMNS,
  { key: 'balance', label: LANG.BALANCE_ELE_CAM, text: formatBalances, numeric: true },
  { key: 'created_at', label: LANG.DATE_TIME_SYCN, text: formatSyncTime },
  { key: 'duration', label: LANG.DURATION, text: (row) => getDateDiff(row.prev_date_time, row.date_time) },
  amountColumn('consumption_grid', LANG.CONSUMPTION_GRID),
  amountColumn('consumption_dg', LANG.CONSUMPTION_DG),
]

export const RESIDENT_READING_COLUMNS: Column<MeterReading>[] = [
  { key: 'unit_no', label: LANG.UNIT_NO, hidden: true },
  { key: 'date_time', label: LANG.READING_DATE, text: (row) => getDate(row.date_time) },
  ...REGISTER_COLUMNS,
  amountColumn('balance', LANG.BALANCE),
  { key: 'time', label: LANG.READING_TIME, text: (row) => formatDate(row.date_time, 'h:mm A'), hidden: true },
]

export const getReadingFacts = (reading: MeterReading, date = getDate(reading.date_time)): Fact[] => [
  [LANG.READING_DATE, date],
  [LANG.GRID, formatReading(reading.grid)],
  [LANG.DG, formatReading(reading.dg)],
  [LANG.BALANCE_ELE_CAM, formatBalances(reading)],
]
