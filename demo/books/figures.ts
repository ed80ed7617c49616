// What is worked out from the books for each request, and never stored.
import type { StatementLine } from '@/admin/books/statement'
import { sumAmounts } from '@/common/format/money'
import type { Site } from '../core/route'
import { dayFromToday } from '../core/sample'
import { accountsOf } from './accounts'
import { balanceOf, dateOf, isBill, isDebitNote, isReversal, worthOf, type Entry } from './Books'
import { asText } from './draftBill'
import { booksOf } from './history'
import { unitsOf, type Unit } from './plans'

/** What an entry adds to its unit's dues. */
export function changeBy(entry: Entry): number {
  if (isBill(entry)) return sumAmounts([entry.cur_amt, entry.cur_tax])
  return isDebitNote(entry) ? worthOf(entry) : -worthOf(entry)
}

function lineOf(entry: Entry, balance: number): StatementLine {
  const figures = { current: asText(Math.abs(changeBy(entry))), balance: asText(balance) }
  const line = { id: entry.id, date: dateOf(entry), remarks: entry.remarks ?? null, ...figures }
  if (isBill(entry)) return { ...line, type: 'bill', type_of_payment: 'CHARGE', statement_no: entry.bill_no }
  const { type, sequence_no, mode, o_date, o_bank, o_number, data } = entry
  const instrument = { mode, o_date, o_bank, o_number, data: data && { ...data } }
  return { ...line, type: 'payment', type_of_payment: type, statement_no: sequence_no, ...instrument }
}

/** A unit's bills, payments and notes on one plan or on all, the oldest first. */
export function entriesOf(site: Site, unit: Unit, plan?: number | null): Entry[] {
  const { bills, payments } = booksOf(site)
  return [...bills, ...payments]
    .filter(({ user_id, bill_type }) => user_id === unit.id && (!plan || bill_type === plan))
    .sort((one, other) => dateOf(one).localeCompare(dateOf(other)) || one.id - other.id)
}

/** The newest first. */
export function statementOf(site: Site, unit: Unit, plan?: number): StatementLine[] {
  let balance = 0
  return entriesOf(site, unit, plan)
    .map((entry) => lineOf(entry, (balance = sumAmounts([balance, changeBy(entry)]))))
    .reverse()
}

/** The units that owe something, on one plan or on all. */
export const duesOf = (site: Site, plan?: number) =>
  unitsOf(site)
    .map((unit) => ({ unit, due: booksOf(site).outstanding(unit, plan) }))
    .filter(({ due }) => due > 0)

const AGES = { '0 - 30 days': 30, '31 - 60 days': 60, '61 - 90 days': 90, '90+ days': Infinity }

/** The dues by their age, a row a unit and then the totals. Payments settle the oldest charges first. */
export function ageingOf(site: Site, plan?: number) {
  const rows = duesOf(site, plan).map(({ unit, due }) => {
    const charges = entriesOf(site, unit, plan).filter((entry) => changeBy(entry) > 0 && !isReversal(entry))
    const chargedSince = (date: string) =>
      sumAmounts(charges.map((entry) => (dateOf(entry) >= date ? changeBy(entry) : 0)))
    const upTo = Object.values(AGES).map((days) => (days < Infinity ? Math.min(due, chargedSince(dayFromToday(-days))) : due))
    return { flat_no: unit.flat_no, dues: upTo.map((owed, at) => sumAmounts([owed, -(upTo[at - 1] ?? 0)])) }
  })
  const total = {
    flat_no: 'Total',
    dues: Object.keys(AGES).map((_, at) => sumAmounts(rows.map(({ dues }) => dues[at]))),
  }
  return [...rows, total].map(({ flat_no, dues }) => ({
    flat_no,
    ...Object.fromEntries(Object.keys(AGES).map((age, at) => [age, asText(dues[at])])),
  }))
}

/** Every account with its debits less its credits. */
export const trialBalance = (site: Site) =>
  accountsOf(site).map((account) => ({ account, balance: balanceOf(account.id, booksOf(site).vouchers) }))
