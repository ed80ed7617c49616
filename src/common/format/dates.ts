// Small enough for a first screen. Calendar arithmetic is in calendarDays.ts and billingMonths.ts.

/** A Date, "YYYY-MM-DD", a local "YYYY-MM-DD HH:mm:ss", an ISO text or milliseconds. */
export type When = Date | string | number | null | undefined

const MONTHS = 'January February March April May June July August September October November December'.split(' ')
const DAYS = 'Sunday Monday Tuesday Wednesday Thursday Friday Saturday'.split(' ')
const PLAIN = /^(\d{4}-\d\d-\d\d)(?:[ T](\d\d:\d\d(?::\d\d(?:\.\d+)?)?))?$/

/** Undefined for what is no date, such as the services' "0000-00-00". */
export function toDate(when: When): Date | undefined {
  if (!when) return undefined
  const [, day, time = '00:00'] = (typeof when === 'string' && PLAIN.exec(when)) || []
  const date = new Date(day ? `${day}T${time}` : when)
  return isNaN(date.getTime()) ? undefined : date
}

/** The services stamp records in UTC without saying so. A day without a time stays the same day. */
export function serverTime(when: When): Date | undefined {
  const [, day, time] = (typeof when === 'string' && PLAIN.exec(when)) || []
  return toDate(time ? `${day}T${time}Z` : when)
}

/** In local time, with the usual tokens: YYYY YY MMMM MMM MM DD D dddd ddd HH hh h mm ss A. Empty for no date. */
export function formatDate(when: When, pattern = 'DD-MMM-YYYY'): string {
  const date = toDate(when)
  if (!date) return ''
  const hours = date.getHours()
  const numbers = {
    Y: date.getFullYear(),
    M: date.getMonth() + 1,
    D: date.getDate(),
    H: hours,
    h: hours % 12 || 12,
    m: date.getMinutes(),
    s: date.getSeconds(),
  }
  return pattern.replace(/([YMDHhms])\1*|d{3,4}|A/g, (token, letter?: keyof typeof numbers) => {
    if (token === 'A') return hours < 12 ? 'AM' : 'PM'
    const name = !letter ? DAYS[date.getDay()] : token.startsWith('MMM') && MONTHS[date.getMonth()]
    if (name) return token.length === 3 ? name.slice(0, 3) : name
    const digits = String(numbers[letter!])
    return token === 'YY' ? digits.slice(2) : digits.padStart(token.length, '0')
  })
}

export const today = () => formatDate(new Date(), 'YYYY-MM-DD')

/** The local time as records carry it. */
export const now = () => formatDate(new Date(), 'YYYY-MM-DD HH:mm:ss')

/** Each unit with its seconds, and how many of it are said before the next unit takes over. */
const UNITS = [
  ['second', 1, 45],
  ['minute', 60, 45],
  ['hour', 3600, 22],
  ['day', 86_400, 26],
  ['month', 2_629_800, 11],
  ['year', 31_557_600, Infinity],
] as const

/** "3 hours ago", "in 2 days", in the page's language. Empty for no date. */
export function relativeTime(when: When): string {
  const date = toDate(when)
  if (!date) return ''
  const seconds = (date.getTime() - Date.now()) / 1000
  const [unit, length] = UNITS.find(([, length, most]) => Math.round(Math.abs(seconds) / length) < most)!
  return new Intl.RelativeTimeFormat(document.documentElement.lang || 'en').format(Math.round(seconds / length), unit)
}
