// The lists of the cron picker: what their values are called, and the buttons that choose several at once.
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import type { CronKey, CronStyle } from './cronService'

export interface Shortcut {
  label: string
  hint: string
  /** Every nth value, or all but those at these places of the list. */
  n: number | number[]
}

export interface CronList {
  key: CronKey
  label: string
  nameOf: (value: number, style: CronStyle) => string
  shortcuts: Shortcut[]
}

const named = (date: Date, part: Intl.DateTimeFormatOptions) =>
  date.toLocaleDateString(document.documentElement.lang || 'en', part)

export const cronNumeral = (n: number) => n + (((n < 11 || n > 13) && ['', 'st', 'nd', 'rd'][n % 10]) || 'th')

const cronMonthName = (month: number) => named(new Date(2023, month - 1), { month: 'long' })

/** 2023 began on a Sunday. */
const cronDayName = (day: number, style: CronStyle) =>
  named(new Date(2023, 0, style === 'quartz' ? day : day + 1), { weekday: 'long' })

const every = (hint: string) => (n: number) => ({ label: String(n), hint: fill(hint, { count: n }), n })

export const CRON_LISTS: CronList[] = [
  {
    key: 'dayValues',
    label: LANG.CRON_ON_DAYS,
    nameOf: cronDayName,
    shortcuts: [
      { label: 'WD', hint: LANG.WEEKDAYS, n: [0, 6] },
      { label: 'WE', hint: LANG.WEEKENDS, n: [1, 2, 3, 4, 5] },
    ],
  },
  {
    key: 'dayOfMonthValues',
    label: LANG.CRON_ON_DATES,
    nameOf: cronNumeral,
    shortcuts: [2, 3, 5, 7].map(every(LANG.CRON_EVERY_DAYS)),
  },
  {
    key: 'monthValues',
    label: LANG.CRON_OF_MONTHS,
    nameOf: cronMonthName,
    shortcuts: [
      every(LANG.CRON_EVERY_MONTHS)(2),
      { label: 'Q', hint: LANG.CRON_QUARTERLY, n: 3 },
      every(LANG.CRON_EVERY_MONTHS)(4),
      { label: 'H', hint: LANG.CRON_HALF_YEARLY, n: 6 },
    ],
  },
  {
    key: 'hourValues',
    label: LANG.CRON_AT_HOURS,
    nameOf: (hour) => String(hour).padStart(2, '0'),
    shortcuts: [2, 3, 5].map(every(LANG.CRON_EVERY_HOURS)),
  },
]
