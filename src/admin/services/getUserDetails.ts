import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'

/** A user's whole record. The reply is the record itself, without `status` and `data`. */
export const getUserDetails = <User>(id: number | string) =>
  DataService.getRequest<User>(encodedPath`userDetailsById/${id}`)
