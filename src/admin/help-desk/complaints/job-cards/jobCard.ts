import type { Complaint } from '@/common/complaints/complaintRecord'
import { getYMD, subtractnoofdays } from '@/common/format/calendarDays'
import { formatDate, today } from '@/common/format/dates'
import type { Amount } from '@/common/format/money'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { isSet } from '@/common/society/records'
import type { Check } from '@/common/ui/inputs/checks'

/** One visit of a staff member to a complaint. Its times are local, as they were typed. */
export interface JobCard {
  doc_id: string | number
  com_no?: string | null
  staff_name?: string | null
  start_time?: string | null
  /** None while the card is open. */
  end_time?: string | null
  action_taken?: string | null
  labour_hour?: Amount
  charge?: Amount
  tax?: Amount
  total_amount?: Amount
}

export interface JobCards {
  cards?: JobCard[] | null
  /** The percentage that applies to charges. */
  tax?: Amount
}

/** When the work of a new card begins. */
export interface Start {
  date: string
  time: string
}

export const getJobCards = (complaintId: number) => DataService.getRequest<JobCards>(at`getJobCards/${complaintId}`)

/** A society's setting says whether a closed complaint's cards may still be written. */
export const takesJobCards = ({ status }: Complaint) =>
  status !== 'Closed' || isSet(globalCons.societyConfigurations?.closed_com_job_card)

export const initJobCard = (): Start => ({ date: today(), time: formatDate(new Date(), 'HH:mm') })

export const withSeconds = (time: string) => (time.length === 5 ? `${time}:00` : time)

export const startChecks = ({ date, time }: Start): Check[] => [
  [!date || !time, LANG.PLEASE_SELECT_DATE_AND_TIME_BOTH, date ? 'time' : 'date'],
  [
    date > today() || date < getYMD(subtractnoofdays(today(), 6)),
    LANG.YOU_CAN_SELECT_ONLY_PREVOIUS_7_DATES_FROM_CURRENT_DATE_BUT_CANT_FUTURE_DATE,
    'date',
  ],
]

/** The service reads the time with its colons as they are. */
export const generateJobCard = (complaintId: number, { date, time }: Start) =>
  DataService.getRequest(at`generateJobCard/${complaintId}/${date}/${withSeconds(time)}`.replaceAll('%3A', ':'))
