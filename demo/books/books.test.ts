import { expect, test } from 'vitest'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { OAKWOOD } from '../accounts/people'
import { createMonthDrafts } from '../bill-reports/monthBills'
import type { Call } from '../core/route'
import { dayFromToday } from '../core/sampleHelpers'
import { createSampleSite, getSocietySite } from '../site'
import { cycleHandlers, getCycles } from './cycles'
import { createAgeingReport, getStatement, getTrialBalance } from './figures'
import { getChargeRate } from './rates'
import { getBooks } from './sampleBooks'
import { MAINTENANCE_PLAN, getUnitPlans, SAMPLE_UNITS, getUnits } from './plans'

test("a unit's dues equal the closing balance of its statement, and all debits equal all credits", () => {
  const site = createSampleSite()
  const books = getBooks(site)
  const outstandingSigns = Object.entries(SAMPLE_UNITS).map(([name, unit]) => [
    name,
    Math.sign(books.getOutstanding(unit)),
  ])
  expect(Object.fromEntries(outstandingSigns)).toEqual({
    twoPlans: 1,
    paidUp: 0,
    inArrears: 1,
    inAdvance: -1,
    returnedCheque: 1,
    noPlan: 0,
  })

  const [bill, payment] = [books.bills[40]!, books.payments[70]!]
  books.removeRecord(bill)
  books.removeRecord(books.vouchers.find(({ source }) => source === payment)!)
  expect(books.cancelled.map(({ entry }) => entry)).toEqual([bill, payment])

  for (const unit of getUnits(site)) {
    for (const plan of [undefined, ...getUnitPlans(site, unit).map(({ id }) => id)]) {
      const closing = parseAmount(getStatement(site, unit, plan)[0]?.balance)
      expect(books.getOutstanding(unit, plan), `${unit.flat_no}, plan ${plan}`).toBe(closing)
    }
  }
  expect(sumAmounts(getTrialBalance(site).map(({ balance }) => balance))).toBe(0)
})

test('TDS and GST are booked on separate accounts, and a returned cheque adds no new charge', () => {
  const site = createSampleSite()
  const books = getBooks(site)
  const balances = () =>
    Object.fromEntries(getTrialBalance(site).map(({ account, balance }) => [account.name, balance]))
  const initialBalances = balances()
  const getBalanceChanges = () => {
    const changes = Object.entries(balances()).map(([name, balance]) => [
      name,
      sumAmounts([balance, -initialBalances[name]!]),
    ])
    return Object.fromEntries(changes.filter(([, change]) => change))
  }
  const unit = SAMPLE_UNITS.inArrears
  const getAgeingRow = () => createAgeingReport(site).find(({ flat_no }) => flat_no === unit.flat_no)
  const initialAgeing = getAgeingRow()

  const chequeDetails = { bill_type: MAINTENANCE_PLAN, mode: 'CHEQUE', amount: 1000, data: { TDS: 100 } }
  const cheque = books.addPayment(unit, chequeDetails)
  expect(getBalanceChanges()).toEqual({ 'Current Account': 900, 'TDS Receivable': 100, 'Dues from Residents': -1000 })
  books.returnCheque(cheque, dayFromToday(), 'Insufficient funds')
  expect([getBalanceChanges(), getAgeingRow()]).toEqual([{}, initialAgeing])

  const noteDetails = { type: 'DEBIT', amount: 500, tax: 90, data: { cgst: 45, sgst: 45 } } as const
  books.updatePayment(books.addPayment(unit, noteDetails), { amount: 600 })
  expect(getBalanceChanges()).toEqual({ 'Dues from Residents': 690, 'Other Charges': -600, CGST: -45, SGST: -45 })
})

test('each tower has its own rate, even if the names of two towers begin alike', () => {
  const site = createSampleSite()
  const towers = site.society.constantBySociety.filter(({ type }) => type === 'tower')
  const rules = { tower: Object.fromEntries(towers.map(({ id, name }) => [id, { charge: name.length }])) }
  const rates = ['E1-101', 'E10-101'].map((flat_no) =>
    getChargeRate(site, { id: 1, flat_no }, { charge: 9, rules } as never),
  )
  expect(rates).toEqual([2, 3])
})

test('if the billing cycles name no plan, a bill run uses the plans of each unit, and other societies keep their books', () => {
  const lakeview = createSampleSite()
  const site = getSocietySite(lakeview, OAKWOOD)
  const { cycle: month, bill_type } = getCycles(site).at(-1)!
  const drafts = createMonthDrafts(site, { month: String(month) }).map(({ draft }) => draft)
  expect([bill_type, drafts.length]).toEqual([null, getUnits(site).length])
  for (const draft of drafts) expect(draft).toMatchObject({ bill_type: 1, billing_month: month })
  for (const plan of [{}, { bill_type: null }, { bill_type: 1 }]) {
    const call: Partial<Call> = { body: { cycle: month, ...plan } }
    expect(cycleHandlers.add(call as Call, site), 'a second cycle').toMatchObject({ status: 'error' })
  }
  const { length } = getBooks(lakeview).bills
  getBooks(site).removeRecord(getBooks(site).bills[0]!)
  expect(getBooks(lakeview).bills).toHaveLength(length)
})
