import type { Bill } from '@/admin/books/bill'
import { charges } from '@/admin/books/charge'
import { readCycle, type Cycle } from '@/admin/books/cycle'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { briefly, quietly } from '@/common/http/quietly'
import { isSuccess, messageOf, rowsOf } from '@/common/http/reply'
import { signedInUser } from '@/common/session/session'
import { globalCons, namesOf } from '@/common/society/globalCons'
import { withDecoded } from '@/common/society/jsonFields'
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
  const { societyId: id, society_name: name } = signedInUser()
  const reply = await quietly(DataService.getRequest<Partial<Society>>(at`society/${id}`))
  return reply?.name ? withDecoded<Society>(reply, ['data']) : { id, name: name ?? '', data: {} }
}

/** A bill can be drawn without its cycle. */
async function cycleOf({ billing_month, bill_type }: Bill): Promise<Cycle | undefined> {
  const load = (bill_type?: number) =>
    quietly(DataService.getRequest(at`getBillingCycle/${billing_month}`, { bill_type }))
  const cycleIn = (reply: unknown) => (isSuccess(reply) ? rowsOf<object>(reply).rows : [])[0]
  let reply = await load(bill_type || undefined)
  // Where a society does not bill by several plans, its cycles may belong to none.
  if (bill_type && !globalCons.multipleBillType && !cycleIn(reply)) reply = await load()
  const cycle = cycleIn(reply)
  if (!cycle && messageOf(reply)) toast('warning', messageOf(reply)!)
  return cycle && readCycle(cycle)
}

/** As a colleague has left them. Where no answer comes, a bill is drawn with those from before. */
async function latestCharges() {
  await briefly(charges.refresh())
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
  const names = { block: namesOf('block'), tower: namesOf('tower'), nametoid: namesOf('nametoid') }
  return { format, setting: { society, cycle, charges: allCharges, names, complaintsByIds } }
}
