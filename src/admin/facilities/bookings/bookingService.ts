import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, hasNoError, UserFacingError, parseListReply, type ApiReply } from '@/common/http/reply'
import { RequestFailedError } from '@/common/http/request'
import { LANG } from '@/common/language/texts'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { parseFacility, type Facility } from './facility'

type Id = number | string

/** If the service refuses, its reply contains an error code. This replaces the code with a message. */
const replaceErrorCode = <Data>(reply: ApiReply<Data>): ApiReply<Data> =>
  hasNoError(reply) ? reply : { status: 'error', message: getRefusalReasons(reply).join('\n') }

/**
 * Sends a GET request. If it fails, the person sees `failureText`. For POST requests, pass this text to `sendWrite`.
 */
async function getWithErrorText(
  path: string,
  query = {},
  failureText: string = LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN,
) {
  try {
    return replaceErrorCode(await DataService.getRequest(DataService.societyIdPath(path), query))
  } catch (error) {
    const isFailedRequest = error instanceof RequestFailedError && error.httpStatus !== 401
    throw isFailedRequest ? new UserFacingError(failureText, { cause: error }) : error
  }
}

const postWithErrorText = async <Data>(path: string, body: object) =>
  replaceErrorCode(await DataService.postRequest<ApiReply<Data>>(DataService.societyIdPath(path), body))

const parseFacilities = (reply: ApiReply) =>
  containsList(reply) ? parseListReply<Facility>(reply).rows.map(parseFacility) : reply

const getDatePath = (date?: string) => (date ? encodedPath`/${date}` : '')

export const bookingService = {
  loadFacilities: () => getWithErrorText('locations').then(parseFacilities),
  loadFacility: (id: Id) =>
    getWithErrorText(encodedPath`${id}/location`, {}, LANG.UNAVIALABLE_PLEASE_TRY_AGAIN).then(parseFacilities),
  addFacility: (body: object) => postWithErrorText('addLocation', body),
  // Despite its name, this path changes a facility.
  updateFacility: (body: object) => postWithErrorText('editBooking', body),
  deleteFacility: (location_id: Id) => postWithErrorText('deleteLocation', { location_id }),

  loadFacilityBookings: (id: Id, date?: string) => getWithErrorText(encodedPath`${id}/bookings` + getDatePath(date)),
  loadUserBookings: (id: Id, date?: string) => getWithErrorText(encodedPath`${id}/userbookings` + getDatePath(date)),
  checkPeriodIsFree: (id: Id, period: { from: string; to: string }) =>
    getWithErrorText(encodedPath`${id}/bookedslots`, period),
  bookFacility: (user: Id, body: object) => postWithErrorText(encodedPath`${user}/bookLocation`, body),
  cancelBooking: (id: Id, body: object) =>
    postWithErrorText<{ message?: string }>(encodedPath`${id}/cancelBooking`, body),
}
