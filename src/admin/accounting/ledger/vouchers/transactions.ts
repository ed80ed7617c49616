import { formatDate } from '@/common/format/dates'
import { accounts } from '@/admin/books/account'
import { LedgerService } from '../LedgerService'
import type { Period } from '../period'
import { getTotal, getDebitsAndCredits, type VoucherLine, type Transaction } from './voucher'

export interface TransactionQuery extends Period {
  /** For example "EXPENSE" or "VENDOR-BILL". Without it, vouchers of every kind are loaded. */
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

const EMPTY_CSV_ROW = { 'Journal No': '', 'Posted Date': '', Narration: '', Account: '', Debit: '', Credit: '' }

/**
 * Returns one row for each debit and credit, and a last row with the totals. Only the row of a voucher's first debit
 * contains the voucher's number, date and remarks.
 */
export function createJournalCsvRows(vouchers: readonly Transaction[]): object[] {
  const createCsvRowMapper = (side: 'Debit' | 'Credit') => (line: VoucherLine) => ({
    ...EMPTY_CSV_ROW,
    Account: accounts.getName(line.id),
    [side]: line.amount,
  })
  const rows = vouchers.flatMap((voucher) => {
    const { transaction_id, date_time, remarks } = voucher
    const voucherFields = { 'Journal No': transaction_id, 'Posted Date': formatDate(date_time), Narration: remarks }
    const { debits, credits } = getDebitsAndCredits(voucher)
    const debitRows = debits
      .map(createCsvRowMapper('Debit'))
      .map((row, at) => (at ? row : { ...row, ...voucherFields }))
    return [...debitRows, ...credits.map(createCsvRowMapper('Credit'))]
  })
  const getSideTotal = (side: 'debits' | 'credits') =>
    getTotal(vouchers.flatMap((voucher) => getDebitsAndCredits(voucher)[side]))
  return [
    ...rows,
    { ...EMPTY_CSV_ROW, Narration: 'Total', Debit: getSideTotal('debits'), Credit: getSideTotal('credits') },
  ]
}
