import type { Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, parseListReply } from '@/common/http/reply'
import { parseJsonFields } from '@/common/society/jsonFields'
import { getPlanId, type PlanChoice } from '@/common/society/plan'
import { Pages } from '@/common/ui/lists/Pages'
import type { Payment } from './payment'

/** A bill, a payment or a note in a unit's account. */
export interface StatementLine extends Pick<Payment, 'o_date' | 'o_bank' | 'o_number' | 'remarks'> {
  id?: number
  date: string
  type: 'bill' | 'MANUAL_BILL' | 'payment'
  /** Once read: "DEBIT", "CREDIT", or "RECHARGE" for a payment. */
  type_of_payment?: string | null
  statement_no?: string | number | null
  mode?: string | null
  /** The line's own amount. */
  current: Amount
  /** What the unit owed after it. */
  balance: Amount
  data?: Record<string, unknown> | null
}

export interface StatementSearch {
  unit: { id: number }
  plan?: PlanChoice
  /** A period counts only with both its ends. */
  from?: string
  to?: string
}

const SHOWN_AS = new Map([
  ['CHARGE', 'DEBIT'],
  ['DISCOUNT', 'CREDIT'],
  ['PAYMENT', 'RECHARGE'],
])

/** The word under which residents know a kind of entry. */
export const getEntryTypeLabel = (type: string) => SHOWN_AS.get(type) ?? type

function readStatementLine(sent: object): StatementLine {
  const line = parseJsonFields<StatementLine>(sent, ['data'])
  return line.type_of_payment ? { ...line, type_of_payment: getEntryTypeLabel(line.type_of_payment) } : line
}

/** One page, as the service sends it. */
export function getStatement({ unit, plan, from, to }: StatementSearch, page: number, size: number) {
  const query = { bill_type: getPlanId(plan), ...(from && to && { from_date: from, to_date: to }) }
  return DataService.getRequest(encodedPath`billing/houseStatement/${unit.id}/${page}/${size}`, query)
}

async function statementPage(search: StatementSearch, page: number, size: number) {
  const reply = await getStatement(search, page, size)
  const { rows } = parseListReply<object>(reply)
  return isSuccess(reply) && rows.length ? { ...reply, data: rows.map(readStatementLine) } : reply
}

/**
 * A unit's account, the newest line first: `readonly statement = this.has(statementPages(20))`. No page is asked for
 * with more than `most` rows, also where all are shown.
 */
export const createStatementPages = (size: number, most = Infinity) =>
  new Pages<StatementLine, StatementSearch>(
    (search, page, asked) => statementPage(search, page, Math.min(asked, most)),
    { size },
  )
