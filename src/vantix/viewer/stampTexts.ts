import { formatDate, parseServerTime, type DateValue } from '@/common/format/dates'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { resolveEmployee } from '../frame/display'

/** How the viewers write a day with its time. */
export const LONG_TIME = 'MMMM DD, YYYY, hh:mm A'

export const formatLongServerTime = (stamp: DateValue) => formatDate(parseServerTime(stamp), LONG_TIME)

/** "… by Ravi Kumar", or the time alone where nobody is named. */
export function formatTimeAndAuthor(time: DateValue, who?: number | string): string {
  const [when, name] = [formatDate(time, LONG_TIME), resolveEmployee(who)]
  return when && name ? fill(LANG.WHEN_BY_WHOM, { when, name }) : when
}
