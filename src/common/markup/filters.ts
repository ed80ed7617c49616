import { getFileName, getFileType } from '../files/fileNames'
import { changeNumToWords, getPaiseToWords } from '../format/amountInWords'
import { fullmonthyear, getDateByMonthYear, getDaysOfMonth, monthyear } from '../format/billingMonths'
import { addnoofdays, formatTime, nextMonthEndDate, schedToDay, subtractnoofdays } from '../format/calendarDays'
import { formatDate, formatRelativeTime, toDate, type DateValue } from '../format/dates'
import { arrayOfObjectByKeyValue, objectByKeyValue, sumOfValue } from '../format/lookupMaps'
import { formatMoney, type Amount } from '../format/money'
import { num, positive, returnEvenOrder, stringToFloat } from '../format/numbers'
import { trueFalse, yesNo } from '../format/sentStatus'
import * as shorten from '../format/shorten'
import * as wording from '../format/wording'
import { occupantName, resolveEmployee } from '../society/userNames'
import { containsRegex, filter, orderBy } from './listFilters'
import { isRecord, getSafeItems, toText } from './values'

type Filter = (value: never, ...args: never[]) => unknown

const NAMED_DATE_FORMATS: Record<string, string> = {
  medium: 'MMM d, yyyy h:mm:ss a',
  short: 'M/d/yy h:mm a',
  fullDate: 'EEEE, MMMM d, yyyy',
  longDate: 'MMMM d, yyyy',
  mediumDate: 'MMM d, yyyy',
  shortDate: 'M/d/yy',
  mediumTime: 'h:mm:ss a',
  shortTime: 'h:mm a',
}

/** A value that is not a date is returned unchanged. */
function date(value: DateValue, pattern = 'mediumDate') {
  const when = typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : value
  return toDate(when) ? formatDate(when, (NAMED_DATE_FORMATS[pattern] ?? pattern).replace(/\by\b/g, 'yyyy')) : value
}

/** Without `decimals`, the result has as many decimals as the value, but at most three. */
function number(value: Amount, decimals?: Amount) {
  if (!toText(value) || !Number.isFinite(Number(value))) return ''
  return decimals == null
    ? formatMoney(value, { decimals: 3 }).replace(/\.?0+$/, '')
    : formatMoney(value, { decimals: +decimals })
}

function currency(value: Amount, symbol = '₹', decimals: Amount = 2) {
  return toText(value) && Number.isFinite(Number(value))
    ? formatMoney(value, { symbol, decimals: Number(decimals) })
    : ''
}

/** Returns the first characters or items. If `limit` is negative, returns the last ones. */
function limitTo(value: unknown, limit: Amount, begin: Amount = 0) {
  const textOrList = Array.isArray(value) ? value : toText(value)
  const [count, start] = [num(limit), num(begin)]
  if (Number.isNaN(count)) return textOrList
  return count < 0 ? textOrList.slice(0, start || undefined).slice(count) : textOrList.slice(start).slice(0, count)
}

/** Creates a group of filters. `prepare` converts the value to the type that these filters expect. */
const createFilterEntries = (prepare: (value: unknown) => unknown, filters: Record<string, Filter>) =>
  Object.entries(filters).map(([name, filter]) => {
    const run = (value: unknown, args: unknown[]) => filter(prepare(value) as never, ...(args as never[]))
    return [name, run] as const
  })

const keepUnchanged = (value: unknown) => value
const { toCamel: _toCamel, titlecase: _titlecase, startsWith, ...WORDING_FILTERS } = wording

export const FILTERS = new Map([
  ...createFilterEntries(keepUnchanged, {
    ...{
      date,
      number,
      currency,
      limitTo,
      num,
      stringToFloat,
      float: stringToFloat,
      ceil: Math.ceil,
      positive,
      returnEvenOrder,
    },
    ...{ changeNumToWords, getPaiseToWords, monthyear, getDateByMonthYear, fullmonthyear, getDaysOfMonth },
    ...{ nextMonthEndDate, addnoofdays, subtractnoofdays, schedToDay, formatTime, fromNow: formatRelativeTime },
    ...{ yesNo, trueFalse },
    timestamp: (milliseconds: Amount, pattern?: string) => formatDate(Number(milliseconds), pattern),
    dateToISO: (when: DateValue) => toDate(when)?.toISOString(),
    // Stored HTML uses these filters to mark a value as trusted. They return the value unchanged, because every value
    // is shown as text and every address is checked anyway.
    ...{ trusted: keepUnchanged, unsafe: keepUnchanged, trustUrl: keepUnchanged },
  }),
  ...createFilterEntries(toText, {
    ...{ ...WORDING_FILTERS, ...shorten, getFileName, getFileType, occupantName, resolveEmployee },
    ...{ uppercase: (text: string) => text.toUpperCase(), lowercase: (text: string) => text.toLowerCase() },
    getSubString: (text: string, start: number, end?: number) => text.substring(start, end),
  }),
  ...createFilterEntries(getSafeItems, {
    slice: (list: unknown[], start?: number, end?: number) => list.slice(start, end),
    startFrom: (list: unknown[], start: Amount) => list.slice(Number(start)),
    startsWith: (list: unknown[], prefix: string) => startsWith(list.map(toText), prefix),
    ...{ orderBy, filter, containsRegex },
  }),
  ...createFilterEntries((list) => getSafeItems(list).filter(isRecord), {
    ...{ sumOfValue, arrayOfObjectByKeyValue, objectByKeyValue },
    onlyAssetLogs: (list: { log?: unknown; d_logs?: unknown }[]) => list.filter(({ log, d_logs }) => log && !d_logs),
  }),
])
