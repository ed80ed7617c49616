import { DataService } from '@/common/http/DataService'
import { hasNoError, isSuccess, parseListReply } from '@/common/http/reply'
import { cycles, parseCycle, type Cycle } from '../books/cycle'

async function saveCycleAndReloadList(path: string, cycle: object) {
  const reply = await DataService.postRequest(path, cycle)
  if (hasNoError(reply)) void cycles.reload()
  return reply
}

/** Loads and saves one billing cycle. For the list of all cycles, use the look-up `cycles`. */
export const BillingCycleService = {
  async getBillCycle(path: string): Promise<Cycle | undefined> {
    const reply = await DataService.getRequest(path)
    return isSuccess(reply) ? parseListReply<object>(reply).rows.map(parseCycle)[0] : undefined
  },

  addBillCycle: (cycle: object) => saveCycleAndReloadList('addBillingCycle', cycle),
  updateBillCycle: (cycle: object) => saveCycleAndReloadList('updateBillingCycle', cycle),
}
