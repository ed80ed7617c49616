import { formatDate } from '@/common/format/dates'

const PATTERNS = { date: 'DD-MMM-YYYY', month: 'MMM-YYYY', 'datetime-local': 'DD-MMM-YYYY HH:mm' }

export type DateInputType = keyof typeof PATTERNS

export const isDateInput = (type = ''): type is DateInputType => Object.hasOwn(PATTERNS, type)

/** How the value of a date input reads everywhere here, whatever the browser's own format. */
export const dateText = (type: DateInputType, value: string | null | undefined) =>
  formatDate(type === 'month' ? value && `${value}-01` : value, PATTERNS[type])
