// Requests for data that several areas of the client load. All other requests are in the routes of their own area.
import { BILL_JSON_FIELDS, type Bill } from '@/admin/books/bill'
import { PAYMENT_JSON_FIELDS, type Payment } from '@/admin/books/payment'
import type { StatementLine } from '@/admin/books/statement'
import { PLAN_JSON_FIELDS, type Plan } from '@/common/society/plan'
import { applyFilters, createPeriodFilters, LIST_FORMATS, stringifyFields, type Filter } from '../core/crudHandlers'
import { csvReply, withRecord, pagedReply, success, type Handler, type Routes } from '../core/route'
import { accountHandlers, BANKS } from './accounts'
import { getCharges, toChargeRow } from './charges'
import { cycleHandlers } from './cycles'
import { toAmountText } from './calculateBill'
import { createAgeingReport, getUnitsWithDues, getStatement } from './figures'
import { getBooks } from './sampleBooks'
import { findUnit, getUnitPlans } from './plans'
import { taxHandlers } from './taxes'

export const PAYMENT_FILTERS: Record<string, Filter<Payment>> = {
  id: 'id',
  user_id: 'user_id',
  bill_type: 'bill_type',
  type: 'type',
  status: 'status',
  o_bank: 'o_bank',
  reference_id: 'reference_id',
  mode: ({ mode }, value) => mode === value.toUpperCase(),
  /** The beginning of a unit number, such as a cluster or a tower. `flat_no_x` contains complete unit numbers. */
  flat_no: ({ flat_no }, start) => flat_no.startsWith(start),
  flat_no_x: ({ flat_no }, units) => units.split(',').includes(flat_no),
  ...createPeriodFilters<Payment>((payment) => payment.transaction_date_time),
}

/** Mini bills are sent without a plan. Only the books store one, because they keep all amounts by plan. */
export const toBillRow = (bill: Bill) =>
  stringifyFields(bill.generated_date ? { ...bill, bill_type: null } : bill, BILL_JSON_FIELDS)

export const toPaymentRow = (payment: Payment) => stringifyFields(payment, PAYMENT_JSON_FIELDS)

const createPlanListReply = (plans: Plan[]) => success(plans.map((plan) => stringifyFields(plan, PLAN_JSON_FIELDS)))

/** For routes with `:unit`, which is a user id or a unit number. The id of a family member finds the family's unit. */
export const withUnit = withRecord('unit', ({ params }, site) => {
  const familyMember = site.users.find(({ id, role }) => role === 'member' && id === Number(params.unit))
  return findUnit(site, familyMember?.flat_no ?? params.unit)
})

const listPayments: Handler = (call, site) => {
  const payments = applyFilters(getBooks(site).payments, PAYMENT_FILTERS, call, site).reverse()
  payments.sort((one, other) => other.transaction_date_time.localeCompare(one.transaction_date_time))
  return LIST_FORMATS.envelope(payments.map(toPaymentRow), call)
}

const getOutstanding = withUnit((unit, { query, params }, site) => {
  const plan = Number(query.bill_type ?? query.billType)
  if (plan && !getUnitPlans(site, unit).some(({ id }) => id === plan)) return { status: 'error', data: ['ERBL18'] }
  const balance = getBooks(site).getOutstanding(unit, plan, params.until)
  return success({ balance: toAmountText(balance), amount: toAmountText(Math.max(0, balance)) })
})

/** Also includes plans that the unit has left, if it still owes money on them. */
const listOutstandingByPlan = withUnit((unit, _, site) => {
  const currentPlans = getUnitPlans(site, unit)
  const dues = site.society.billTypes.map((plan) => ({ plan, due: getBooks(site).getOutstanding(unit, plan.id) }))
  const relevantDues = dues.filter(({ plan, due }) => currentPlans.includes(plan) || due > 0)
  return success(relevantDues.map(({ plan, due }) => ({ bill_type: plan.id, balance: toAmountText(due) })))
})

const listStatement = withUnit((unit, call, site) => {
  const lines = getStatement(site, unit, Number(call.query.bill_type))
  const linesInPeriod = applyFilters(
    lines,
    createPeriodFilters<StatementLine>(({ date }) => date),
    call,
    site,
  )
  const { data } = pagedReply(linesInPeriod, call)
  return {
    ...success(data.map((line) => stringifyFields(line, ['data']))),
    metadata: { totalCount: linesInPeriod.length },
  }
})

const exportDues: Handler = (_, site) =>
  csvReply(
    getUnitsWithDues(site).map(({ unit, due }) => ({ Unit: unit.flat_no, Name: unit.name, Due: toAmountText(due) })),
  )

export const bookRoutes: Routes = {
  'GET main/getTax': taxHandlers.list(),
  'GET main/getAllChargesName': (_, site) => success(getCharges(site).map((charge) => toChargeRow(site, charge))),
  'GET main/getBillingCycle': cycleHandlers.list(),
  'GET main/getBillingCycle/:month': cycleHandlers.list(),
  'GET main/getBillType/:society': (_, { society }) => createPlanListReply(society.billTypes),
  'GET main/:society/userbilltype': (_, { society }) => createPlanListReply(society.billTypes),
  'GET main/getUserBillType/:society/:unit': withUnit((unit, _, site) => createPlanListReply(getUnitPlans(site, unit))),

  'GET main/lastBillMonth': (_, site) => Math.max(0, ...getBooks(site).bills.map((bill) => Number(bill.billing_month))),
  'GET main/bill/:id': ({ params }, site) =>
    getBooks(site)
      .bills.filter(({ id }) => id === Number(params.id))
      .map(toBillRow),
  'GET main/lastBillByFlat/:unit': ({ params, query }, site) =>
    getBooks(site)
      .bills.filter(({ flat_no }) => flat_no === params.unit)
      .filter(({ bill_type }) => !query.bill_type || bill_type === Number(query.bill_type))
      .slice(-1)
      .map(toBillRow),

  'GET main/getOutstandingBalance/:unit': getOutstanding,
  'GET main/getOutstandingBalance/:unit/:until': getOutstanding,
  'GET main/getAllBillTypeOutstandingBalance/:unit': listOutstandingByPlan,
  'GET main/billing/houseStatement/:unit/:page/:perPage': listStatement,
  'GET main/getAging': exportDues,
  'GET main/v2/getAging': (call, site) =>
    call.query.export === '0' ? createAgeingReport(site, Number(call.query.bill_type)) : exportDues(call, site),

  'GET main/bankNames': () => BANKS,
  'GET payment/v1/society/:society/getpayments': listPayments,
  'POST payment/v1/society/:society/getpayments': listPayments,
  'GET payment/v1/society/:society/getaccounts': accountHandlers.list(),
  'POST payment/v1/society/:society/getaccounts': accountHandlers.list(),
}
