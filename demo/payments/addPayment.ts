// Checks the data of the payment form. Then adds the payment to the books, or to the payments that wait for approval.
import type { PaymentDetails } from '@/admin/books/payment'
import type { Plan } from '@/common/society/plan'
import { parseJsonObject } from '@/common/format/parseJson'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { getAccounts } from '../books/accounts'
import type { NewPayment } from '../books/Books'
import { toAmountText } from '../books/calculateBill'
import { getBooks } from '../books/sampleBooks'
import { findUnit, getUnitPlans, type Unit } from '../books/plans'
import { toPaymentRow } from '../books/routes'
import { findById } from '../core/records'
import { refusal, success, type Handler, type AnyRecord, type Site } from '../core/route'
import { dayFromToday } from '../core/sampleHelpers'
import { getSettings } from '../settings/serviceSettings'
import { isFrozen, PAYMENTS_FROZEN } from '../settings/freezes'
import { parkPayment, getParkedPayments } from './parked'

const DETAIL_FIELDS = ['bill', 'billdata', 'payments', 'debit_credit_data', 'payment_discount', 'TDS', 'fileUrls']
const TAX_FIELDS = ['cgst', 'sgst', 'igst', 'R_CGST', 'R_SGST', 'R_IGST']

function parseEntry(body: AnyRecord): NewPayment {
  const { type, mode, amount, tax, bill_type, transaction_date_time, account_to, reference_id } = body
  const { o_date = null, o_bank = null, o_number = null, remarks } = body
  const data: PaymentDetails = Object.fromEntries([...DETAIL_FIELDS, ...TAX_FIELDS].map((name) => [name, body[name]]))
  return {
    ...{ type, mode, amount, bill_type, transaction_date_time, account_to, reference_id, o_date, o_bank, o_number },
    tax: toAmountText(tax),
    remarks: remarks || null,
    charge_data: parseJsonObject<AnyRecord>(body.charge_data) ?? null,
    data,
  }
}

/** A payment for several plans is split into one payment for each plan. */
export function parseEntries(body: AnyRecord): NewPayment[] {
  if (!body.multiple_payment) return [parseEntry(body)]
  return Object.entries<AnyRecord>(body.multiple_payment).map(([plan, { amount, tds: TDS, cgst, sgst, igst }]) => {
    const figures = { amount: sumAmounts([amount, TDS]), tax: sumAmounts([cgst, sgst, igst]), TDS, cgst, sgst, igst }
    return parseEntry({ ...body, ...figures, bill_type: Number(plan) })
  })
}

/** Adds the bank account that got the payment: the chosen one, or the default account of the settings. */
function addDepositAccount(entry: NewPayment, site: Site): NewPayment {
  if (entry.type !== 'PAYMENT' || entry.mode === 'CASH') return entry
  const account = findById(getAccounts(site), entry.account_to ?? getSettings(site).payment.default_account)
  if (!account) return entry
  const debit_credit_data = entry.data?.debit_credit_data ?? { type: 'DR', id: account.id, name: account.name }
  return { ...entry, account_to: account.id, data: { ...entry.data, debit_credit_data } }
}

/** A unit without a plan can pay on any plan. */
const isOnOtherPlan = (plans: Pick<Plan, 'id'>[], planId?: number | null) =>
  Boolean(planId) && plans.length > 0 && plans.every(({ id }) => id !== planId)

export function findEntryErrors(entries: NewPayment[], unit: Unit | undefined, site: Site): string[] {
  if (!unit) return ['There is no such unit.']
  if (!entries.length) return ['No plan has an amount.']
  const days = Number(getSettings(site).payment.accept_pmt_last_no_days)
  const errors = entries.flatMap(({ amount: paid, mode, bill_type, transaction_date_time: date = dayFromToday() }) => [
    parseAmount(paid) <= 0 && 'The amount must be more than 0.',
    !mode && 'The payment mode is missing.',
    isOnOtherPlan(getUnitPlans(site, unit), bill_type) && 'The unit is not on this plan.',
    isFrozen(site, 'PAYMENT', date) && PAYMENTS_FROZEN.message,
    days > 0 && date < dayFromToday(-days) && `The date may lie ${days} days back at most.`,
  ])
  return [...new Set(errors.filter((line) => line !== false))]
}

function findDuplicateCode(entry: NewPayment, unit: Unit, site: Site): string | undefined {
  const waitingPayments = getParkedPayments(site).filter(({ status }) => status === 'WAITING')
  const paymentsOfSameAmount = [...getBooks(site).payments, ...waitingPayments].filter(
    (other) => parseAmount(other.amount) === parseAmount(entry.amount),
  )
  const hasSameFields = (other: NewPayment, ...fields: (keyof NewPayment)[]) =>
    fields.every((field) => other[field] === entry[field])
  const unitPayments = paymentsOfSameAmount.filter(({ flat_no }) => flat_no === unit.flat_no)
  if (unitPayments.some((other) => hasSameFields(other, 'mode', 'transaction_date_time'))) return 'ERR120'
  if (entry.o_number && paymentsOfSameAmount.some((other) => hasSameFields(other, 'o_number', 'o_bank')))
    return 'ERR124'
}

export const addPayment: Handler = ({ body }, site) => {
  const [unit, entries] = [
    findUnit(site, body.flat_no),
    parseEntries(body).map((entry) => addDepositAccount(entry, site)),
  ]
  const errors = findEntryErrors(entries, unit, site)
  if (!unit || errors.length) return { ...refusal('The entry has not been recorded.'), metadata: errors }
  const codes = body.allow_duplicate ? [] : entries.flatMap((entry) => findDuplicateCode(entry, unit, site) ?? [])
  if (codes.length) return { ...refusal('This entry exists already.'), codes }

  if (body.parking) {
    for (const entry of entries) parkPayment(getParkedPayments(site), site, unit, entry)
    return success(undefined, 'The payment waits for its approval.')
  }
  const [firstPayment] = entries.map((entry) => getBooks(site).addPayment(unit, entry))
  return success(toPaymentRow(firstPayment!), `The ${body.type === 'PAYMENT' ? 'payment' : 'note'} has been recorded.`)
}
