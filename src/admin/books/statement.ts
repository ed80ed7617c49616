import type { Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, parseListReply } from '@/common/http/reply'
import { parseJsonFields } from '@/common/society/jsonFields'
import { getPlanId, type PlanChoice } from '@/common/society/plan'
import { Pages } from '@/common/ui/lists/Pages'
import type { Payment } from './payment'

/** One line of a unit's statement: a bill, a payment, or a debit or credit note. */
export interface StatementLine extends Pick<Payment, 'o_date' | 'o_bank' | 'o_number' | 'remarks'> {
  id?: number
  date: string
  type: 'bill' | 'MANUAL_BILL' | 'payment'
  /** `parseStatementLine` sets this to "RECHARGE" (a payment), "DEBIT" (a debit note) or "CREDIT" (a credit note). */
  type_of_payment?: string | null
  statement_no?: string | number | null
  mode?: string | null
  /** The line's own amount. */
  current: Amount
  /** What the unit owed after this line. */
  balance: Amount
  data?: Record<string, unknown> | null
}

export interface StatementSearch {
  unit: { id: number }
  plan?: PlanChoice
  /** The period is ignored unless both `from` and `to` are set. */
  from?: string
  to?: string
}

const ENTRY_TYPE_LABELS = new Map([
  ['CHARGE', 'DEBIT'],
  ['DISCOUNT', 'CREDIT'],
  ['PAYMENT', 'RECHARGE'],
])

export const getEntryTypeLabel = (type: string) => ENTRY_TYPE_LABELS.get(type) ?? type

function parseStatementLine(sent: object): StatementLine {
  const line = parseJsonFields<StatementLine>(sent, ['data'])
  return line.type_of_payment ? { ...line, type_of_payment: getEntryTypeLabel(line.type_of_payment) } : line
}

/** Returns the service's reply unchanged. `createStatementPages` converts the lines. */
export function requestStatementPage({ unit, plan, from, to }: StatementSearch, page: number, size: number) {
  const query = { bill_type: getPlanId(plan), ...(from && to && { from_date: from, to_date: to }) }
  return DataService.getRequest(encodedPath`billing/houseStatement/${unit.id}/${page}/${size}`, query)
}

async function loadStatementPage(search: StatementSearch, page: number, size: number) {
  const reply = await requestStatementPage(search, page, size)
  const { rows } = parseListReply<object>(reply)
  return isSuccess(reply) && rows.length ? { ...reply, data: rows.map(parseStatementLine) } : reply
}

/**
 * Creates the pages of a unit's statement, with the newest line first. A request never asks for more than
 * `maxRowsPerPage` rows, not even for "Show all".
 * Example: `readonly statement = this.addController(createStatementPages(20))`
 */
export const createStatementPages = (size: number, maxRowsPerPage = Infinity) =>
  new Pages<StatementLine, StatementSearch>(
    (search, page, rowCount) => loadStatementPage(search, page, Math.min(rowCount, maxRowsPerPage)),
    { size },
  )
