import { CONSTANTS } from '@/common/constants'
import { formatDate } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { showDetail } from '@/common/ui/dialogs/details'

export interface SiteEvent {
  title?: string
  venue?: string
  from_date?: string
  end_date?: string
  /** The service uses this spelling. */
  desciption?: string
  remarks?: string
  image?: string | null
}

export const formatEventTime = (time?: string) => formatDate(time, 'dd-MMM-yyyy hh:mm:ss a')

export function showEventDetail(event: SiteEvent) {
  const times = { from_date: formatEventTime(event.from_date), end_date: formatEventTime(event.end_date) }
  return showDetail(LANG.EVENT_DETAIL, { ...event, ...times }, CONSTANTS.EVT_LABEL)
}
