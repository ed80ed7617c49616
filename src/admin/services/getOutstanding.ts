import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'

/** What one user owes, on all bill plans or on one. `cache` 0 has the service work it out afresh. */
export const getOutstanding = <T = ApiReply>(userId: number | string, cache?: number, billType?: number | string) =>
  DataService.getRequest<T>(encodedPath`getOutstandingBalance/${userId}`, { cache, billType })
