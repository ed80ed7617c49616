import { getBooks } from '@demo/books/history'
import { ELECTRICITY, UNITS } from '@demo/books/plans'
import { expect, test } from 'vitest'
import { getBillTotal } from '@/admin/books/bill'
import { formatMoney } from '@/common/format/money'
import { visit } from './journey'

test('a resident lands at home, pays one plan, and reaches bills and payments', async () => {
  const { page, demo } = await visit({ as: 'resident', screen: 'phone', storage: { pn_current_count: '2' } })
  const owed = getBooks(demo.site).getOutstanding(UNITS.twoPlans, ELECTRICITY)

  await page.goto('/admin/#/login')
  // Only residents with something new have a bell, and reading it leaves nothing new.
  await page.getByRole('button', { name: 'Latest comments (2)' }).click()
  await page.getByRole('button', { name: 'Latest comments', exact: true }).click()
  const plan = page.getByRole('listitem').filter({ hasText: formatMoney(owed) })
  await plan.getByRole('button', { name: 'Pay Now' }).click()
  const [gateway] = await Promise.all([page.waitForEvent('popup'), page.getByLabel('Amount').press('Enter')])
  await gateway.waitForURL(/requestpayment/)
  const { amount, bill_type } = Object.fromEntries(new URL(gateway.url()).searchParams)
  expect([amount, bill_type].map(Number)).toEqual([Math.ceil(owed), ELECTRICITY])
  await gateway.close()

  const { bills, payments } = getBooks(demo.site)
  const isOwn = ({ flat_no }: { flat_no: string }) => flat_no === UNITS.twoPlans.flat_no
  const account = page.getByRole('navigation', { name: 'My account' })
  await account.getByRole('link', { name: 'Bills' }).click()
  // The home shows the same amount, but in no row.
  await page
    .getByRole('row')
    .getByText(formatMoney(getBillTotal(bills.findLast(isOwn)!)))
    .first()
    .waitFor()
  await page.goBack()
  await account.getByRole('link', { name: 'Payments' }).click()
  await page
    .getByText(formatMoney(payments.findLast(isOwn)!.amount))
    .first()
    .waitFor()
})
