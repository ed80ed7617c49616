// Situations around the page: pasted texts, the mouse wheel, a phone's keyboard, a file that changes after it was
// selected, and a page that stays open overnight.
import { refusal } from '@demo/core/route'
import { mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { getYMD } from '@/common/format/calendarDays'
import { pickOption, press } from './controls'
import { openPage } from './journey'

test('an amount field takes the only number of a pasted text, and ignores the mouse wheel', async () => {
  const { page } = await openPage({ as: 'admin' })
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.goto('/admin/#/payment')
  await press(page, 'Add New Payment')
  await page.locator('[aria-label=Unit]:focus').waitFor()
  await page.keyboard.type('A-103')
  await page.keyboard.press('Tab')
  const amount = page.getByRole('spinbutton', { name: 'Amount' }).first()

  const valuesAfterPaste: Record<string, string> = {}
  for (const clipboardText of ['Rs. 1,500', '₹1,25,000.50', 'Rs.250/-', '-₹1,500.00', '1500\t200', '29-12-2026']) {
    await amount.fill('7')
    await page.evaluate((text) => navigator.clipboard.writeText(text), clipboardText)
    await amount.press('Control+A')
    await amount.press('Control+V')
    valuesAfterPaste[clipboardText] = await amount.inputValue()
  }
  expect(valuesAfterPaste).toEqual({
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

/** Types like a phone's keyboard, which does not commit a word before the next space. */
async function composeWord(page: Page, word: string) {
  const devTools = await page.context().newCDPSession(page)
  for (let end = 1; end <= word.length; end++) {
    const text = word.slice(0, end)
    await devTools.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end })
  }
}

test('a word that a phone has not committed yet is searched for, and can be saved', async () => {
  const { page, demo } = await openPage({ as: 'admin', screen: 'phone' })
  await page.goto('/vantix/#!/site/12/work-order')
  await press(page, /Weekly check of the fire pump WO-/)
  await press(page, 'Add Assignee or Team')
  const picker = page.getByRole('dialog').last()
  await picker.getByRole('searchbox').click()
  await composeWord(page, 'Ravi')
  await expect.poll(() => picker.getByRole('listitem').count()).toBe(1)
  await page.keyboard.press('Escape')
  await picker.waitFor({ state: 'detached' })

  await page.getByRole('textbox', { name: 'Add a comment' }).click()
  await composeWord(page, 'Done')
  await press(page, 'Save')
  await expect.poll(() => demo.getBodies('POST ppm/v3/comment')).toMatchObject([{ comment: 'Done' }])
})

test('a sheet that has changed must be selected again, and keeps the mapping of its columns', async () => {
  const { page, demo } = await openPage({ as: 'admin', expectedErrors: /was changed/ })
  const folder = mkdtempSync(join(tmpdir(), 'sheets-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const sheet = join(folder, 'staff.xlsx')
  /** Sets the time of the change as well, because browsers notice a change only if it is in another second. */
  const writeSheet = (text: string, modifiedAtSecond: number) => {
    writeFileSync(sheet, text)
    utimesSync(sheet, modifiedAtSecond, modifiedAtSecond)
  }
  const route = 'POST form/v1/society/:site/importexceldata'
  const reference = page.getByRole('combobox', { name: 'Reference' })

  writeSheet('Row 3', 1)
  await page.goto('/admin/#/import')
  await page.locator('[type=file]').setInputFiles(sheet)
  for (let step = 0; step < 2; step++) await press(page, 'Next')
  await reference.selectOption({ index: 2 })
  const mappedColumn = await reference.inputValue()
  const startImport = async () => {
    await press(page, 'Import')
    await press(page.getByRole('dialog', { name: /not mapped/ }), 'OK')
  }
  const restoreReply = demo.setReply(route, refusal('Row 3: there is no unit.'))
  await startImport()
  await page.getByText('Row 3: there is no unit.').waitFor()
  restoreReply()
  writeSheet('Row 3, corrected', 2)
  await startImport()
  await page.getByText('staff.xlsx was changed after you selected it.').waitFor()

  for (let step = 0; step < 2; step++) await press(page, 'Previous')
  await page.locator('[type=file]').setInputFiles(sheet)
  for (let step = 0; step < 2; step++) await press(page, 'Next')
  expect(await reference.inputValue()).toBe(mappedColumn)
  await startImport()
  await page.getByText('The file has been imported.').waitFor()
  expect(demo.getRequests(route)).toHaveLength(2)
})

test('an empty delivery form that stays open overnight gets the new date', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  await page.clock.install()
  await page.goto('/stock/#!/stock/receive')
  await pickOption(page.getByRole('combobox', { name: 'Vendor' }), 'Others')
  await page.clock.fastForward('24:00:00')
  await pickOption(page.getByRole('combobox', { name: /^Item/ }).last(), 'Street light 45 W')
  await page.getByRole('spinbutton', { name: 'Quantity' }).fill('3')
  await press(page, 'Save')
  const tomorrow = new Date(Date.now() + 86_400_000)
  await expect.poll(() => demo.getBodies('POST ppm/v3/stock/*')).toMatchObject([{ Date: getYMD(tomorrow) }])
})
