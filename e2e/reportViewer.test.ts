import { getBooks } from '@demo/books/sampleBooks'
import { getLinkKey } from '@demo/links/linkedDocuments'
import { expect, test } from 'vitest'
import { getBillTotal } from '@/admin/books/bill'
import { formatMoney } from '@/common/format/money'
import { openPage } from './journey'

const createDocumentLink = (route: string, id: number, key = getLinkKey(4)) =>
  `/admin/report.html#/${route}?uid=4&id=${id}&key=${key}&sid=12&billtype=1`

test('a receipt opens by its link without signing in, and not with a wrong key', async () => {
  const { page, demo } = await openPage({ screen: 'phone' })
  const payment = getBooks(demo.site).payments.find(({ user_id }) => user_id === 4)!
  await page.goto(createDocumentLink('receipt', payment.id))
  expect(await page.locator('.due strong').innerText()).toBe(`₹${formatMoney(payment.amount)}`)
  expect(await page.evaluate(() => localStorage.length)).toBe(0)

  await page.goto(createDocumentLink('receipt', payment.id, '1234567890'))
  await page.getByText('This link is not valid.').waitFor()
  expect(await page.locator('.document').count()).toBe(0)
})

test("a bill is drawn before the PDF renderer is notified, and the browser's session is not used", async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const bill = getBooks(demo.site).bills.find(({ user_id }) => user_id === 4)!
  await page.addInitScript(`
    const getItem = Storage.prototype.getItem
    Storage.prototype.getItem = function (key) {
      if (key !== 'lang') console.error('The viewer read ' + key)
      return getItem.call(this, key)
    }
    window.callPhantom = () => (window.drawnText = document.querySelector('.stored-markup > div').shadowRoot.textContent)`)
  await page.goto(createDocumentLink('bill', bill.id))
  expect(await (await page.waitForFunction('window.drawnText')).jsonValue()).toContain(formatMoney(getBillTotal(bill)))

  await page.goto('/admin/report.html#/?sid=12&startDate=2020-01-01')
  await page.getByRole('table').waitFor()
  expect(demo.requests.filter(({ user }) => user)).toEqual([])
})
