import { parseServerTime, type DateValue } from '@/common/format/dates'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'
import { hasValue } from '../forms/fieldValues'
import { timestamp } from '../frame/display'
import { isWater, type Entry, type MeterConfig } from './logBook'

const TIME = 'DD MMM, h:mm a'

const time = (key: string, label: string, pattern = TIME): Column<Entry> => ({
  key,
  label,
  text: (entry) => timestamp(entry[key] as DateValue, pattern),
})

const oneDecimal = (value: unknown) => (hasValue(value) && !isNaN(Number(value)) ? Number(value).toFixed(1) : '')

const meter = (key: 'grid' | 'dg', label: string): Column<Entry>[] => [
  { key, label, numeric: true, text: (entry) => oneDecimal(entry[key]) },
  { key: `consumption_${key}`, label: LANG.CONSUMPTION, numeric: true },
]

const IOT_COLUMNS: Column<Entry>[] = [
  time('Start Time', LANG.START_TIME),
  time('End Time', LANG.END_TIME, 'h:mm a'),
  {
    key: 'Duration',
    label: LANG.DURATION,
    numeric: true,
    text: ({ Duration }) => (hasValue(Duration) ? fill(LANG.COUNT_OF_HRS, { count: String(Duration) }) : ''),
  },
  time('Time', LANG.TIME),
]

/** A water meter keeps its one reading in `grid`. */
const meterColumns = (config: MeterConfig): Column<Entry>[] => [
  time('date_time', LANG.READING_TIME),
  ...(isWater(config) ? meter('grid', LANG.UNIT) : [...meter('grid', LANG.GRID_METER), ...meter('dg', LANG.DG_METER)]),
  {
    key: 'created_at',
    label: LANG.CREATED_AT,
    text: (entry) => timestamp(parseServerTime(entry.created_at as DateValue), TIME),
  },
  { key: 'tag', label: LANG.TAG, text: ({ tag }) => (tag ? `[${tag}]` : '') },
]

/** Books differ in their fields, so a column that no entry fills is left out. The first one opens the entry. */
export const entryColumns = (entries: readonly Entry[], config?: MeterConfig) =>
  (config ? meterColumns(config) : IOT_COLUMNS).filter(
    ({ key }, at) => at === 0 || entries.some((entry) => hasValue(entry[key])),
  )
