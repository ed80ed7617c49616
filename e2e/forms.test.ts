import { expect, test } from 'vitest'
import { button, press, rowWith } from './controls'
import { openPage } from './journey'

test('a form is corrected from the keyboard alone', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const readFocusedField = () => page.locator('label:focus-within').innerText()
  await page.goto('/admin/#/complaint')
  await page.getByRole('button', { name: 'New Complaint' }).click()
  const form = page.getByRole('dialog', { name: 'New Complaint' })
  await form.getByRole('button', { name: 'Plumbing' }).click()
  await form.getByRole('button', { name: 'Leaking tap' }).click()
  const submit = () => form.getByRole('button', { name: 'Log complaint' }).press('Enter')

  // Only a complete unit number selects a unit, not a part of it.
  for (const [typedText, expectedMessage] of [
    ['b-30', /^Unit.*Please select either valid unit/s],
    ['b-304', /^Unit.*Please choose an entry from the list/s],
  ] as const) {
    await submit()
    await expect.poll(readFocusedField).toMatch(expectedMessage)
    await page.keyboard.type(typedText)
    await page.keyboard.press('Tab')
  }

  // Errors that the browser itself finds are shown in the same way.
  await form.getByLabel('Set a visit time').press('Space')
  await form.getByLabel('Visit Date').fill('2020-01-31')
  await submit()
  await expect.poll(readFocusedField).toContain('date should be today or future date')

  await form.getByLabel('Set a visit time').press('Space')
  await submit()
  await form.waitFor({ state: 'detached' })
  expect(demo.site.helpDesk.complaints[0]).toMatchObject({ flat_no: 'B-304', sub_category: 'Leaking tap' })
})

test('a form is locked while it is saved, and asks before unsaved entries are replaced', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  await page.goto('/admin/#/billing-configuration')
  await press(page, 'Add New Tariff')
  const name = page.getByRole('textbox', { name: 'Charge Name' })
  await name.fill('Gate Pass')
  await page.getByRole('spinbutton', { name: 'Charge Rate' }).fill('50')
  const releaseReply = demo.holdReplies('POST main/addCharge')
  await press(page, 'Save')
  // The form is locked during the save, because it is emptied for the next charge when the service accepts this one.
  await expect.poll(() => name.isDisabled()).toBe(true)
  releaseReply()
  await expect.poll(() => name.inputValue()).toBe('')
  expect(await name.isEnabled()).toBe(true)

  await page.goto('/admin/#/common-configuration')
  await press(page, 'Cluster & Unit Categories')
  const cluster = page.getByRole('combobox', { name: 'Cluster' })
  await cluster.selectOption('A')
  await page.getByLabel('Villa').check()
  for (const [answer, expectedCluster] of [
    ['Keep Editing', 'A'],
    ['Discard', 'B'],
  ] as const) {
    await cluster.selectOption('B')
    await press(page, answer)
    await expect.poll(() => cluster.locator('option:checked').innerText()).toBe(expectedCluster)
  }
})

test('an invalid number is not taken for an empty field, and stays so that it can be corrected', async () => {
  const { page, demo } = await openPage({ as: 'admin', expectedErrors: /404/ })
  await page.goto('/admin/#/payment')
  await press(page, 'Add New Payment')
  await page.locator('[aria-label=Unit]:focus').waitFor()
  for (const typedText of ['A-103', '', '4900']) {
    await page.keyboard.type(typedText)
    await page.keyboard.press('Tab')
  }
  const tds = page.getByRole('spinbutton', { name: 'TDS' })
  await tds.pressSequentially('100+')
  await page.getByRole('textbox', { name: 'Remarks' }).press('Control+Enter')
  await page.locator(':focus:invalid').waitFor()
  await page.keyboard.type('100')
  await expect.poll(() => tds.inputValue()).toBe('100')
  expect(demo.getRequests('POST payment/v1/society/:society/payment')).toEqual([])
})

test('a date can be typed step by step, and an incomplete one is not discarded without a question', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const contract = demo.site.graph.getByName('AMC', 'Lift maintenance')
  await page.goto('/admin/#/booking')
  await button(rowWith(page, 'Tennis Court'), 'Book').click()
  await page.getByLabel('From Date').focus()
  // Before the year is typed, this date is in the current year, and so usually in the past.
  await page.keyboard.type(`0115${new Date().getFullYear() + 1}`)
  await page.getByText(/ 15 Jan$/).waitFor()

  // A month can be typed as digits, like a date.
  await page.goto('/admin/#/common-configuration')
  await press(page, 'Add Billing Cycle')
  const month = page.locator('[type=month]')
  await month.focus()
  await page.keyboard.type('022027')
  expect(await month.inputValue()).toBe('2027-02')

  await page.goto('/vantix/#!/site/12/amc')
  await press(page, /^Lift maintenance/)
  const enterFromDate = async (date: string) => {
    await page.getByRole('textbox', { name: 'From' }).focus()
    await page.keyboard.type(date)
    await page.getByRole('textbox', { name: 'Name' }).focus()
  }
  await enterFromDate('010625')
  await page.getByText('Please enter the complete date').waitFor()
  await page.goBack()
  await press(page, 'Keep Editing')
  await enterFromDate('01062025')
  await expect.poll(() => contract.From).toBe('2025-01-06')
  await page.getByText('Please enter the complete date').waitFor({ state: 'hidden' })
})

test('a month can be typed in several formats', async () => {
  const { page } = await openPage({ as: 'admin' })
  await page.goto('/admin/#/common-configuration')
  await press(page, 'Add Billing Cycle')
  const month = page.getByRole('textbox', { name: 'Billing Month' })
  for (const typedText of ['Jan 2031', 'Jan, 2031', '1-2031', '12031', '012031']) {
    await month.fill('2030-12')
    await month.blur()
    await month.pressSequentially(typedText)
    expect(await month.inputValue(), typedText).toBe('2031-01')
  }
})

test("typing replaces the preset names of a new step's options", async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  await page.goto('/vantix/#!/site/12/checklist')
  await press(page, /^Pump inspection/)
  await press(page, 'Add Instruction')
  const form = page.getByRole('dialog', { name: 'Add Instruction' })
  await form.getByLabel('Title Or Questionnaire').fill('Floor')
  await form.getByRole('radio', { name: 'Dropdown' }).check()
  for (const [name, typedText] of Object.entries({ 'Option 1': 'Dry', 'Option 2': 'Wet' })) {
    await form.getByRole('textbox', { name }).click()
    await page.keyboard.type(typedText)
  }
  await press(form, 'Add')
  await expect.poll(() => demo.getBodies('POST ppm/v3/inst')).toMatchObject([{ options: ['Dry', 'Wet'] }])
})
