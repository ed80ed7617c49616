import { formatDate } from '@/common/format/dates'
import { accounts } from '@/admin/books/account'
import { LedgerService } from '../LedgerService'
import type { Period } from '../period'
import { getTotal, legsOf, type Leg, type Transaction } from './voucher'

export interface TransactionQuery extends Period {
  /** "EXPENSE", "VENDOR-BILL" ...; without it, vouchers of every kind. */
  type?: string
  status?: string
}

export const ITEMS_PER_PAGE = 20

export const gettransactions = ({ from, to, type, status }: TransactionQuery, page: number, get_all?: 1) =>
  LedgerService.get<Transaction[]>('gettransactions', {
    from_date: from,
    to_date: to,
    per_page: ITEMS_PER_PAGE,
    page_no: page,
    type: type || undefined,
    status: status || undefined,
    get_all,
  })

const BLANK_LINE = { 'Journal No': '', 'Posted Date': '', Narration: '', Account: '', Debit: '', Credit: '' }

/**
 * A line for each leg, and a last one with the totals. A voucher's first debit carries its number, date and remarks.
 */
export function journalLines(vouchers: readonly Transaction[]): object[] {
  const lineOf = (side: 'Debit' | 'Credit') => (leg: Leg) => ({
    ...BLANK_LINE,
    Account: accounts.getName(leg.id),
    [side]: leg.amount,
  })
  const lines = vouchers.flatMap((voucher) => {
    const { transaction_id, date_time, remarks } = voucher
    const head = { 'Journal No': transaction_id, 'Posted Date': formatDate(date_time), Narration: remarks }
    const { debits, credits } = legsOf(voucher)
    const debited = debits.map(lineOf('Debit')).map((line, at) => (at ? line : { ...line, ...head }))
    return [...debited, ...credits.map(lineOf('Credit'))]
  })
  const total = (side: 'debits' | 'credits') => getTotal(vouchers.flatMap((voucher) => legsOf(voucher)[side]))
  return [...lines, { ...BLANK_LINE, Narration: 'Total', Debit: total('debits'), Credit: total('credits') }]
}
