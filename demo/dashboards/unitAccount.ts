// A unit's bill summary and its ledgers, computed from the books.
import type { StatementLine } from '@/admin/books/statement'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { toAmountText } from '../books/calculateBill'
import { getStatement } from '../books/figures'
import { getBooks } from '../books/sampleBooks'
import { findUnit, getUnitPlans } from '../books/plans'
import { withUnit } from '../books/routes'
import { applyFilters, createPeriodFilters, stringifyFields } from '../core/crudHandlers'
import { acknowledge, pagedReply, refusal, success, type Handler, type Routes } from '../core/route'

const getBillSummary = withUnit((unit, { query }, site) => {
  const plan = Number(query.bill_type)
  const books = getBooks(site)
  const lastBill = books.bills.findLast(
    ({ user_id, bill_type }) => user_id === unit.id && (!plan || bill_type === plan),
  )
  if (!lastBill) return refusal('This unit has no bill yet.')
  const { bill_no, bill_date, bill_due_date } = lastBill
  const [bal_amt, amountWhenBilled] = [books.getOutstanding(unit, plan), books.getOutstanding(unit, plan, bill_date)]
  const paid_amount = toAmountText(Math.max(0, sumAmounts([amountWhenBilled, -parseAmount(bal_amt)])))
  return success({
    bill_no,
    bill_date,
    bill_due_date,
    amount: toAmountText(amountWhenBilled),
    paid_amount,
    bal_amt: toAmountText(bal_amt),
  })
})

const listLedgers: Handler = (call, site) => {
  const unit = findUnit(site, call.query.flat_no)
  if (!unit) return refusal('There is no such unit.')
  const dateFilters = createPeriodFilters<StatementLine>(({ date }) => date)
  return success(
    getUnitPlans(site, unit).map(({ id, name }) => {
      const { data } = pagedReply(applyFilters(getStatement(site, unit, id), dateFilters, call, site), call)
      return { bill_type: { id, name }, hs: { data: data.map((line) => stringifyFields(line, ['data'])) } }
    }),
  )
}

export const unitAccountRoutes: Routes = {
  'GET main/billing/summary/user/:unit': getBillSummary,
  'GET main/billing/houseStatements': listLedgers,
  'POST main/sendledger': acknowledge('The ledger has been sent by e-mail.'),
  'POST message/v2/sendemailviatemplate': acknowledge('The e-mail is on its way.'),
}
