import { getYMD, subtractnoofdays } from '@/common/format/calendarDays'
import { formatDate, today } from '@/common/format/dates'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'

/** When the work begins, for example "2026-03-05" and "10:30". */
export interface JobCardStart {
  date: string
  time: string
}

export const initJobCard = (): JobCardStart => ({ date: today(), time: formatDate(new Date(), 'HH:mm') })

export const withSeconds = (time: string) => (time.length === 5 ? `${time}:00` : time)

export const createStartChecks = ({ date, time }: JobCardStart): Check[] => [
  [!date || !time, LANG.PLEASE_SELECT_DATE_AND_TIME_BOTH, date ? 'time' : 'date'],
  [
    date > today() || date < getYMD(subtractnoofdays(today(), 6)),
    LANG.YOU_CAN_SELECT_ONLY_PREVOIUS_7_DATES_FROM_CURRENT_DATE_BUT_CANT_FUTURE_DATE,
    'date',
  ],
]

/** The service expects the colons of the time unencoded. */
export const generateJobCard = (complaintId: number, { date, time }: JobCardStart) =>
  DataService.getRequest(
    encodedPath`generateJobCard/${complaintId}/${date}/${withSeconds(time)}`.replaceAll('%3A', ':'),
  )
