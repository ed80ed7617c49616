// How an entry of the payment form gets into the books.
import type { PaymentDetails } from '@/admin/books/payment'
import type { Plan } from '@/common/society/plan'
import { parseJsonObject } from '@/common/format/decoded'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { accountsOf } from '../books/accounts'
import type { NewPayment } from '../books/Books'
import { asText } from '../books/draftBill'
import { booksOf } from '../books/history'
import { findUnit, plansOf, type Unit } from '../books/plans'
import { listedPayment } from '../books/routes'
import { findById } from '../core/records'
import { refusal, success, type Handler, type AnyRecord, type Site } from '../core/route'
import { dayFromToday } from '../core/sample'
import { settingsOf } from '../settings/documents'
import { isFrozen, PAYMENTS_FROZEN } from '../settings/freezes'
import { park, parkedOf } from './parked'

const DETAILS = ['bill', 'billdata', 'payments', 'debit_credit_data', 'payment_discount', 'TDS', 'fileUrls']
const TAXES = ['cgst', 'sgst', 'igst', 'R_CGST', 'R_SGST', 'R_IGST']

function entryOf(body: AnyRecord): NewPayment {
  const { type, mode, amount, tax, bill_type, transaction_date_time, account_to, reference_id } = body
  const { o_date = null, o_bank = null, o_number = null, remarks } = body
  const data: PaymentDetails = Object.fromEntries([...DETAILS, ...TAXES].map((name) => [name, body[name]]))
  return {
    ...{ type, mode, amount, bill_type, transaction_date_time, account_to, reference_id, o_date, o_bank, o_number },
    tax: asText(tax),
    remarks: remarks || null,
    charge_data: parseJsonObject<AnyRecord>(body.charge_data) ?? null,
    data,
  }
}

/** A payment across several plans becomes one for each. */
export function entriesOf(body: AnyRecord): NewPayment[] {
  if (!body.multiple_payment) return [entryOf(body)]
  return Object.entries<AnyRecord>(body.multiple_payment).map(([plan, { amount, tds: TDS, cgst, sgst, igst }]) => {
    const figures = { amount: sumAmounts([amount, TDS]), tax: sumAmounts([cgst, sgst, igst]), TDS, cgst, sgst, igst }
    return entryOf({ ...body, ...figures, bill_type: Number(plan) })
  })
}

/** Lists name the bank account that a payment went to: the one that was chosen, or else the society's usual one. */
function withDeposit(entry: NewPayment, site: Site): NewPayment {
  if (entry.type !== 'PAYMENT' || entry.mode === 'CASH') return entry
  const account = findById(accountsOf(site), entry.account_to ?? settingsOf(site).payment.default_account)
  if (!account) return entry
  const debit_credit_data = entry.data?.debit_credit_data ?? { type: 'DR', id: account.id, name: account.name }
  return { ...entry, account_to: account.id, data: { ...entry.data, debit_credit_data } }
}

/** A unit that has no plan pays on any. */
const isOnOthers = (plans: Pick<Plan, 'id'>[], paid?: number | null) =>
  Boolean(paid) && plans.length > 0 && plans.every(({ id }) => id !== paid)

export function objectionsTo(entries: NewPayment[], unit: Unit | undefined, site: Site): string[] {
  if (!unit) return ['There is no such unit.']
  if (!entries.length) return ['No plan has an amount.']
  const days = Number(settingsOf(site).payment.accept_pmt_last_no_days)
  const all = entries.flatMap(({ amount: paid, mode, bill_type, transaction_date_time: date = dayFromToday() }) => [
    parseAmount(paid) <= 0 && 'The amount must be more than 0.',
    !mode && 'The payment mode is missing.',
    isOnOthers(plansOf(site, unit), bill_type) && 'The unit is not on this plan.',
    isFrozen(site, 'PAYMENT', date) && PAYMENTS_FROZEN.message,
    days > 0 && date < dayFromToday(-days) && `The date may lie ${days} days back at most.`,
  ])
  return [...new Set(all.filter((line) => line !== false))]
}

function duplicateCode(entry: NewPayment, unit: Unit, site: Site): string | undefined {
  const parked = parkedOf(site).filter(({ status }) => status === 'WAITING')
  const alike = [...booksOf(site).payments, ...parked].filter(
    (other) => parseAmount(other.amount) === parseAmount(entry.amount),
  )
  const isLike = (other: NewPayment, ...fields: (keyof NewPayment)[]) =>
    fields.every((field) => other[field] === entry[field])
  const ofUnit = alike.filter(({ flat_no }) => flat_no === unit.flat_no)
  if (ofUnit.some((other) => isLike(other, 'mode', 'transaction_date_time'))) return 'ERR120'
  if (entry.o_number && alike.some((other) => isLike(other, 'o_number', 'o_bank'))) return 'ERR124'
}

export const addPayment: Handler = ({ body }, site) => {
  const [unit, entries] = [findUnit(site, body.flat_no), entriesOf(body).map((entry) => withDeposit(entry, site))]
  const objections = objectionsTo(entries, unit, site)
  if (!unit || objections.length) return { ...refusal('The entry has not been recorded.'), metadata: objections }
  const codes = body.allow_duplicate ? [] : entries.flatMap((entry) => duplicateCode(entry, unit, site) ?? [])
  if (codes.length) return { ...refusal('This entry exists already.'), codes }

  if (body.parking) {
    for (const entry of entries) park(parkedOf(site), site, unit, entry)
    return success(undefined, 'The payment waits for its approval.')
  }
  const [first] = entries.map((entry) => booksOf(site).recordPayment(unit, entry))
  return success(listedPayment(first!), `The ${body.type === 'PAYMENT' ? 'payment' : 'note'} has been recorded.`)
}
