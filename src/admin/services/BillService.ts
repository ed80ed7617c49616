import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { readSession, signedInUser } from '@/common/session/session'

export interface BillPlan {
  id: number
  name: string
  code?: string
}

export interface BillCycle {
  id: number
  /** JSON text, as a rule. */
  tariff?: unknown
  [field: string]: unknown
}

export const BillService = {
  /** The plans assigned to users, or with "ALL" every plan. Undefined for anyone but an administrator, or when refused. */
  async getUserBillType<Plan = BillPlan>(tag?: 'ALL'): Promise<Plan[] | undefined> {
    const user = readSession()
    if (user?.role !== 'admin') return undefined
    const path = tag === 'ALL' ? at`getBillType/${user.societyId}` : at`${user.societyId}/userbilltype`
    const reply = await DataService.getRequest<ApiReply<Plan[]>>(path)
    return isSuccess(reply) ? reply.data : undefined
  },

  async getBillCycle(path: string): Promise<{ billCycle: BillCycle; tariff: unknown } | undefined> {
    const reply = await DataService.getRequest<ApiReply<BillCycle[]>>(path)
    const billCycle = isSuccess(reply) ? reply.data?.[0] : undefined
    if (!billCycle) return undefined
    const { tariff } = billCycle
    return { billCycle, tariff: tariff && typeof tariff === 'string' ? JSON.parse(tariff) : tariff }
  },

  syncToAccount: () => DataService.postRequest('syncbillstoaccount'),

  outstandingAction: (body: object) =>
    DataService.postRequest(at`outstandingcheckaction/society/${signedInUser().societyId}`, body),

  /** The path holds the whole query, remarks included. */
  deleteBills: (path: string) => DataService.deleteRequest(path),
}
