import { ref } from 'vue'
import { formatDate, formatRelativeTime, toDate, today } from '@/common/format/dates'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { onNewDay } from '@/common/screen/onNewDay'

type Due = string | null | undefined

const isDayOnly = (due: Due) => String(due).length <= 'YYYY-MM-DD'.length

export const dueDate = (due: Due) => formatDate(due, isDayOnly(due) ? 'D MMM' : 'D MMM, h:mm A')

/** A list may stay open overnight. */
const newDays = ref(0)
onNewDay(() => newDays.value++)

/** "Due in 3 days". A day counts in whole days: what is due today was not due "10 hours ago". */
export function dueFromNow(due: Due): string {
  void newDays.value
  const date = toDate(due)
  if (!date) return LANG.CANT_EVALUATE
  if (!isDayOnly(due)) return fill(LANG.DUE_WHEN, { when: formatRelativeTime(date) })
  // Our own texts, since `Intl.RelativeTimeFormat` has no Khmer and costs a slow phone a tenth of a second.
  const days = Math.round((Number(date) - Number(toDate(today()))) / 86_400_000)
  const near = [LANG.DUE_YESTERDAY, LANG.DUE_TODAY, LANG.DUE_TOMORROW][days + 1]
  return near ?? fill(days > 0 ? LANG.DUE_IN_DAYS : LANG.DUE_DAYS_AGO, { days: Math.abs(days) })
}

/** "Teams : Electrical and 2 more". Empty for nobody. */
export function firstAndMore(text: string, [name, ...others]: string[]): string {
  if (!name) return ''
  return fill(text, { names: others.length ? fill(LANG.NAME_AND_MORE, { name, count: others.length }) : name })
}
