import { ref } from 'vue'
import { formatDate, formatRelativeTime, toDate, today } from '@/common/format/dates'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { onNewDay } from '@/common/screen/onNewDay'

type DueDate = string | null | undefined

const hasNoTime = (due: DueDate) => String(due).length <= 'YYYY-MM-DD'.length

export const formatDueDate = (due: DueDate) => formatDate(due, hasNoTime(due) ? 'D MMM' : 'D MMM, h:mm A')

/** Changes at midnight, so that lists which are open overnight update their due dates. */
const dayChangeCount = ref(0)
onNewDay(() => dayChangeCount.value++)

/**
 * Returns a text such as "Due in 3 days". A date without a time is compared by whole days, so that a work order that is
 * due today isn't "10 hours ago".
 */
export function describeDueDate(due: DueDate): string {
  void dayChangeCount.value
  const date = toDate(due)
  if (!date) return LANG.CANT_EVALUATE
  if (!hasNoTime(due)) return insertValues(LANG.DUE_WHEN, { when: formatRelativeTime(date) })
  // Doesn't use `Intl.RelativeTimeFormat`, because it has no Khmer texts and takes 0.1 seconds on a slow phone.
  const days = Math.round((Number(date) - Number(toDate(today()))) / 86_400_000)
  const nearDayText = [LANG.DUE_YESTERDAY, LANG.DUE_TODAY, LANG.DUE_TOMORROW][days + 1]
  return nearDayText ?? insertValues(days > 0 ? LANG.DUE_IN_DAYS : LANG.DUE_DAYS_AGO, { days: Math.abs(days) })
}

/** Returns a text such as "Teams : Electrical and 2 more", or an empty text if there are no names. */
export function summarizeNames(template: string, [firstName, ...otherNames]: string[]): string {
  if (!firstName) return ''
  return insertValues(template, {
    names: otherNames.length
      ? insertValues(LANG.NAME_AND_MORE, { name: firstName, count: otherNames.length })
      : firstName,
  })
}
