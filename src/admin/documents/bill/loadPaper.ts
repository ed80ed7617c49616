import type { Bill } from '@/admin/books/bill'
import { charges } from '@/admin/books/charge'
import { parseCycle, type Cycle } from '@/admin/books/cycle'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { waitBriefly, ignoreFailure } from '@/common/http/quietly'
import { isSuccess, getReplyMessage, parseListReply } from '@/common/http/reply'
import { getSignedInUser } from '@/common/session/session'
import { globalCons, getNames } from '@/common/society/globalCons'
import { parseJsonFields } from '@/common/society/jsonFields'
import type { Society } from '@/common/society/records'
import { toast } from '@/common/toast'
import { formatFor } from './billFormats'
import type { BillSetting } from './formatOffer'

export interface Paper {
  format: string
  setting: BillSetting
}

const underWay = new Map<string, Promise<unknown>>()

/** Bills that are shown together ask once. Nothing is kept beyond that, so a changed format shows at once. */
function together<T>(name: string, load: () => Promise<T>): Promise<T> {
  if (!underWay.has(name))
    underWay.set(
      name,
      load().finally(() => underWay.delete(name)),
    )
  return underWay.get(name) as Promise<T>
}

export async function ownSociety(): Promise<Society> {
  const { societyId: id, society_name: name } = getSignedInUser()
  const reply = await ignoreFailure(DataService.getRequest<Partial<Society>>(encodedPath`society/${id}`))
  return reply?.name ? parseJsonFields<Society>(reply, ['data']) : { id, name: name ?? '', data: {} }
}

/** A bill can be drawn without its cycle. */
async function cycleOf({ billing_month, bill_type }: Bill): Promise<Cycle | undefined> {
  const load = (bill_type?: number) =>
    ignoreFailure(DataService.getRequest(encodedPath`getBillingCycle/${billing_month}`, { bill_type }))
  const cycleIn = (reply: unknown) => (isSuccess(reply) ? parseListReply<object>(reply).rows : [])[0]
  let reply = await load(bill_type || undefined)
  // Where a society does not bill by several plans, its cycles may belong to none.
  if (bill_type && !globalCons.multipleBillType && !cycleIn(reply)) reply = await load()
  const cycle = cycleIn(reply)
  if (!cycle && getReplyMessage(reply)) toast('warning', getReplyMessage(reply)!)
  return cycle && parseCycle(cycle)
}

/** As a colleague has left them. Where no answer comes, a bill is drawn with those from before. */
async function latestCharges() {
  await waitBriefly(charges.refreshSilently())
  return charges.value ?? charges.load()
}

const complaintsByIds = async (comp_ids: unknown) =>
  (await DataService.postRequest('complaintsByIds', { comp_ids })).data

export async function loadPaper(bill: Bill): Promise<Paper> {
  const [format, society, cycle, allCharges] = await Promise.all([
    together(`format ${bill.bill_type}`, () => formatFor(bill.bill_type)),
    together('society', ownSociety),
    together(`cycle ${bill.billing_month} ${bill.bill_type}`, () => cycleOf(bill)),
    together('charges', latestCharges),
  ])
  const names = { block: getNames('block'), tower: getNames('tower'), nametoid: getNames('nametoid') }
  return { format, setting: { society, cycle, charges: allCharges, names, complaintsByIds } }
}
