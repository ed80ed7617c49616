import { formatDate, parseServerTime, type DateValue } from '@/common/format/dates'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { resolveEmployee } from '../frame/display'

export const LONG_TIME = 'MMMM DD, YYYY, hh:mm A'

export const formatLongServerTime = (stamp: DateValue) => formatDate(parseServerTime(stamp), LONG_TIME)

export function formatTimeAndAuthor(time: DateValue, userId?: number | string): string {
  const [when, name] = [formatDate(time, LONG_TIME), resolveEmployee(userId)]
  return when && name ? insertValues(LANG.WHEN_BY_WHOM, { when, name }) : when
}
