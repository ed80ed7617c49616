/*
 * Defines the table columns for the entries of a log book. `createNonEmptyColumns` picks the meter
 * columns if it gets a configuration and the fixed IoT columns otherwise, then drops those without
 * a value in the given entries. Since the result depends on the entries, it has to be computed
 * again when they change.
 */
import { parseServerTime, type DateValue } from '@/common/format/dates'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'
import { hasValue } from '../forms/fieldValues'
import { timestamp } from '../frame/display'
import { isWaterMeter, type LogEntry, type MeterConfig } from './logBook'

const TIME_PATTERN = 'DD MMM, h:mm a'

/**
 * `key` is the name of the field in the entry, which for the IoT service contains spaces and
 * capitals, as in `Start Time`.
 */
const createTimeColumn = (key: string, label: string, pattern = TIME_PATTERN): Column<LogEntry> => ({
  key,
  label,
  text: (entry) => timestamp(entry[key] as DateValue, pattern),
})

/**
 * Turns 48210 into `48210.0` and text that isn't a number into an empty string. `hasValue` comes
 * first, because `Number(null)` is 0 and a missing reading would look like `0.0`.
 */
const formatOneDecimal = (value: unknown) => (hasValue(value) && !isNaN(Number(value)) ? Number(value).toFixed(1) : '')

/**
 * Pairs a reading with its consumption, so `grid` also gives a column for `consumption_grid`.
 */
const createMeterColumns = (key: 'grid' | 'dg', label: string): Column<LogEntry>[] => [
  { key, label, numeric: true, text: (entry) => formatOneDecimal(entry[key]) },
  { key: `consumption_${key}`, label: LANG.CONSUMPTION, numeric: true },
]

const IOT_COLUMNS: Column<LogEntry>[] = [
  createTimeColumn('Start Time', LANG.START_TIME),
  createTimeColumn('End Time', LANG.END_TIME, 'h:mm a'),
  {
    key: 'Duration',
    label: LANG.DURATION,
    numeric: true,
    text: ({ Duration }) => (hasValue(Duration) ? insertValues(LANG.COUNT_OF_HRS, { count: String(Duration) }) : ''),
  },
  createTimeColumn('Time', LANG.TIME),
]

/** A water meter has only one reading, which is stored in `grid`. */
const createMeterLogBookColumns = (config: MeterConfig): Column<LogEntry>[] => [
  createTimeColumn('date_time', LANG.READING_TIME),
  ...(isWaterMeter(config)
    ? createMeterColumns('grid', LANG.UNIT)
    : [...createMeterColumns('grid', LANG.GRID_METER), ...createMeterColumns('dg', LANG.DG_METER)]),
  {
    key: 'created_at',
    label: LANG.CREATED_AT,
    // Unlike `date_time`, this value goes through `parseServerTime` before it is formatted.
    text: (entry) => timestamp(parseServerTime(entry.created_at as DateValue), TIME_PATTERN),
  },
  { key: 'tag', label: LANG.TAG, text: ({ tag }) => (tag ? `[${tag}]` : '') },
]

/** Leaves out columns without any value. The first column always stays, because a click on it opens the entry. */
export const createNonEmptyColumns = (entries: readonly LogEntry[], config?: MeterConfig) =>
  (config ? createMeterLogBookColumns(config) : IOT_COLUMNS).filter(
    ({ key }, at) => at === 0 || entries.some((entry) => hasValue(entry[key])),
  )
