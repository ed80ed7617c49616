import { getFileName, getFileType } from '../files/fileNames'
import { changeNumToWords, getPaiseToWords } from '../format/amountInWords'
import { fullmonthyear, getDateByMonthYear, getDaysOfMonth, monthyear } from '../format/billingMonths'
import { addnoofdays, formatTime, nextMonthEndDate, schedToDay, subtractnoofdays } from '../format/calendarDays'
import { formatDate, formatRelativeTime, toDate, type DateValue } from '../format/dates'
import { arrayOfObjectByKeyValue, objectByKeyValue, sumOfValue } from '../format/lookupMaps'
import { formatMoney, type Amount } from '../format/money'
import { num, positive, returnEvenOrder, stringToFloat } from '../format/numbers'
import { trueFalse, yesNo } from '../format/sentOrNot'
import * as shorten from '../format/shorten'
import * as wording from '../format/wording'
import { occupantName, resolveEmployee } from '../society/userNames'
import { containsRegex, filter, orderBy } from './listFilters'
import { isRecord, itemsOf, toText } from './values'

type Filter = (value: never, ...given: never[]) => unknown

const NAMED_PATTERNS: Record<string, string> = {
  medium: 'MMM d, yyyy h:mm:ss a',
  short: 'M/d/yy h:mm a',
  fullDate: 'EEEE, MMMM d, yyyy',
  longDate: 'MMMM d, yyyy',
  mediumDate: 'MMM d, yyyy',
  shortDate: 'M/d/yy',
  mediumTime: 'h:mm:ss a',
  shortTime: 'h:mm a',
}

/** What is no date is shown as it came. */
function date(value: DateValue, pattern = 'mediumDate') {
  const when = typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : value
  return toDate(when) ? formatDate(when, (NAMED_PATTERNS[pattern] ?? pattern).replace(/\by\b/g, 'yyyy')) : value
}

/** Without a number of decimals, as many as it has, up to three. */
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

/** The first so many; with a negative limit, the last. */
function limitTo(value: unknown, limit: Amount, begin: Amount = 0) {
  const whole = Array.isArray(value) ? value : toText(value)
  const [count, start] = [num(limit), num(begin)]
  if (Number.isNaN(count)) return whole
  return count < 0 ? whole.slice(0, start || undefined).slice(count) : whole.slice(start).slice(0, count)
}

/** The filters of a group, each given its value in the form that it expects. */
const taking = (prepare: (value: unknown) => unknown, filters: Record<string, Filter>) =>
  Object.entries(filters).map(([name, filter]) => {
    const run = (value: unknown, given: unknown[]) => filter(prepare(value) as never, ...(given as never[]))
    return [name, run] as const
  })

const asItIs = (value: unknown) => value
const { toCamel: _toCamel, titlecase: _titlecase, startsWith, ...OF_WORDS } = wording

export const FILTERS = new Map([
  ...taking(asItIs, {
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
    // These do nothing: a value is always shown as text, and an address always tested.
    ...{ trusted: asItIs, unsafe: asItIs, trustUrl: asItIs },
  }),
  ...taking(toText, {
    ...{ ...OF_WORDS, ...shorten, getFileName, getFileType, occupantName, resolveEmployee },
    ...{ uppercase: (text: string) => text.toUpperCase(), lowercase: (text: string) => text.toLowerCase() },
    getSubString: (text: string, start: number, end?: number) => text.substring(start, end),
  }),
  ...taking(itemsOf, {
    slice: (list: unknown[], start?: number, end?: number) => list.slice(start, end),
    startFrom: (list: unknown[], start: Amount) => list.slice(Number(start)),
    startsWith: (list: unknown[], prefix: string) => startsWith(list.map(toText), prefix),
    ...{ orderBy, filter, containsRegex },
  }),
  ...taking((list) => itemsOf(list).filter(isRecord), {
    ...{ sumOfValue, arrayOfObjectByKeyValue, objectByKeyValue },
    onlyAssetLogs: (list: { log?: unknown; d_logs?: unknown }[]) => list.filter(({ log, d_logs }) => log && !d_logs),
  }),
])
