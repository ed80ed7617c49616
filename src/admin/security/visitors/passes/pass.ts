import { getYMD } from '@/common/format/calendarDays'
import { formatDate, formatDateTime, toDate, today } from '@/common/format/dates'
import { parseListOrSingleValue } from '@/common/format/parseJson'
import { LANG } from '@/common/language/texts'
import type { SessionRecord } from '@/common/session/sessionRecord'
import type { Flag, Society } from '@/common/society/records'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

/**
 * A visitor, as the service sends the record. It has more fields than these. All of them are sent back when a pass is
 * saved.
 */
export interface Visitor {
  id?: number
  name?: string | null
  mobile?: string | number | null
  address?: string | null
  image?: string | null
  block?: Flag
}

export interface Pass extends Visitor {
  id: number
  /** In the resident's local time. */
  date_time?: string | null
  purpose?: string | null
  /** Only for a recurring pass: the numbers of the weekdays, as JSON text. */
  valid_days?: string | null
}

export type PassForm = ReturnType<typeof createPassForm>

/** The index of each day is its number in `valid_days`. */
export const DAY_NAMES = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat']

const getRecurringDays = (pass?: Pass) =>
  [...DAY_NAMES.keys()].filter((day) => String(parseListOrSingleValue(pass?.valid_days)).includes(String(day)))

export const createPassForm = (pass?: Pass) => ({
  mobile: String(pass?.mobile ?? ''),
  name: pass?.name ?? '',
  date: getYMD(pass?.date_time) || today(),
  time: formatDate(pass?.date_time, 'HH:mm'),
  purpose: pass?.purpose ?? '',
  address: pass?.address ?? '',
  isRecurring: getRecurringDays(pass).length > 0,
  days: getRecurringDays(pass),
})

/** The service creates the SMS for the visitor from `dataSms`. */
export function createPassBody({ isRecurring, days, ...form }: PassForm, resident: SessionRecord, society?: Society) {
  const { name, date, time } = form
  const societyName = society?.name ?? resident.society_name
  const link = society?.data.location_link
  return {
    ...form,
    date: toDate(date)!.toISOString(),
    date_time: `${date} ${time}:00`,
    valid_days: isRecurring ? JSON.stringify(days.toSorted().map(String)) : null,
    residentId: resident.id,
    status: 0,
    message: `Dear ${name},You have been invited by ${resident.name} at ${societyName} [Flat number : ${resident.flat_no}] on Date: ${date} and Time: ${time} `,
    dataSms: {
      _visitor_: name,
      _resident_: resident.name,
      _society_: societyName,
      _flat_: resident.flat_no,
      _date_: date,
      _time_: time,
      _location_: link ? ` Please find the location on ${link}` : '',
      _address_: society?.address ? `-${society.address}` : '',
    },
  }
}

export const createCancellationBody = (pass: Pass, resident: SessionRecord) => ({
  id: pass.id,
  dataSms: { _visitor_: pass.name, _resident_: resident.name, _flat_: resident.flat_no, _datetime_: pass.date_time },
})

const getRecurringDayNames = (pass: Pass) => getRecurringDays(pass).map((day) => DAY_NAMES[day])

export const PASS_COLUMNS: Column<Pass>[] = [
  { key: 'name', label: LANG.VISITOR_NAME },
  { key: 'mobile', label: LANG.MOBILE },
  { key: 'purpose', label: LANG.PURPOSE },
  dateColumn('date_time', LANG.INVITATION_TIME, formatDateTime),
  { key: 'valid_days', label: LANG.RECURRING_DAYS, text: (pass) => getRecurringDayNames(pass).join(', ') },
]
