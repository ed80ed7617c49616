import { formatDate, relativeTime, toDate, today } from '@/common/format/dates'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'

const isDayOnly = (due: string) => due.length <= 'YYYY-MM-DD'.length

export const dueDate = (due = '') => formatDate(due, isDayOnly(due) ? 'D MMM' : 'D MMM, h:mm A')

/** A day counts in whole days: what is due today is not "10 hours ago". */
export function dueFromNow(due = ''): string {
  const date = toDate(due)
  if (!date) return LANG.CANT_EVALUATE
  const days = Math.round((Number(date) - Number(toDate(today()))) / 86_400_000)
  if (!isDayOnly(due) || Math.abs(days) > 25) return relativeTime(date)
  return new Intl.RelativeTimeFormat(document.documentElement.lang || 'en', { numeric: 'auto' }).format(days, 'day')
}

/** "Teams : Electrical and 2 more". Empty for nobody. */
export function firstAndMore(text: string, [name, ...others]: string[]): string {
  if (!name) return ''
  return fill(text, { names: others.length ? fill(LANG.NAME_AND_MORE, { name, count: others.length }) : name })
}
