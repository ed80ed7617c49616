// The requests of the sign-up pages. The pages are deployed separately and are not part of this package. They also show
// the error messages, so the functions here don't.
import { encodedPath } from '@/common/http/address'
import type { ApiReply } from '@/common/http/reply'
import { request, type Method } from '@/common/http/request'
import { getSessionQuery } from '@/common/http/sessionQuery'
import { getSignedInUser } from '@/common/session/session'
import { settings } from '@/common/settings'

const createJsonRequest = (method: Method) => (url: string, body?: object) =>
  request<ApiReply>(method, url, { body, headers: { 'Content-Type': 'application/json' } })

export const HttpService = {
  get: (url: string) => createJsonRequest('GET')(url),
  post: createJsonRequest('POST'),
  put: createJsonRequest('PUT'),
  delete: createJsonRequest('DELETE'),
  postFormData: (url: string, body: FormData) => request<ApiReply>('POST', url, { body }),
}

export const DataService = {
  postMethod: (path: string, data: object) => HttpService.post(settings.SERVER_URL + path, data),
}

export const UserSrvc = {
  changePassword: async (item: object) =>
    request<ApiReply>('POST', `${settings.SERVER_URL}v1/changePassword`, {
      query: getSessionQuery(getSignedInUser()),
      body: item,
    }),
}

export const SignUpService = {
  CONST: { SUCCESS: 'success', ERROR: 'error' } as const,

  generateOtp: (item: object) => DataService.postMethod('generateotp', item),
  verifyOtp: (item: object) => DataService.postMethod('validateotp', item),
  facilityAdd: (token: string, item: object) =>
    DataService.postMethod(encodedPath`registerfacility?token=${token}`, item),

  isEmailAlreadyExist: (email: string) =>
    HttpService.get(settings.SERVER_URL + encodedPath`isemailregistered?email=${email}`),
  registerDemoSociety: (data: object) => DataService.postMethod('registerDemoSociety', data),
  addTeam: (data: object) => DataService.postMethod('addteam', data),
  addZohoLead: (data: object) => HttpService.post(`${settings.EXTERNAL_SERVER_URL}v1/addlead`, data),
}
