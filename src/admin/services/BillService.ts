import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { takePrefetchedOrRequest } from '@/common/http/prefetch'
import { readSession, getSignedInUser } from '@/common/session/session'
import { parsePlan, type Plan } from '@/common/society/plan'

export const BillService = {
  /** The user's plans, or with "ALL" every plan. Undefined for users who aren't administrators, or after a refusal. */
  async getUserBillType(tag?: 'ALL'): Promise<Plan[] | undefined> {
    const user = readSession()
    if (user?.role !== 'admin') return undefined
    const path =
      tag === 'ALL' ? encodedPath`getBillType/${user.societyId}` : encodedPath`${user.societyId}/userbilltype`
    const reply = await takePrefetchedOrRequest(path)
    return containsList(reply) ? parseListReply<object>(reply).rows.map(parsePlan) : undefined
  },

  syncToAccount: () => DataService.postRequest('syncbillstoaccount'),

  outstandingAction: (body: object) =>
    DataService.postRequest(encodedPath`outstandingcheckaction/society/${getSignedInUser().societyId}`, body),

  /** The path already contains the query, including the remarks. */
  deleteBills: (path: string) => DataService.deleteRequest(path),
}
