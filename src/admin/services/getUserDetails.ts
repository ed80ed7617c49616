import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'

/** A user's whole record, which comes bare. The caller says which of its fields it reads. */
export const getUserDetails = <User>(id: number | string) =>
  DataService.getRequest<User>(encodedPath`userDetailsById/${id}`)
