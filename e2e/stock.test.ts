import { LAKEVIEW_UUID } from '@demo/maintenance/sites'
import { expect, test } from 'vitest'
import { pickOption, press, pressFirst, rowWith } from './controls'
import { openPage } from './journey'

/** This item is out of stock in the main store, and has no stock history. */
const ITEM = 'Street light 45 W'
const REQUEST_TITLE = 'Lights for the ramp'

test('requested items are ordered, delivered in two parts, issued, and partly returned', async () => {
  const { page } = await openPage({ as: 'admin' })
  const dialog = page.getByRole('dialog').last()
  const row = (text: string) => rowWith(page, text).first()
  const getCombobox = (name: string | RegExp) => page.getByRole('combobox', { name }).last()
  const quantityField = page.getByRole('spinbutton', { name: 'Quantity' })

  /** Waits until the closed dialog has gone back in the history, because that step would cancel the new address. */
  async function openAddress(address: string) {
    await page.waitForFunction(() => !history.state?.backDepth)
    await page.goto(address)
  }

  async function expectStock(expectedStock: number, historyTab: string, movementCount: number) {
    await openAddress('/stock/#!/items')
    await page.getByRole('combobox', { name: 'Category' }).selectOption({ label: 'Electrical' })
    await row(ITEM)
      .getByRole('cell', { name: String(expectedStock), exact: true })
      .waitFor()
    await row(ITEM).getByText(ITEM).click()
    await dialog.getByRole('tab', { name: historyTab }).click()
    await expect.poll(() => dialog.locator('tbody tr').count()).toBe(movementCount)
    await pressFirst(dialog, 'Close')
  }

  async function chooseAction(action: string) {
    await press(row(REQUEST_TITLE), /^Actions/)
    await press(row(REQUEST_TITLE), action)
  }

  async function receiveDelivery(delivered: number) {
    await openAddress('/stock/#!/stock/receive')
    await pickOption(getCombobox('Purchase Order'), REQUEST_TITLE)
    await quantityField.fill(String(delivered))
    await press(page, 'Save')
    await row(`${ITEM} × ${delivered}`).waitFor()
  }

  await openAddress('/purchase/#!/purchase/request/new')
  await page.getByRole('textbox', { name: 'Title' }).fill(REQUEST_TITLE)
  await getCombobox('Suggested Vendor').click()
  await page.getByRole('listbox').getByRole('option').last().click()
  await pickOption(getCombobox('Name'), 'Ravi Kumar')
  await pickOption(getCombobox(/^Item/), ITEM)
  await quantityField.fill('12')
  await press(page, 'Create')

  await chooseAction('Approve')
  await quantityField.fill('10')
  await press(dialog, 'Approve')
  await press(dialog, 'Approve Request')
  await row(REQUEST_TITLE).getByText('APPROVED').waitFor()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0)

  await openAddress('/purchase/#!/purchase/requests/approved')
  await chooseAction('Create Po')
  await press(dialog, 'Create')
  await row(REQUEST_TITLE).getByText('16,500.00').waitFor()
  await chooseAction('Release')
  await press(dialog, 'Release Order')
  await row(REQUEST_TITLE).getByText('RELEASED').waitFor()

  await receiveDelivery(4)
  await expectStock(4, 'Receive', 1)
  await receiveDelivery(6)
  await expectStock(10, 'Receive', 2)

  await openAddress('/stock/#!/stock/issue')
  await pickOption(getCombobox(/^Item/), ITEM)
  await quantityField.fill('11')
  expect(await quantityField.inputValue()).toBe('10')
  await quantityField.fill('7')
  await press(page, 'Save')
  await row(`${ITEM} × 7`).waitFor()
  await expectStock(3, 'Issue', 1)

  await openAddress('/stock/#!/issue')
  await press(row(ITEM), 'Return Items')
  await pickOption(getCombobox(/^Item/), ITEM)
  await quantityField.fill('2')
  await press(dialog, 'Save')
  await row(ITEM).getByRole('cell', { name: '2', exact: true }).waitFor()
  await expectStock(5, 'Issue', 1)

  await openAddress('/purchase/#!/purchase/order')
  await row(REQUEST_TITLE).getByText('10 / 10').waitFor()
})

test('among 10,000 items, twenty lines are entered from the keyboard alone', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  for (let n = 0; n < 10_000; n++)
    demo.site.graph.add('ITEM', LAKEVIEW_UUID, { Name: `Spare ${n} x`, 'Purchase Price': 1.5 })

  await page.goto('/purchase/#!/purchase/request/new')
  await page.getByRole('combobox', { name: /^Item/ }).focus()
  for (let line = 1; line <= 20; line++) {
    await page.keyboard.insertText(`Spare ${line * 499} x`)
    await page.getByRole('option', { name: `Spare ${line * 499} x` }).waitFor()
    await page.keyboard.press('Enter')
    await page.keyboard.type('2')
    // Enter moves through quantity, priority, price and remarks to the next line.
    for (let input = 0; input < 4; input++) await page.keyboard.press('Enter')
  }
  await page.getByText('60.00').waitFor()
})
