import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { cycles } from '../books/cycle'

async function save(path: string, cycle: object) {
  const reply = await DataService.postRequest(path, cycle)
  if (isNoError(reply)) void cycles.changed()
  return reply
}

/** The list that these keep up to date is `cycles`. */
export const BillingCycleService = {
  addBillCycle: (cycle: object) => save('addBillingCycle', cycle),
  updateBillCycle: (cycle: object) => save('updateBillingCycle', cycle),
}
