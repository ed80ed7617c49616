// The lists from which a person chooses the weekdays, dates, months and hours of a schedule.
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import type { CronKey, CronStyle } from './cronService'

export interface Shortcut {
  label: string
  hint: string
  /** A number chooses every nth value. A list contains the indexes of the values that are not chosen. */
  stepOrExcludedIndexes: number | number[]
}

export interface CronList {
  key: CronKey
  label: string
  getValueName: (value: number, style: CronStyle) => string
  shortcuts: Shortcut[]
}

const formatDatePart = (date: Date, part: Intl.DateTimeFormatOptions) =>
  date.toLocaleDateString(document.documentElement.lang || 'en', part)

export const cronNumeral = (n: number) => n + (((n < 11 || n > 13) && ['', 'st', 'nd', 'rd'][n % 10]) || 'th')

const cronMonthName = (month: number) => formatDatePart(new Date(2023, month - 1), { month: 'long' })

/** Uses January 2023, because it began on a Sunday. */
const cronDayName = (day: number, style: CronStyle) =>
  formatDatePart(new Date(2023, 0, style === 'quartz' ? day : day + 1), { weekday: 'long' })

const createStepShortcutFactory = (hint: string) => (n: number) => ({
  label: String(n),
  hint: insertValues(hint, { count: n }),
  stepOrExcludedIndexes: n,
})

export const CRON_LISTS: CronList[] = [
  {
    key: 'dayValues',
    label: LANG.CRON_ON_DAYS,
    getValueName: cronDayName,
    shortcuts: [
      { label: 'WD', hint: LANG.WEEKDAYS, stepOrExcludedIndexes: [0, 6] },
      { label: 'WE', hint: LANG.WEEKENDS, stepOrExcludedIndexes: [1, 2, 3, 4, 5] },
    ],
  },
  {
    key: 'dayOfMonthValues',
    label: LANG.CRON_ON_DATES,
    getValueName: cronNumeral,
    shortcuts: [2, 3, 5, 7].map(createStepShortcutFactory(LANG.CRON_EVERY_DAYS)),
  },
  {
    key: 'monthValues',
    label: LANG.CRON_OF_MONTHS,
    getValueName: cronMonthName,
    shortcuts: [
      createStepShortcutFactory(LANG.CRON_EVERY_MONTHS)(2),
      { label: 'Q', hint: LANG.CRON_QUARTERLY, stepOrExcludedIndexes: 3 },
      createStepShortcutFactory(LANG.CRON_EVERY_MONTHS)(4),
      { label: 'H', hint: LANG.CRON_HALF_YEARLY, stepOrExcludedIndexes: 6 },
    ],
  },
  {
    key: 'hourValues',
    label: LANG.CRON_AT_HOURS,
    getValueName: (hour) => String(hour).padStart(2, '0'),
    shortcuts: [2, 3, 5].map(createStepShortcutFactory(LANG.CRON_EVERY_HOURS)),
  },
]
