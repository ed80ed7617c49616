// Figures that are calculated from the books for each request. They are never stored.
import type { StatementLine } from '@/admin/books/statement'
import { sumAmounts } from '@/common/format/money'
import type { Site } from '../core/route'
import { dayFromToday } from '../core/sampleHelpers'
import { getAccounts } from './accounts'
import {
  getAccountBalance,
  getEntryDate,
  isBill,
  isDebitNote,
  isReversal,
  getAmountWithTax,
  type BillOrPayment,
} from './Books'
import { toAmountText } from './calculateBill'
import { getBooks } from './sampleBooks'
import { getUnits, type Unit } from './plans'

/** The amount by which a bill, payment or note changes the unit's dues. It is negative for payments and credits. */
export function getDuesChange(entry: BillOrPayment): number {
  if (isBill(entry)) return sumAmounts([entry.cur_amt, entry.cur_tax])
  return isDebitNote(entry) ? getAmountWithTax(entry) : -getAmountWithTax(entry)
}

function toStatementLine(entry: BillOrPayment, balance: number): StatementLine {
  const figures = { current: toAmountText(Math.abs(getDuesChange(entry))), balance: toAmountText(balance) }
  const line = { id: entry.id, date: getEntryDate(entry), remarks: entry.remarks ?? null, ...figures }
  if (isBill(entry)) return { ...line, type: 'bill', type_of_payment: 'CHARGE', statement_no: entry.bill_no }
  const { type, sequence_no, mode, o_date, o_bank, o_number, data } = entry
  const paymentFields = { mode, o_date, o_bank, o_number, data: data && { ...data } }
  return { ...line, type: 'payment', type_of_payment: type, statement_no: sequence_no, ...paymentFields }
}

/** A unit's bills, payments and notes on one plan or on all, the oldest first. */
export function getUnitEntries(site: Site, unit: Unit, plan?: number | null): BillOrPayment[] {
  const { bills, payments } = getBooks(site)
  return [...bills, ...payments]
    .filter(({ user_id, bill_type }) => user_id === unit.id && (!plan || bill_type === plan))
    .sort((one, other) => getEntryDate(one).localeCompare(getEntryDate(other)) || one.id - other.id)
}

/** The statement of a unit, with the newest line first. */
export function getStatement(site: Site, unit: Unit, plan?: number): StatementLine[] {
  let balance = 0
  return getUnitEntries(site, unit, plan)
    .map((entry) => toStatementLine(entry, (balance = sumAmounts([balance, getDuesChange(entry)]))))
    .reverse()
}

/** The units that owe something, on one plan or on all. */
export const getUnitsWithDues = (site: Site, plan?: number) =>
  getUnits(site)
    .map((unit) => ({ unit, due: getBooks(site).getOutstanding(unit, plan) }))
    .filter(({ due }) => due > 0)

const AGE_LIMITS = { '0 - 30 days': 30, '31 - 60 days': 60, '61 - 90 days': 90, '90+ days': Infinity }

/** The dues by age: one row for each unit, and a row with the totals. Payments settle the oldest charges first. */
export function createAgeingReport(site: Site, plan?: number) {
  const rows = getUnitsWithDues(site, plan).map(({ unit, due }) => {
    const charges = getUnitEntries(site, unit, plan).filter((entry) => getDuesChange(entry) > 0 && !isReversal(entry))
    const sumChargesSince = (date: string) =>
      sumAmounts(charges.map((entry) => (getEntryDate(entry) >= date ? getDuesChange(entry) : 0)))
    const duesUpToAge = Object.values(AGE_LIMITS).map((days) =>
      days < Infinity ? Math.min(due, sumChargesSince(dayFromToday(-days))) : due,
    )
    return {
      flat_no: unit.flat_no,
      dues: duesUpToAge.map((owed, at) => sumAmounts([owed, -(duesUpToAge[at - 1] ?? 0)])),
    }
  })
  const total = {
    flat_no: 'Total',
    dues: Object.keys(AGE_LIMITS).map((_, at) => sumAmounts(rows.map(({ dues }) => dues[at]))),
  }
  return [...rows, total].map(({ flat_no, dues }) => ({
    flat_no,
    ...Object.fromEntries(Object.keys(AGE_LIMITS).map((age, at) => [age, toAmountText(dues[at])])),
  }))
}

/** All accounts with their balances, which are the debits minus the credits. */
export const getTrialBalance = (site: Site) =>
  getAccounts(site).map((account) => ({ account, balance: getAccountBalance(account.id, getBooks(site).vouchers) }))
