// Two long journeys across the apps. After the first page, only menus and visible controls lead on.
import { dateInMonth } from '@demo/core/sample'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { formatMoney, sumAmounts } from '@/common/format/money'
import * as controls from './controls'
import { visit } from './journey'

function handsOn(page: Page) {
  const box = (name: string | RegExp) => page.getByRole('combobox', { name, exact: true }).last()
  const row = (text: string) => controls.rowWith(page, text).first()
  const press = (name: string | RegExp, within: Page | Locator = page) => controls.button(within, name).last().click()
  const pick = (name: string | RegExp, text: string) => controls.pick(box(name), text)

  async function fillIn(fields: Record<string, string>) {
    for (const [label, text] of Object.entries(fields)) await page.getByLabel(label).last().fill(text)
  }

  /** Follows a link of the side menu, which may lie in a sub-menu. */
  async function go(entry: string, link?: string) {
    const menu = page.getByRole('navigation', { name: 'Menu' })
    const folder = controls.button(menu, entry)
    if (link && (await folder.getAttribute('aria-expanded')) !== 'true') await folder.click()
    await menu.getByRole('link', { name: link ?? entry, exact: true }).click()
  }

  async function openApp(name: string) {
    const entry = page.getByRole('navigation', { name: 'Menu' }).getByText(name, { exact: true })
    const [opened] = await Promise.all([page.context().waitForEvent('page'), entry.click()])
    await hasLanded(opened)
    return handsOn(opened)
  }

  /** Hides the message that tells an outcome, or the next one of the same words would be taken for told. */
  async function told(text: string, pressed: Promise<void>) {
    await controls.told(page, text, pressed)
    await controls.button(page, 'Hide message').evaluateAll((all: HTMLElement[]) => all.forEach((one) => one.click()))
  }

  return { page, box, row, press, pick, fillIn, go, openApp, told }
}

type Hands = ReturnType<typeof handsOn>

/** The menu unfolds and folds by itself once an app has landed on its first screen. */
const hasLanded = (page: Page) =>
  page.getByRole('navigation', { name: 'Menu' }).locator('[aria-current=page]').waitFor()

const figureIn = (text: string) => Number(text.replace(/[^\d.]/g, ''))

const ADDED = 'Record Added Successfully !!'
const UNIT = 'B-1101'
/** 850 sq ft at 3.25 with 18 %, water with 5 %, and the sinking fund. */
const MAINTENANCE = 4046.26
/** 200 kWh from the grid at 7.85, and 5 from the generator at 18.40 with 18 %. */
const ELECTRICITY = 1678.56
/** The settings charge a unit when its cheque is returned. */
const CHEQUE = { number: '900124', amount: 4000, charge: 500 }

async function registerUnit({ page, box, press, pick, fillIn, go, told }: Hands) {
  await go('Customer', 'Search Resident')
  await press('Add Unit')
  await box('Tower').selectOption('B')
  await fillIn({ 'Unit No': '-1101', 'Owner Name': 'Kiran Rao', 'Mobile No': '9822000001' })
  await told(ADDED, press('Save'))

  await pick('Unit No', UNIT)
  await press('Kiran Rao')
  await page.getByRole('tab', { name: 'Bill Plans' }).click()
  for (const plan of ['Maintenance', 'Electricity']) {
    await press('Add Bill Plan')
    await box('Bill Plan').selectOption(plan)
    await told('The bill plan has been added.', press('Add'))
  }
}

async function fitAndReadMeter({ press, pick, fillIn, go, told }: Hands) {
  await go('Meter', 'Search Meter')
  await press('Add Meter')
  await pick('Unit No', UNIT)
  await fillIn({ 'Meter No': 'EM90001', 'Reading Start Date': dateInMonth(-1), 'GRID Start': '1000', 'DG Start': '10' })
  await told(ADDED, press('Save'))

  await go('Meter', 'Search Reading')
  await press('Add Reading')
  await pick('Unit No', UNIT)
  await fillIn({ 'Reading Date': dateInMonth(0), 'GRID Reading': '1200', 'DG Reading': '15' })
  await told(ADDED, press('Save'))
}

async function billUnit({ page, box, press, pick, go, told }: Hands) {
  await go('Bill', 'Search Bill')
  await press('Generate Bills')
  await pick('Unit', UNIT)
  for (const plan of ['Electricity', 'Maintenance']) {
    await box('Bill Plan').selectOption(plan)
    await box('Billing cycle').click()
    await page.getByRole('listbox').getByRole('option').last().click()
    await press('Generate')
    await told('Bills generated: 1.', press('OK'))
  }
}

async function takeCheque({ page, box, row, press, pick, go, told }: Hands) {
  await go('Payment')
  await press('Add New Payment')
  await pick('Unit', UNIT)
  await page.getByRole('region', { name: 'Outstanding' }).getByText(formatMoney(MAINTENANCE)).waitFor()
  await page.getByRole('spinbutton', { name: 'Amount' }).fill(String(CHEQUE.amount))
  await box('Payment Mode').selectOption('CHEQUE')
  await page.getByRole('textbox', { name: 'Cheque/Txn No' }).fill(CHEQUE.number)
  await pick('Bank Name', 'Lakeside Bank')
  await controls.told(page, 'The payment waits for its approval.', press('Save'))

  await press('Go Back')
  await press('Parked Payments')
  await press('Approve', row(CHEQUE.number))
  await told('The payment has been approved.', press('OK'))
  await press('Go Back')
  await row(CHEQUE.number).getByText('Current Account').waitFor()
}

async function bounceCheque({ box, row, press, go, told }: Hands) {
  await go('Payment')
  await press('More actions', row(CHEQUE.number))
  await press('Cheque Bounce')
  await box('Account Head').selectOption({ index: 1 })
  await told('The cheque has been bounced.', press('Bounce'))
}

/** What all units owe by the ledger. The home must say the same, in whole rupees. */
async function siteDues({ page, row, press, go }: Hands): Promise<number> {
  await go('Accounting', 'Accounting')
  await press('Trial Balance')
  const dues = figureIn(await row('Dues from Residents').getByRole('cell').nth(-2).innerText())

  await go('Dashboard')
  const widget = page.getByRole('region', { name: 'Collections against dues' })
  const balance = widget.getByRole('paragraph').filter({ hasText: 'Balance' })
  await expect.poll(async () => Math.abs(figureIn(await balance.innerText()) - dues)).toBeLessThanOrEqual(1)
  return dues
}

test("a new unit's first month: the ledger, the home and its resident agree on a cheque that bounces", async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const admin = handsOn(page)
  await page.goto('/admin/')
  await hasLanded(page)
  const before = await siteDues(admin)

  await registerUnit(admin)
  await fitAndReadMeter(admin)
  await billUnit(admin)
  await takeCheque(admin)
  expect(await siteDues(admin)).toBe(sumAmounts([before, MAINTENANCE, ELECTRICITY, -CHEQUE.amount]))
  await bounceCheque(admin)
  expect(await siteDues(admin)).toBe(sumAmounts([before, MAINTENANCE, ELECTRICITY, CHEQUE.charge]))

  const owner = demo.site.users.find(({ flat_no }) => flat_no === UNIT)!
  const { page: phone } = await visit({ as: owner.id, screen: 'phone', demo })
  await phone.goto('/admin/')
  const owed = sumAmounts([MAINTENANCE, CHEQUE.charge])
  const dues = phone.getByRole('region', { name: 'Outstanding' }).locator('strong')
  await expect.poll(async () => (await dues.allInnerTexts()).map(figureIn)).toEqual([owed, ELECTRICITY])
  await phone.getByRole('link', { name: 'House Statement' }).click()
  const lines = phone.getByRole('cell', { name: /^Balance/ })
  const balances = async () => (await lines.allInnerTexts()).map(figureIn)
  await expect.poll(balances).toEqual([owed, MAINTENANCE, sumAmounts([MAINTENANCE, -CHEQUE.amount]), MAINTENANCE])
})

const JOB = 'Change the pump seal'
const PART = 'Mechanical seal 25 mm'
const ORDER = 'Seals for the booster pumps'
const USED = 2

async function planJob({ page, press, go }: Hands) {
  const dialog = page.getByRole('dialog')
  await go('PM Schedule')
  await press('Add PM')
  await dialog.getByRole('textbox', { name: 'Name' }).fill(JOB)
  await press('Add PM', dialog)
  await press('Change Asset')
  await dialog.getByText('Booster pump set').click()

  await press('Create a Schedule')
  await press('Add new Schedule')
  await press('Save', dialog)
  await dialog.getByRole('switch').waitFor()
  await press('Close', dialog)

  await press('Add Assignee or Team')
  await dialog.getByText('Ravi Kumar').click()
  await page.getByRole('button', { name: 'Remove Ravi Kumar' }).waitFor()
  const [opened] = await Promise.all([page.context().waitForEvent('page'), press('Create Wo')])
  await opened.getByRole('article', { name: JOB }).waitFor()
  await opened.close()
}

async function doJob({ page, press }: Hands) {
  await press(new RegExp(`${JOB}.*Booster pump set`))
  await press('Part')
  await page.getByRole('dialog').getByRole('searchbox').fill(PART)
  await page.getByRole('radio', { name: PART }).check()
  await press('Add Part')
  await page.getByLabel(`Quantity: ${PART}`).fill(String(USED))
  await controls.told(page, 'This work order is completed.', press('Mark as Completed'))
}

async function stockOfPart({ page, box, row, go }: Hands): Promise<number> {
  await go('Items', 'Item List')
  await box('Category').selectOption({ label: 'Mechanical' })
  await row(PART).waitFor()
  const column = (await page.getByRole('columnheader').allInnerTexts()).indexOf('Stock')
  return figureIn(await row(PART).locator('> *').nth(column).innerText())
}

/** A work order only lists its parts. They leave the stock when the store issues them. */
async function issuePart({ page, row, press, pick, go }: Hands, quantity: string) {
  await go('Issue', '+ Order')
  await pick('Employee', 'Ravi Kumar')
  await pick(/^Item/, PART)
  await page.getByRole('spinbutton', { name: 'Quantity' }).fill(quantity)
  await press('Save')
  await row(`${PART} × ${quantity}`).getByText('Ravi Kumar').waitFor()
}

async function orderPart({ page, box, row, press, pick, go }: Hands) {
  const dialog = page.getByRole('dialog').last()
  async function act(name: string) {
    await press(/^Actions/, row(ORDER))
    await press(name, row(ORDER))
  }

  await go('Purchase Request', '+ Request')
  await page.getByRole('textbox', { name: 'Title' }).fill(ORDER)
  await box('Suggested Vendor').click()
  await page.getByRole('listbox').getByRole('option').last().click()
  await pick('Name', 'Ravi Kumar')
  await pick(/^Item/, PART)
  await page.getByRole('spinbutton', { name: 'Quantity' }).fill('10')
  await press('Create')
  await act('Approve')
  await press('Approve', dialog)
  await press('Approve Request', dialog)
  await row(ORDER).getByText('APPROVED').waitFor()

  await go('Purchase Order', 'Requests')
  await act('Create Po')
  await press('Create', dialog)
  await row(ORDER).getByText('NEW').waitFor()
  await act('Release')
  await press('Release Order', dialog)
  await row(ORDER).getByText('RELEASED').waitFor()
}

test('a planned job uses a part, which leaves the stock and is ordered anew', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  await page.goto('/admin/')
  const planner = await handsOn(page).openApp('Asset & PPM')
  await planJob(planner)

  const { page: phone } = await visit({ as: 'groundstaff', deployment: 'technician', screen: 'phone', demo })
  await phone.goto('/')
  await doJob(handsOn(phone))

  await planner.go('Work Order')
  await planner.press(/^COMPLETED/)
  await planner.press(new RegExp(`${JOB} WO-`))
  const used = await planner.page.getByLabel(`Quantity: ${PART}`).inputValue()

  const store = await planner.openApp('Inventory')
  const held = await stockOfPart(store)
  await issuePart(store, used)
  expect(await stockOfPart(store)).toBe(held - USED)

  await orderPart(await store.openApp('Purchase'))
  await store.go('Receive', '+ Order')
  await store.pick('Purchase Order', ORDER)
  await store.page.getByRole('spinbutton', { name: 'Quantity' }).fill('10')
  await store.press('Save')
  await store.row(`${PART} × 10`).waitFor()
  expect(await stockOfPart(store)).toBe(held - USED + 10)
})
