// Small enough for a first screen. Calendar arithmetic is in calendarDays.ts and billingMonths.ts.

/** A Date, "YYYY-MM-DD", a local "YYYY-MM-DD HH:mm:ss", an ISO text or milliseconds. */
export type DateValue = Date | string | number | null | undefined

const MONTHS = 'January February March April May June July August September October November December'.split(' ')
const DAYS = 'Sunday Monday Tuesday Wednesday Thursday Friday Saturday'.split(' ')
const LOCAL_DATE_TIME = /^(\d{4}-\d\d-\d\d)(?:[ T](\d\d:\d\d(?::\d\d(?:\.\d+)?)?))?$/

/** Undefined for what is no date, such as the services' "0000-00-00". */
export function toDate(when: DateValue): Date | undefined {
  if (!when) return undefined
  const [, day, time = '00:00'] = (typeof when === 'string' && LOCAL_DATE_TIME.exec(when)) || []
  const date = new Date(day ? `${day}T${time}` : when)
  return isNaN(date.getTime()) ? undefined : date
}

/** The services stamp records in UTC without saying so. A day without a time stays the same day. */
export function parseServerTime(when: DateValue): Date | undefined {
  const [, day, time] = (typeof when === 'string' && LOCAL_DATE_TIME.exec(when)) || []
  return toDate(time ? `${day}T${time}Z` : when)
}

const padToTwo = (number: number) => String(number).padStart(2, '0')

/** Patterns come in two notations, "DD-MM-YYYY A" and "dd-MM-yyyy a". They agree on all other tokens. */
function getDateTokens(date: Date): Record<string, string | number | undefined> {
  const [YYYY, M, D, H] = [date.getFullYear(), date.getMonth() + 1, date.getDate(), date.getHours()]
  const [h, m, s] = [H % 12 || 12, date.getMinutes(), date.getSeconds()]
  const [MMMM, dddd, A] = [MONTHS[M - 1]!, DAYS[date.getDay()]!, H < 12 ? 'AM' : 'PM']
  const [YY, DD, ddd] = [padToTwo(YYYY % 100), padToTwo(D), dddd.slice(0, 3)]
  return {
    ...{ YYYY, YY, D, DD, dddd, ddd, A },
    ...{ yyyy: YYYY, yy: YY, d: D, dd: DD, EEEE: dddd, EEE: ddd, a: A },
    ...{
      M,
      MM: padToTwo(M),
      MMM: MMMM.slice(0, 3),
      MMMM,
      H,
      HH: padToTwo(H),
      h,
      hh: padToTwo(h),
      m,
      mm: padToTwo(m),
      s,
      ss: padToTwo(s),
    },
  }
}

/** In local time; empty for no date. Words stand in [brackets] or 'quotes', and any other letter is an error. */
export function formatDate(when: DateValue, pattern = 'DD-MMM-YYYY'): string {
  const date = toDate(when)
  // Without a date the pattern is still checked, so that a wrong one fails at once.
  const tokens = getDateTokens(date ?? new Date())
  const text = pattern.replace(/\[.*?]|'.*?'|([a-zA-Z])\1*/g, (token, letter?: string) => {
    const value = letter ? tokens[token] : token.slice(1, -1)
    if (value === undefined) throw new Error(`The date pattern "${pattern}" has the unknown token "${token}".`)
    return String(value)
  })
  return date ? text : ''
}

/** A day with its time, as lists and records show it. */
export const formatDateTime = (when: DateValue) => formatDate(when, 'DD-MMM-YYYY HH:mm')

const INPUT_PATTERNS = { date: 'DD-MMM-YYYY', month: 'MMM-YYYY', 'datetime-local': 'DD-MMM-YYYY HH:mm' }

export type DateInputType = keyof typeof INPUT_PATTERNS

export const isDateInput = (type = ''): type is DateInputType => Object.hasOwn(INPUT_PATTERNS, type)

/** How the value of a date input reads everywhere here, whatever the browser's own format. */
export const formatInputDate = (type: DateInputType, value: string | null | undefined) =>
  formatDate(type === 'month' ? value && `${value}-01` : value, INPUT_PATTERNS[type])

/** The same for a service's stamp. */
export const formatServerTime = (stamp: DateValue) => formatDateTime(parseServerTime(stamp))

/** The local day on which a service's stamp falls. */
export const formatServerDate = (stamp: DateValue) => formatDate(parseServerTime(stamp))

export const today = () => formatDate(new Date(), 'YYYY-MM-DD')

/** The local time as records carry it. */
export const currentTimestamp = () => formatDate(new Date(), 'YYYY-MM-DD HH:mm:ss')

/** The same for any time, without its seconds. */
export const formatToMinute = (when: DateValue) => formatDate(when, 'YYYY-MM-DD HH:mm:00')

/** Each unit with its seconds, and how many of it are said before the next unit takes over. */
const TIME_UNITS = [
  ['second', 1, 45],
  ['minute', 60, 45],
  ['hour', 3600, 22],
  ['day', 86_400, 26],
  ['month', 2_629_800, 11],
  ['year', 31_557_600, Infinity],
] as const

/** "3 hours ago", "in 2 days", in the page's language. Empty for no date. */
export function formatRelativeTime(when: DateValue): string {
  const date = toDate(when)
  if (!date) return ''
  const seconds = (date.getTime() - Date.now()) / 1000
  const [unit, length] = TIME_UNITS.find(([, length, most]) => Math.round(Math.abs(seconds) / length) < most)!
  return new Intl.RelativeTimeFormat(document.documentElement.lang || 'en').format(Math.round(seconds / length), unit)
}
