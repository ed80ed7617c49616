// The entries of an account or a group in a period. A balance above 0 is a credit, and one below 0 is a debit.
import { markRaw } from 'vue'
import { parseAmount, formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRowsIfList } from '@/common/screen/LoadedRecord'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import { LedgerService } from '../LedgerService'
import { toPeriodQuery, type Period } from '../period'
import { getTotal } from '../vouchers/voucher'
import type { DebitOrCredit } from './debitCreditColumns'

export type SubjectType = 'account' | 'group'

/**
 * Apart from `amount` the fields are optional, because `addBalanceRows` also creates rows of this
 * type, without ids or an account name.
 */
export interface StatementRow extends DebitOrCredit {
  ledger_detail_id?: number
  transaction_id?: string | number
  date_time?: string
  account_name?: string
  remarks?: string | null
  reference_no?: string | null
  /** The person who deleted the entry, as JSON text. */
  operated_by?: unknown
}

interface Balances {
  /** The balance brought forward. */
  bbf?: Amount
  bbf_till?: string
  balance?: Amount
  balance_date?: string
}

export type Summary = ReturnType<typeof createStatementSummary>

export interface Statement {
  rows: StatementRow[]
  summary: Summary
}

const STATEMENT_PATHS = {
  account: { current: 'getaccountstatement', deleted: 'getdeletedaccountstatement' },
  group: { current: 'getgroupstatement', deleted: 'getdeletedgroupstatement' },
}

/**
 * The subject type picks both the path and the parameter: a group with id 8 and `isDeleted` gives
 * `getdeletedgroupstatement` with `group_id: 8`.
 */
export const requestStatement = (subjectType: SubjectType, id: number | string, period: Period, isDeleted = false) =>
  LedgerService.get<StatementRow[]>(STATEMENT_PATHS[subjectType][isDeleted ? 'deleted' : 'current'], {
    [`${subjectType}_id`]: id,
    ...toPeriodQuery(period),
  })

/**
 * The comparison is exact, so a row whose type is neither "CR" nor "DR" is in neither total.
 */
export const calculateByType = (type: string, rows: readonly DebitOrCredit[]) =>
  getTotal(rows.filter((row) => row.type === type))

/** The closing balance is added to the side with the smaller total, so that both final totals are equal. */
export function createStatementSummary(
  rows: readonly DebitOrCredit[],
  { bbf_till, balance_date, ...balances }: Balances,
) {
  const [bbf, balance] = [parseAmount(balances.bbf), parseAmount(balances.balance)]
  const [credit, debit] = [calculateByType('CR', rows), calculateByType('DR', rows)]
  // With 100 brought forward, credits of 50, debits of 30 and a balance of 120, the credit side is
  // 50 + 0 + 100 = 150 and the debit side is 30 + 120 + 0 = 150. The balance comes from the reply
  // and is not calculated here, so the sides are equal only if it is bbf + credit - debit.
  const finalCr = sumAmounts([credit, Math.max(0, -balance), Math.max(0, bbf)])
  const finalDr = sumAmounts([debit, Math.max(0, balance), Math.max(0, -bbf)])
  return { bbf, bbf_till, balance, balance_date, credit, debit, finalCr, finalDr }
}

export function parseStatement(reply: ApiReply): Statement | undefined {
  const rows = getRowsIfList<StatementRow>(reply)
  // An empty list still gives a statement, with its balances. Without a list the result is
  // undefined, which the comparison turns into a reason. `markRaw` keeps Vue from tracking the
  // rows, so replace the statement instead of changing it.
  return rows && markRaw({ rows, summary: createStatementSummary(rows, (reply.metadata ?? {}) as Balances) })
}

/**
 * Zero would get "CR" here, so both callers handle a zero balance before they ask for the code.
 */
const getDebitOrCreditCode = (balance: number) => (balance < 0 ? 'DR' : 'CR')

/** For example "1,234.50 DR". */
export function formatBalance(balance: Amount): string {
  const signedAmount = parseAmount(balance)
  return signedAmount ? `${formatMoney(Math.abs(signedAmount))} ${getDebitOrCreditCode(signedAmount)}` : formatMoney(0)
}

/**
 * A zero balance adds no row. The closing balance is negated to land on the opposite side: a
 * credit balance of 120 becomes a "DR" row of 120, which makes the two columns add up to the same
 * total.
 */
export function addBalanceRows({ rows, summary }: Statement): StatementRow[] {
  const createBalanceRow = (remarks: string, signedAmount: number, date_time?: string) =>
    signedAmount
      ? [{ remarks, date_time, type: getDebitOrCreditCode(signedAmount), amount: Math.abs(signedAmount) }]
      : []
  return [
    ...createBalanceRow(LANG.BALANCE_BROUGHT_FORWARD, summary.bbf, summary.bbf_till),
    ...rows,
    ...createBalanceRow(LANG.CLOSING_BALANCE, -summary.balance, summary.balance_date),
  ]
}

/**
 * Starts from the balance brought forward and depends on the order of the rows: 100, then a credit
 * of 50 and a debit of 30, gives 150 and 120. The rows are copied, so the statement itself stays
 * unchanged.
 */
export function addRunningBalance({ rows, summary }: Statement) {
  let balance = summary.bbf
  return rows.map((row) => {
    balance = sumAmounts([balance, calculateByType('CR', [row]), -calculateByType('DR', [row])])
    return { ...row, balance }
  })
}

export const STATEMENT_COLUMNS: Column<StatementRow>[] = [
  dateColumn('date_time', LANG.DATE),
  { key: 'transaction_id', label: LANG.VOUCHER },
  { key: 'account_name', label: LANG.LEDGER_ACCOUNT },
  { key: 'remarks', label: LANG.NARRATION, wide: true },
]
