// A unit's summary and ledgers, worked out from the books.
import type { StatementLine } from '@/admin/books/statement'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { asText } from '../books/draftBill'
import { statementOf } from '../books/figures'
import { booksOf } from '../books/history'
import { findUnit, plansOf } from '../books/plans'
import { ofUnit } from '../books/routes'
import { applyFilters, createPeriodFilters, stringifyFields } from '../core/collection'
import { acknowledge, pagedReply, refusal, success, type Handler, type Routes } from '../core/route'

const summary = ofUnit((unit, { query }, site) => {
  const plan = Number(query.bill_type)
  const books = booksOf(site)
  const last = books.bills.findLast(({ user_id, bill_type }) => user_id === unit.id && (!plan || bill_type === plan))
  if (!last) return refusal('This unit has no bill yet.')
  const { bill_no, bill_date, bill_due_date } = last
  const [bal_amt, asked] = [books.outstanding(unit, plan), books.outstanding(unit, plan, bill_date)]
  const paid_amount = asText(Math.max(0, sumAmounts([asked, -parseAmount(bal_amt)])))
  return success({ bill_no, bill_date, bill_due_date, amount: asText(asked), paid_amount, bal_amt: asText(bal_amt) })
})

const ledgers: Handler = (call, site) => {
  const unit = findUnit(site, call.query.flat_no)
  if (!unit) return refusal('There is no such unit.')
  const dates = createPeriodFilters<StatementLine>(({ date }) => date)
  return success(
    plansOf(site, unit).map(({ id, name }) => {
      const { data } = pagedReply(applyFilters(statementOf(site, unit, id), dates, call, site), call)
      return { bill_type: { id, name }, hs: { data: data.map((line) => stringifyFields(line, ['data'])) } }
    }),
  )
}

export const unitAccountRoutes: Routes = {
  'GET main/billing/summary/user/:unit': summary,
  'GET main/billing/houseStatements': ledgers,
  'POST main/sendledger': acknowledge('The ledger has been sent by e-mail.'),
  'POST message/v2/sendemailviatemplate': acknowledge('The e-mail is on its way.'),
}
