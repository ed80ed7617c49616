import { CONSTANTS } from '@/common/constants'
import { formatDate } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { showDetail } from '@/common/ui/dialogs/details'

export interface SiteEvent {
  title?: string
  venue?: string
  from_date?: string
  end_date?: string
  /** So the service spells it. */
  desciption?: string
  remarks?: string
  image?: string | null
}

export const eventTime = (when?: string) => formatDate(when, 'dd-MMM-yyyy hh:mm:ss a')

export function showEventDetail(event: SiteEvent) {
  const times = { from_date: eventTime(event.from_date), end_date: eventTime(event.end_date) }
  return showDetail(LANG.EVENT_DETAIL, { ...event, ...times }, CONSTANTS.EVT_LABEL)
}
