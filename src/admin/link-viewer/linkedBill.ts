// All that a bill opened by link is drawn with. Only the bill itself is a must.
import type { Bill } from '@/admin/books/bill'
import { parseCharge } from '@/admin/books/charge'
import { parseCycle, type Cycle } from '@/admin/books/cycle'
import type { BillSetting } from '@/admin/documents/bill/formatOffer'
import { loadBillFormat, extractMarkup } from '@/admin/documents/formatFiles'
import { parseJsonObject } from '@/common/format/decoded'
import { arrayToJson } from '@/common/format/lookupMaps'
import type { Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/quietly'
import { isNoError, parseListReply, type ApiReply } from '@/common/http/reply'
import type { Constant, Society } from '@/common/society/records'
import type { Link } from './link'

export interface LinkedBill {
  bills: Bill[]
  format: string
  setting: BillSetting
}

async function listOf<Row = object>(path: string, query: Query): Promise<Row[]> {
  const reply = await ignoreFailure(DataService.getRequest(path, query))
  return isNoError(reply) ? parseListReply<Row>(reply).rows : []
}

async function societyOf({ uid, key, sid }: Link): Promise<Society> {
  const reply = await ignoreFailure(DataService.getRequest('societyForRPT', { uid, key }))
  const { data, image, ...society } = parseJsonObject<Partial<Society>>(reply?.data) ?? {}
  return {
    id: Number(sid),
    name: '',
    ...society,
    data: parseJsonObject<Society['data']>(data) ?? {},
    image: image || 'abc.png',
  }
}

async function namesOf({ uid, id, key }: Link): Promise<BillSetting['names']> {
  const constants = await listOf<Constant>('getAllSocietyConstants', { uid, id, key })
  const ofType = (wanted: string) => arrayToJson(constants.filter(({ type }) => type === wanted))
  const block = ofType('block')
  const nametoid = Object.fromEntries(Object.entries(block).map(([id, name]) => [name, id]))
  return { block, tower: ofType('tower'), nametoid }
}

/** The plan's cycle, or else the society's. */
async function cycleOf(link: Link, bill: Bill): Promise<Cycle | undefined> {
  const { uid, key, billtype: bill_type } = link
  const [cycle] = await listOf('billingCycle', { uid, billing_month: bill.billing_month, key, bill_type })
  if (cycle) return parseCycle(cycle)
  return bill_type ? cycleOf({ uid, key }, bill) : undefined
}

/** The service's format, or else its stored template, or else the plan's file, the society's, or ours. */
async function formatOf({ uid, id, key, sid, billtype, billtypecode }: Link): Promise<string> {
  const ofPlan = { society_id: sid, bill_type: billtype }
  const format = await ignoreFailure(DataService.getRequest<unknown>('billformat', ofPlan, { replyFormat: 'text' }))
  if (format && isNoError(format)) return extractMarkup(format) ?? loadBillFormat('invoice')

  const code = billtype && billtypecode
  const type = code ? `bill-${code}` : 'bill'
  const template = await ignoreFailure(DataService.getRequest('getbilltemplate', { uid, id, key, type }))
  if (isNoError(template) && template?.data) return extractMarkup(template) ?? loadBillFormat('invoice')

  return billtype && !code ? loadBillFormat('bill-2') : loadBillFormat(code, sid && `bill-${sid}`, 'bill-2')
}

async function invoiceOf(link: Link) {
  const { uid, id, key } = link
  const reply = await DataService.getRequest('invoice', { uid, id, key })
  const bills = isNoError(reply) ? parseListReply<Bill>(reply).rows : []
  if (!bills.length) return { refusal: reply }
  const [charges, cycle] = await Promise.all([listOf('chargesName', { uid, key }), cycleOf(link, bills.at(-1)!)])
  return { bills, charges: charges.map(parseCharge), cycle }
}

/** A reply without `data` is the service's refusal. */
export async function linkedBill(link: Link): Promise<ApiReply<LinkedBill>> {
  const [invoice, format, society, names] = await Promise.all([
    invoiceOf(link),
    formatOf(link),
    societyOf(link),
    namesOf(link),
  ])
  if (invoice.refusal) return { status: 'error', message: invoice.refusal.message }
  const { bills, charges, cycle } = invoice
  return { data: { bills, format, setting: { society, names, charges, cycle } } }
}
