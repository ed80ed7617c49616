import { DataService } from '@/common/http/DataService'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { appCache } from '@/common/society/appCache'
import type { BillCycle } from './BillService'

const KEPT = 'BillingCycleService'

async function load(): Promise<ApiReply<BillCycle[]> | undefined> {
  const reply = await DataService.getRequest<ApiReply<BillCycle[]>>('getBillingCycle')
  return isSuccess(reply) ? reply : undefined
}

const change = (path: string, cycle: object) =>
  DataService.postRequest(path, cycle).finally(() => appCache.remove(KEPT))

export const BillingCycleService = {
  /** Loaded once, and again after a change. Undefined when refused. */
  getBillingCycle: () => appCache.once(KEPT, load),
  addBillCycle: (cycle: object) => change('addBillingCycle', cycle),
  updateBillCycle: (cycle: object) => change('updateBillingCycle', cycle),
}
