import { formatDate, relativeTime, toDate, today } from '@/common/format/dates'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'

// Making one costs a slow phone a tenth of a second, which is best spent while the list is still on its way.
const inWords = new Intl.RelativeTimeFormat(document.documentElement.lang || 'en', { numeric: 'auto' })

const isDayOnly = (due: string) => due.length <= 'YYYY-MM-DD'.length

export const dueDate = (due = '') => formatDate(due, isDayOnly(due) ? 'D MMM' : 'D MMM, h:mm A')

/** "Due in 3 days". A day counts in whole days: what is due today was not due "10 hours ago". */
export function dueFromNow(due = ''): string {
  const date = toDate(due)
  if (!date) return LANG.CANT_EVALUATE
  const days = Math.round((Number(date) - Number(toDate(today()))) / 86_400_000)
  const when = isDayOnly(due) && Math.abs(days) < 26 ? inWords.format(days, 'day') : relativeTime(date)
  return fill(LANG.DUE_WHEN, { when })
}

/** "Teams : Electrical and 2 more". Empty for nobody. */
export function firstAndMore(text: string, [name, ...others]: string[]): string {
  if (!name) return ''
  return fill(text, { names: others.length ? fill(LANG.NAME_AND_MORE, { name, count: others.length }) : name })
}
