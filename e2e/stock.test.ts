import { LAKEVIEW_UUID } from '@demo/maintenance/sites'
import { expect, test } from 'vitest'
import { pick, press, pressFirst, rowWith } from './controls'
import { visit } from './journey'

/** Out of stock in the main store, and never moved. */
const ITEM = 'Street light 45 W'
const TITLE = 'Lights for the ramp'

test('a request becomes an order, comes in two deliveries, is issued and partly returned', async () => {
  const { page } = await visit({ as: 'admin' })
  const dialog = page.getByRole('dialog').last()
  const row = (text: string) => rowWith(page, text).first()
  const box = (name: string | RegExp) => page.getByRole('combobox', { name }).last()
  const quantity = page.getByRole('spinbutton', { name: 'Quantity' })

  /** A test is quicker than any person: its next address would overtake the Back that a closed dialog takes. */
  async function open(address: string) {
    await page.waitForFunction(() => !history.state?.backDepth)
    await page.goto(address)
  }

  async function expectStock(held: number, history: string, movements: number) {
    await open('/stock/#!/items')
    await page.getByRole('combobox', { name: 'Category' }).selectOption({ label: 'Electrical' })
    await row(ITEM)
      .getByRole('cell', { name: String(held), exact: true })
      .waitFor()
    await row(ITEM).getByText(ITEM).click()
    await dialog.getByRole('tab', { name: history }).click()
    await expect.poll(() => dialog.locator('tbody tr').count()).toBe(movements)
    await pressFirst(dialog, 'Close')
  }

  async function act(action: string) {
    await press(row(TITLE), /^Actions/)
    await press(row(TITLE), action)
  }

  async function receive(delivered: number) {
    await open('/stock/#!/stock/receive')
    await pick(box('Purchase Order'), TITLE)
    await quantity.fill(String(delivered))
    await press(page, 'Save')
    await row(`${ITEM} × ${delivered}`).waitFor()
  }

  await open('/purchase/#!/purchase/request/new')
  await page.getByRole('textbox', { name: 'Title' }).fill(TITLE)
  await box('Suggested Vendor').click()
  await page.getByRole('listbox').getByRole('option').last().click()
  await pick(box('Name'), 'Ravi Kumar')
  await pick(box(/^Item/), ITEM)
  await quantity.fill('12')
  await press(page, 'Create')

  await act('Approve')
  await quantity.fill('10')
  await press(dialog, 'Approve')
  await press(dialog, 'Approve Request')
  await row(TITLE).getByText('APPROVED').waitFor()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0)

  await open('/purchase/#!/purchase/requests/approved')
  await act('Create Po')
  await press(dialog, 'Create')
  await row(TITLE).getByText('16,500.00').waitFor()
  await act('Release')
  await press(dialog, 'Release Order')
  await row(TITLE).getByText('RELEASED').waitFor()

  await receive(4)
  await expectStock(4, 'Receive', 1)
  await receive(6)
  await expectStock(10, 'Receive', 2)

  await open('/stock/#!/stock/issue')
  await pick(box(/^Item/), ITEM)
  await quantity.fill('11')
  expect(await quantity.inputValue()).toBe('10')
  await quantity.fill('7')
  await press(page, 'Save')
  await row(`${ITEM} × 7`).waitFor()
  await expectStock(3, 'Issue', 1)

  await open('/stock/#!/issue')
  await press(row(ITEM), 'Return Items')
  await pick(box(/^Item/), ITEM)
  await quantity.fill('2')
  await press(dialog, 'Save')
  await row(ITEM).getByRole('cell', { name: '2', exact: true }).waitFor()
  await expectStock(5, 'Issue', 1)

  await open('/purchase/#!/purchase/order')
  await row(TITLE).getByText('10 / 10').waitFor()
})

test('among 10,000 items, twenty lines are entered from the keyboard alone', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  for (let n = 0; n < 10_000; n++)
    demo.site.graph.add('ITEM', LAKEVIEW_UUID, { Name: `Spare ${n} x`, 'Purchase Price': 1.5 })

  await page.goto('/purchase/#!/purchase/request/new')
  await page.getByRole('combobox', { name: /^Item/ }).focus()
  for (let line = 1; line <= 20; line++) {
    await page.keyboard.insertText(`Spare ${line * 499} x`)
    await page.getByRole('option', { name: `Spare ${line * 499} x` }).waitFor()
    await page.keyboard.press('Enter')
    await page.keyboard.type('2')
    // Past quantity, priority, price and remarks.
    for (let input = 0; input < 4; input++) await page.keyboard.press('Enter')
  }
  await page.getByText('60.00').waitFor()
})
