import { getBooks } from '@demo/books/sampleBooks'
import { ELECTRICITY_PLAN, SAMPLE_UNITS } from '@demo/books/plans'
import { expect, test } from 'vitest'
import { getBillTotal } from '@/admin/books/bill'
import { formatMoney } from '@/common/format/money'
import { openPage } from './journey'

test('a resident lands at home, pays one plan, and reaches bills and payments', async () => {
  const { page, demo } = await openPage({ as: 'resident', screen: 'phone', storage: { pn_current_count: '2' } })
  const owed = getBooks(demo.site).getOutstanding(SAMPLE_UNITS.twoPlans, ELECTRICITY_PLAN)

  await page.goto('/admin/#/login')
  // The bell is shown only if there are new comments. Opening it marks them as read.
  await page.getByRole('button', { name: 'Latest comments (2)' }).click()
  await page.getByRole('button', { name: 'Latest comments', exact: true }).click()
  const planEntry = page.getByRole('listitem').filter({ hasText: formatMoney(owed) })
  await planEntry.getByRole('button', { name: 'Pay Now' }).click()
  const [gateway] = await Promise.all([page.waitForEvent('popup'), page.getByLabel('Amount').press('Enter')])
  await gateway.waitForURL(/requestpayment/)
  const { amount, bill_type } = Object.fromEntries(new URL(gateway.url()).searchParams)
  expect([amount, bill_type].map(Number)).toEqual([Math.ceil(owed), ELECTRICITY_PLAN])
  await gateway.close()

  const { bills, payments } = getBooks(demo.site)
  const isOfResident = ({ flat_no }: { flat_no: string }) => flat_no === SAMPLE_UNITS.twoPlans.flat_no
  const accountMenu = page.getByRole('navigation', { name: 'My account' })
  await accountMenu.getByRole('link', { name: 'Bills' }).click()
  // Look only at rows, because the home screen shows the same amount elsewhere.
  await page
    .getByRole('row')
    .getByText(formatMoney(getBillTotal(bills.findLast(isOfResident)!)))
    .first()
    .waitFor()
  await page.goBack()
  await accountMenu.getByRole('link', { name: 'Payments' }).click()
  await page
    .getByText(formatMoney(payments.findLast(isOfResident)!.amount))
    .first()
    .waitFor()
})
