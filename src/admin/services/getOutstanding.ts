import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'

/** What a user owes on all bill plans, or on one. With `cache` 0, the service calculates the amount again. */
export const getOutstanding = <T = ApiReply>(userId: number | string, cache?: number, billType?: number | string) =>
  DataService.getRequest<T>(encodedPath`getOutstandingBalance/${userId}`, { cache, billType })
