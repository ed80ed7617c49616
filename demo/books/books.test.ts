import { expect, test } from 'vitest'
import { amount, sum } from '@/common/format/money'
import { sampleSite } from '../site'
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
