import { parseAmount } from '@/common/format/money'
import { accountsOf } from '../books/accounts'
import { isBalanced, totalOf, type Leg, type Voucher } from '../books/Books'
import { asText } from '../books/draftBill'
import { withBillsSettled } from '../books/entries'
import { booksOf } from '../books/history'
import { applyFilters, createPeriodFilters, LIST_FORMATS, type Filter } from '../core/collection'
import { findById } from '../core/records'
import { withRecord, refusal, success, type Call, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { perSite } from '../core/share'
import { frozenBy } from '../settings/freezes'
import { isClosedOn } from './periods'

/** The vouchers that were deleted here, each with who did it as JSON text. */
export const removedVouchers = perSite((): (Voucher & { operated_by: string })[] => [])

const FILTERS: Record<string, Filter<Voucher>> = {
  type: 'type',
  status: 'status',
  ...createPeriodFilters<Voucher>(({ date_time }) => date_time),
}

const CLOSED = 'The books of that day are closed.'

function listedVoucher({ source, debits, credits, ...voucher }: Voucher) {
  const { gstin, other_remarks, payment_mode, created_by = '{"name":"Nisha Bhatt"}' } = voucher.data ?? {}
  const stamp = `${voucher.date_time} 11:00:00`
  return {
    ...voucher,
    ...{ gstin, other_remarks, payment_mode, created_by, created_at: stamp, updated_at: stamp },
    // That of a receipt holds the tax, which is not posted.
    amount: asText(voucher.data?.amount ?? totalOf(debits)),
    transaction_accounts_data: { debits, credits },
  }
}

function objectionTo(voucher: Pick<Voucher, 'date_time' | 'debits' | 'credits'>, site: Site): string | undefined {
  const legs = [...voucher.debits, ...voucher.credits]
  if (!legs.some((leg) => parseAmount(leg.amount))) return 'The voucher has no amount.'
  if (legs.some((leg) => !accountsOf(site).some(({ id }) => id === leg.id))) return 'Each amount needs an account.'
  if (!voucher.date_time) return 'The voucher has no date.'
  if (!isBalanced(voucher)) return 'Debits and credits differ.'
  if (isClosedOn(site, voucher.date_time)) return CLOSED
}

/** What a form sends beside the voucher's own fields is kept as its `data`. */
function voucherIn(body: AnyRecord, { user }: Call) {
  const { id, debits = [], credits = [], date_time, type, status, reference_no, remarks, documents, ...more } = body
  const data = { ...more, created_by: JSON.stringify({ id: user.id, name: user.name }) }
  return { debits, credits, date_time, type, status, reference_no, remarks, documents, data }
}

function post(body: AnyRecord, call: Call, site: Site) {
  const voucher = voucherIn(body, call)
  const objection = objectionTo(voucher, site)
  if (objection) return refusal(objection)
  const ledger_detail = listedVoucher(booksOf(site).postVoucher(voucher))
  return success({ ledger_detail }, `Voucher ${ledger_detail.transaction_id} has been posted.`)
}

const update: Handler = (call, site) => {
  const stored = booksOf(site).vouchers.find(({ id, source }) => id === Number(call.body.id) && !source)
  if (!stored) return refusal('There is no such voucher.')
  const voucher = voucherIn(call.body, call)
  const objection = isClosedOn(site, stored.date_time) ? CLOSED : objectionTo(voucher, site)
  if (objection) return refusal(objection)
  Object.assign(stored, voucher)
  return success(undefined, `Voucher ${stored.transaction_id} has been changed.`)
}

const transfer: Handler = (call, site) => {
  const { from, to, amount, ...head } = call.body
  return post({ ...head, debits: [{ id: to, amount }], credits: [{ id: from, amount }] }, call, site)
}

const list: Handler = (call, site) => {
  const found = applyFilters(withBillsSettled(booksOf(site).vouchers), FILTERS, call, site)
  found.sort((one, other) => other.date_time.localeCompare(one.date_time) || other.id - one.id)
  return LIST_FORMATS.envelope(found.map(listedVoucher), call)
}

const onVoucher = withRecord('voucher', ({ query }, site) => findById(booksOf(site).vouchers, query.ledger_detail_id))

const one = onVoucher((voucher) => {
  const posted = (legs: Leg[]) => legs.map(({ id, amount }) => ({ account_id: id, amount: asText(amount) }))
  return success({
    debited: posted(voucher.debits),
    credited: posted(voucher.credits),
    ledger_detail: listedVoucher(voucher),
  })
})

const remove = onVoucher((voucher, { user }, site) => {
  if (isClosedOn(site, voucher.date_time)) return refusal(CLOSED)
  if (voucher.type === 'OPENING') return refusal("Change the account's opening balance instead.")
  const frozen = voucher.source && frozenBy(site, voucher.source)
  if (frozen) return frozen
  booksOf(site).reverse(voucher, { by: user.id })
  removedVouchers(site).push({ ...voucher, operated_by: JSON.stringify({ id: user.id, name: user.name }) })
  return success(undefined, `Voucher ${voucher.transaction_id} has been deleted.`)
})

export const voucherRoutes: Routes = {
  'POST payment/v1/society/:society/addmultipleentrytransaction': (call, site) => post(call.body, call, site),
  'POST payment/v1/society/:society/updatetransaction': update,
  'POST payment/v1/society/:society/addTransaction': transfer,
  'GET payment/v1/society/:society/gettransactions': list,
  'GET payment/v1/society/:society/getledgertransactions': one,
  'DELETE payment/v1/society/:society/deletetransaction': remove,
}
