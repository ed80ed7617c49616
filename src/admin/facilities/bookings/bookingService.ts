import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, isNoError, RefusedError, parseListReply, type ApiReply } from '@/common/http/reply'
import { RequestFailedError } from '@/common/http/request'
import { LANG } from '@/common/language/texts'
import { getRefusalReasons } from '@/common/society/reasonsOf'
import { readFacility, type Facility } from './facility'

type Id = number | string

/** These calls refuse with a code. */
const worded = <Data>(reply: ApiReply<Data>): ApiReply<Data> =>
  isNoError(reply) ? reply : { status: 'error', message: getRefusalReasons(reply).join('\n') }

/** Each read has words of its own for a request that fails. Those of a write stand in its report. */
async function get(path: string, query = {}, unanswered: string = LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN) {
  try {
    return worded(await DataService.getRequest(DataService.societyIdPath(path), query))
  } catch (error) {
    const isSilent = error instanceof RequestFailedError && error.httpStatus !== 401
    throw isSilent ? new RefusedError(unanswered, { cause: error }) : error
  }
}

const post = async <Data>(path: string, body: object) =>
  worded(await DataService.postRequest<ApiReply<Data>>(DataService.societyIdPath(path), body))

const withFacilities = (reply: ApiReply) =>
  containsList(reply) ? parseListReply<Facility>(reply).rows.map(readFacility) : reply

const on = (date?: string) => (date ? encodedPath`/${date}` : '')

export const bookingService = {
  facilities: () => get('locations').then(withFacilities),
  facility: (id: Id) => get(encodedPath`${id}/location`, {}, LANG.UNAVIALABLE_PLEASE_TRY_AGAIN).then(withFacilities),
  addFacility: (body: object) => post('addLocation', body),
  // Despite its name, this path changes a facility.
  editFacility: (body: object) => post('editBooking', body),
  deleteFacility: (location_id: Id) => post('deleteLocation', { location_id }),

  bookingsOfFacility: (id: Id, date?: string) => get(encodedPath`${id}/bookings` + on(date)),
  bookingsOfUser: (id: Id, date?: string) => get(encodedPath`${id}/userbookings` + on(date)),
  checkPeriod: (id: Id, period: { from: string; to: string }) => get(encodedPath`${id}/bookedslots`, period),
  book: (user: Id, body: object) => post(encodedPath`${user}/bookLocation`, body),
  cancel: (id: Id, body: object) => post<{ message?: string }>(encodedPath`${id}/cancelBooking`, body),
}
