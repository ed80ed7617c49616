import { expect, test } from 'vitest'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { OAKWOOD } from '../accounts/people'
import { draftsOfMonth } from '../bill-reports/monthBills'
import type { Call } from '../core/route'
import { dayFromToday } from '../core/sample'
import { sampleSite, getSocietySite } from '../site'
import { cycleRegister, cyclesOf } from './cycles'
import { ageingOf, statementOf, trialBalance } from './figures'
import { booksOf } from './history'
import { MAINTENANCE, plansOf, UNITS, unitsOf } from './plans'

test("each unit's outstanding is its statement's closing balance, and debits equal credits", () => {
  const site = sampleSite()
  const books = booksOf(site)
  const owed = Object.entries(UNITS).map(([name, unit]) => [name, Math.sign(books.outstanding(unit))])
  expect(Object.fromEntries(owed)).toEqual({
    twoPlans: 1,
    paidUp: 0,
    inArrears: 1,
    inAdvance: -1,
    returnedCheque: 1,
    noPlan: 0,
  })

  const [bill, payment] = [books.bills[40]!, books.payments[70]!]
  books.reverse(bill)
  books.reverse(books.vouchers.find(({ source }) => source === payment)!)
  expect(books.cancelled.map(({ entry }) => entry)).toEqual([bill, payment])

  for (const unit of unitsOf(site)) {
    for (const plan of [undefined, ...plansOf(site, unit).map(({ id }) => id)]) {
      const closing = parseAmount(statementOf(site, unit, plan)[0]?.balance)
      expect(books.outstanding(unit, plan), `${unit.flat_no}, plan ${plan}`).toBe(closing)
    }
  }
  expect(sumAmounts(trialBalance(site).map(({ balance }) => balance))).toBe(0)
})

test('TDS and the GST of notes have accounts of their own, and a returned cheque is no new charge', () => {
  const site = sampleSite()
  const books = booksOf(site)
  const balances = () => Object.fromEntries(trialBalance(site).map(({ account, balance }) => [account.name, balance]))
  const before = balances()
  const changed = () => {
    const moved = Object.entries(balances()).map(([name, balance]) => [name, sumAmounts([balance, -before[name]!])])
    return Object.fromEntries(moved.filter(([, more]) => more))
  }
  const unit = UNITS.inArrears
  const ages = () => ageingOf(site).find(({ flat_no }) => flat_no === unit.flat_no)
  const owed = ages()

  const paid = { bill_type: MAINTENANCE, mode: 'CHEQUE', amount: 1000, data: { TDS: 100 } }
  const cheque = books.recordPayment(unit, paid)
  expect(changed()).toEqual({ 'Current Account': 900, 'TDS Receivable': 100, 'Dues from Residents': -1000 })
  books.returnCheque(cheque, dayFromToday(), 'Insufficient funds')
  expect([changed(), ages()]).toEqual([{}, owed])

  const note = { type: 'DEBIT', amount: 500, tax: 90, data: { cgst: 45, sgst: 45 } } as const
  books.amendPayment(books.recordPayment(unit, note), { amount: 600 })
  expect(changed()).toEqual({ 'Dues from Residents': 690, 'Other Charges': -600, CGST: -45, SGST: -45 })
})

test('where cycles name no plan, a run bills the plans of each unit, in books of its own', () => {
  const lakeview = sampleSite()
  const site = getSocietySite(lakeview, OAKWOOD)
  const { cycle: month, bill_type } = cyclesOf(site).at(-1)!
  const drafts = draftsOfMonth(site, { month: String(month) }).map(({ draft }) => draft)
  expect([bill_type, drafts.length]).toEqual([null, unitsOf(site).length])
  for (const draft of drafts) expect(draft).toMatchObject({ bill_type: 1, billing_month: month })
  for (const plan of [{}, { bill_type: null }, { bill_type: 1 }]) {
    const call: Partial<Call> = { body: { cycle: month, ...plan } }
    expect(cycleRegister.add(call as Call, site), 'a second cycle').toMatchObject({ status: 'error' })
  }
  const { length } = booksOf(lakeview).bills
  booksOf(site).reverse(booksOf(site).bills[0]!)
  expect(booksOf(lakeview).bills).toHaveLength(length)
})
