// What an ordinary person brings to the page: a full clipboard, a wheel, a phone's keyboard, a sheet that is still being
// corrected, and a night between two presses.
import { refusal } from '@demo/core/route'
import { mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { getYMD } from '@/common/format/calendarDays'
import { pick, press } from './controls'
import { visit } from './journey'

test('an amount takes the one number in what is pasted, and the wheel neither changes nor leaves it', async () => {
  const { page } = await visit({ as: 'admin' })
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.goto('/admin/#/payment')
  await press(page, 'Add New Payment')
  await page.locator('[aria-label=Unit]:focus').waitFor()
  await page.keyboard.type('A-103')
  await page.keyboard.press('Tab')
  const amount = page.getByRole('spinbutton', { name: 'Amount' }).first()

  const pasted: Record<string, string> = {}
  for (const copy of ['Rs. 1,500', '₹1,25,000.50', 'Rs.250/-', '-₹1,500.00', '1500\t200', '29-12-2026']) {
    await amount.fill('7')
    await page.evaluate((text) => navigator.clipboard.writeText(text), copy)
    await amount.press('Control+A')
    await amount.press('Control+V')
    pasted[copy] = await amount.inputValue()
  }
  expect(pasted).toEqual({
    'Rs. 1,500': '1500',
    '₹1,25,000.50': '125000.50',
    'Rs.250/-': '250',
    '-₹1,500.00': '-1500.00',
    '1500\t200': '7',
    '29-12-2026': '7',
  })
  await page.getByText('it must contain exactly one number').waitFor()

  await page.getByRole('textbox', { name: 'Remarks' }).focus()
  await amount.click()
  for (const digit of '2500') {
    await page.mouse.wheel(0, 20)
    await page.keyboard.press(digit)
  }
  expect(await amount.inputValue()).toBe('2500')
})

/** As a phone's keyboard does, which holds a word back until the next blank. */
async function compose(page: Page, word: string) {
  const keyboard = await page.context().newCDPSession(page)
  for (let end = 1; end <= word.length; end++) {
    const text = word.slice(0, end)
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end })
  }
}

test('a word that a phone still holds back is searched for, and can be saved', async () => {
  const { page, demo } = await visit({ as: 'admin', screen: 'phone' })
  await page.goto('/vantix/#!/site/12/work-order')
  await press(page, /Weekly check of the fire pump WO-/)
  await press(page, 'Add Assignee or Team')
  const picker = page.getByRole('dialog').last()
  await picker.getByRole('searchbox').click()
  await compose(page, 'Ravi')
  await expect.poll(() => picker.getByRole('listitem').count()).toBe(1)
  await page.keyboard.press('Escape')
  await picker.waitFor({ state: 'detached' })

  await page.getByRole('textbox', { name: 'Add a comment' }).click()
  await compose(page, 'Done')
  await press(page, 'Save')
  await expect.poll(() => demo.getBodies('POST ppm/v3/comment')).toMatchObject([{ comment: 'Done' }])
})

test('a sheet that was corrected after it had been chosen is chosen again, and keeps its mapping', async () => {
  const { page, demo } = await visit({ as: 'admin', expected: /was changed/ })
  const folder = mkdtempSync(join(tmpdir(), 'sheets-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const sheet = join(folder, 'staff.xlsx')
  /** Browsers tell the times of a file by the second. */
  const save = (text: string, second: number) => {
    writeFileSync(sheet, text)
    utimesSync(sheet, second, second)
  }
  const route = 'POST form/v1/society/:site/importexceldata'
  const reference = page.getByRole('combobox', { name: 'Reference' })

  save('Row 3', 1)
  await page.goto('/admin/#/import')
  await page.locator('[type=file]').setInputFiles(sheet)
  for (let step = 0; step < 2; step++) await press(page, 'Next')
  await reference.selectOption({ index: 2 })
  const mapped = await reference.inputValue()
  const startImport = async () => {
    await press(page, 'Import')
    await press(page.getByRole('dialog', { name: /not mapped/ }), 'OK')
  }
  const mend = demo.setReply(route, refusal('Row 3: there is no unit.'))
  await startImport()
  await page.getByText('Row 3: there is no unit.').waitFor()
  mend()
  save('Row 3, corrected', 2)
  await startImport()
  await page.getByText('staff.xlsx was changed after you selected it.').waitFor()

  for (let step = 0; step < 2; step++) await press(page, 'Previous')
  await page.locator('[type=file]').setInputFiles(sheet)
  for (let step = 0; step < 2; step++) await press(page, 'Next')
  expect(await reference.inputValue()).toBe(mapped)
  await startImport()
  await page.getByText('The file has been imported.').waitFor()
  expect(demo.getRequests(route)).toHaveLength(2)
})

test('an empty delivery that stood open overnight bears the new date', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  await page.clock.install()
  await page.goto('/stock/#!/stock/receive')
  await pick(page.getByRole('combobox', { name: 'Vendor' }), 'Others')
  await page.clock.fastForward('24:00:00')
  await pick(page.getByRole('combobox', { name: /^Item/ }).last(), 'Street light 45 W')
  await page.getByRole('spinbutton', { name: 'Quantity' }).fill('3')
  await press(page, 'Save')
  const tomorrow = new Date(Date.now() + 86_400_000)
  await expect.poll(() => demo.getBodies('POST ppm/v3/stock/*')).toMatchObject([{ Date: getYMD(tomorrow) }])
})
