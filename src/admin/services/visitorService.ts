import type { Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'

const { societyPath } = DataService

/** Requests to the visitor service. `path` is relative to the user's society. */
export const visitorService = {
  get: <T = ApiReply>(path: string, query?: Query) => DataService.getVMSRequest<T>(societyPath(path), query),
  post: <T = ApiReply>(path: string, body?: object) => DataService.postVMSRequest<T>(societyPath(path), body),
  put: (path: string, body: object) => DataService.putVMSRequest(societyPath(path), body),
  delete: (path: string, query: Query) => DataService.deleteVMSRequest(societyPath(path), query),
}
