import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isList, isNoError, Refused, rowsOf, type ApiReply } from '@/common/http/reply'
import { RequestFailed } from '@/common/http/request'
import { LANG } from '@/common/language/texts'
import { reasonsOf } from '@/common/society/reasonsOf'
import { readFacility, type Facility } from './facility'

type Id = number | string

/** These calls refuse with a code. */
const worded = <Data>(reply: ApiReply<Data>): ApiReply<Data> =>
  isNoError(reply) ? reply : { status: 'error', message: reasonsOf(reply).join('\n') }

/** Each read has words of its own for a request that fails. Those of a write stand in its report. */
async function get(path: string, query = {}, unanswered: string = LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN) {
  try {
    return worded(await DataService.getRequest(DataService.afterSocietyId(path), query))
  } catch (error) {
    const isSilent = error instanceof RequestFailed && error.httpStatus !== 401
    throw isSilent ? new Refused(unanswered, { cause: error }) : error
  }
}

const post = async <Data>(path: string, body: object) =>
  worded(await DataService.postRequest<ApiReply<Data>>(DataService.afterSocietyId(path), body))

const withFacilities = (reply: ApiReply) => (isList(reply) ? rowsOf<Facility>(reply).rows.map(readFacility) : reply)

const on = (date?: string) => (date ? at`/${date}` : '')

export const bookingService = {
  facilities: () => get('locations').then(withFacilities),
  facility: (id: Id) => get(at`${id}/location`, {}, LANG.UNAVIALABLE_PLEASE_TRY_AGAIN).then(withFacilities),
  addFacility: (body: object) => post('addLocation', body),
  // Despite its name, this path changes a facility.
  editFacility: (body: object) => post('editBooking', body),
  deleteFacility: (location_id: Id) => post('deleteLocation', { location_id }),

  bookingsOfFacility: (id: Id, date?: string) => get(at`${id}/bookings` + on(date)),
  bookingsOfUser: (id: Id, date?: string) => get(at`${id}/userbookings` + on(date)),
  checkPeriod: (id: Id, period: { from: string; to: string }) => get(at`${id}/bookedslots`, period),
  book: (user: Id, body: object) => post(at`${user}/bookLocation`, body),
  cancel: (id: Id, body: object) => post<{ message?: string }>(at`${id}/cancelBooking`, body),
}
