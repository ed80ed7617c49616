import { expect, test } from 'vitest'
import { amount, sum } from '@/common/format/money'
import { OAKWOOD } from '../accounts/people'
import { draftsOfMonth } from '../bill-reports/monthBills'
import { sampleSite, siteOf } from '../site'
import { cyclesOf } from './cycles'
import { statementOf, trialBalance } from './figures'
import { booksOf } from './history'
import { plansOf, UNITS, unitsOf } from './plans'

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
      const closing = amount(statementOf(site, unit, plan)[0]?.balance)
      expect(books.outstanding(unit, plan), `${unit.flat_no}, plan ${plan}`).toBe(closing)
    }
  }
  expect(sum(trialBalance(site).map(({ balance }) => balance))).toBe(0)
})

test('where cycles name no plan, a run bills the plans of each unit, in books of its own', () => {
  const lakeview = sampleSite()
  const site = siteOf(lakeview, OAKWOOD)
  const { cycle: month, bill_type } = cyclesOf(site).at(-1)!
  const drafts = draftsOfMonth(site, { month: String(month) }).map(({ draft }) => draft)
  expect([bill_type, drafts.length]).toEqual([null, unitsOf(site).length])
  for (const draft of drafts) expect(draft).toMatchObject({ bill_type: 1, billing_month: month })
  const { length } = booksOf(lakeview).bills
  booksOf(site).reverse(booksOf(site).bills[0]!)
  expect(booksOf(lakeview).bills).toHaveLength(length)
})
