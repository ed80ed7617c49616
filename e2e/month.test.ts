// Two long journeys through several apps. After the first page, they use only menus and visible controls.
import { dateInMonth } from '@demo/core/sampleHelpers'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { formatMoney, sumAmounts } from '@/common/format/money'
import * as controls from './controls'
import { openPage } from './journey'

function createAppControls(page: Page) {
  const getCombobox = (name: string | RegExp) => page.getByRole('combobox', { name, exact: true }).last()
  const getRow = (text: string) => controls.rowWith(page, text).first()
  const press = (name: string | RegExp, container: Page | Locator = page) =>
    controls.button(container, name).last().click()
  const pickOption = (name: string | RegExp, text: string) => controls.pickOption(getCombobox(name), text)

  async function fillIn(fields: Record<string, string>) {
    for (const [label, text] of Object.entries(fields)) await page.getByLabel(label).last().fill(text)
  }

  /** Opens a link of the side menu. With `link`, `entry` is the submenu that contains it. */
  async function openFromMenu(entry: string, link?: string) {
    const menu = page.getByRole('navigation', { name: 'Menu' })
    const folder = controls.button(menu, entry)
    if (link && (await folder.getAttribute('aria-expanded')) !== 'true') await folder.click()
    await menu.getByRole('link', { name: link ?? entry, exact: true }).click()
  }

  async function openApp(name: string) {
    const entry = page.getByRole('navigation', { name: 'Menu' }).getByText(name, { exact: true })
    const [opened] = await Promise.all([page.context().waitForEvent('page'), entry.click()])
    await waitForFirstScreen(opened)
    return createAppControls(opened)
  }

  /** Also hides the message. Otherwise it could be mistaken for the next message with the same text. */
  async function expectMessage(text: string, action: Promise<void>) {
    await controls.expectMessage(page, text, action)
    await controls.button(page, 'Hide message').evaluateAll((all: HTMLElement[]) => all.forEach((one) => one.click()))
  }

  return { page, getCombobox, getRow, press, pickOption, fillIn, openFromMenu, openApp, expectMessage }
}

type AppControls = ReturnType<typeof createAppControls>

/** Waits for the first screen of an app, because the menu opens and closes its submenus by itself until then. */
const waitForFirstScreen = (page: Page) =>
  page.getByRole('navigation', { name: 'Menu' }).locator('[aria-current=page]').waitFor()

const parseFigure = (text: string) => Number(text.replace(/[^\d.]/g, ''))

const RECORD_ADDED = 'Record Added Successfully !!'
const NEW_UNIT = 'B-1101'
/** 850 sq ft at 3.25 plus 18 % tax, water plus 5 % tax, and the sinking fund. */
const MAINTENANCE_TOTAL = 4046.26
/** 200 kWh from the grid at 7.85, and 5 kWh from the generator at 18.40 plus 18 % tax. */
const ELECTRICITY_TOTAL = 1678.56
/** `charge` is what the society's settings add when a cheque is returned. */
const CHEQUE = { number: '900124', amount: 4000, charge: 500 }

async function registerUnit({
  page,
  getCombobox,
  press,
  pickOption,
  fillIn,
  openFromMenu,
  expectMessage,
}: AppControls) {
  await openFromMenu('Customer', 'Search Resident')
  await press('Add Unit')
  await getCombobox('Tower').selectOption('B')
  await fillIn({ 'Unit No': '-1101', 'Owner Name': 'Kiran Rao', 'Mobile No': '9822000001' })
  await expectMessage(RECORD_ADDED, press('Save'))

  await pickOption('Unit No', NEW_UNIT)
  await press('Kiran Rao')
  await page.getByRole('tab', { name: 'Bill Plans' }).click()
  for (const plan of ['Maintenance', 'Electricity']) {
    await press('Add Bill Plan')
    await getCombobox('Bill Plan').selectOption(plan)
    await expectMessage('The bill plan has been added.', press('Add'))
  }
}

async function addMeterAndReading({ press, pickOption, fillIn, openFromMenu, expectMessage }: AppControls) {
  await openFromMenu('Meter', 'Search Meter')
  await press('Add Meter')
  await pickOption('Unit No', NEW_UNIT)
  await fillIn({ 'Meter No': 'EM90001', 'Reading Start Date': dateInMonth(-1), 'GRID Start': '1000', 'DG Start': '10' })
  await expectMessage(RECORD_ADDED, press('Save'))

  await openFromMenu('Meter', 'Search Reading')
  await press('Add Reading')
  await pickOption('Unit No', NEW_UNIT)
  await fillIn({ 'Reading Date': dateInMonth(0), 'GRID Reading': '1200', 'DG Reading': '15' })
  await expectMessage(RECORD_ADDED, press('Save'))
}

async function generateBills({ page, getCombobox, press, pickOption, openFromMenu, expectMessage }: AppControls) {
  await openFromMenu('Bill', 'Search Bill')
  await press('Generate Bills')
  await pickOption('Unit', NEW_UNIT)
  for (const plan of ['Electricity', 'Maintenance']) {
    await getCombobox('Bill Plan').selectOption(plan)
    await getCombobox('Billing cycle').click()
    await page.getByRole('listbox').getByRole('option').last().click()
    await press('Generate')
    await expectMessage('Bills generated: 1.', press('OK'))
  }
}

async function enterAndApproveCheque({
  page,
  getCombobox,
  getRow,
  press,
  pickOption,
  openFromMenu,
  expectMessage,
}: AppControls) {
  await openFromMenu('Payment')
  await press('Add New Payment')
  await pickOption('Unit', NEW_UNIT)
  await page.getByRole('region', { name: 'Outstanding' }).getByText(formatMoney(MAINTENANCE_TOTAL)).waitFor()
  await page.getByRole('spinbutton', { name: 'Amount' }).fill(String(CHEQUE.amount))
  await getCombobox('Payment Mode').selectOption('CHEQUE')
  await page.getByRole('textbox', { name: 'Cheque/Txn No' }).fill(CHEQUE.number)
  await pickOption('Bank Name', 'Lakeside Bank')
  await controls.expectMessage(page, 'The payment waits for its approval.', press('Save'))

  await press('Go Back')
  await press('Parked Payments')
  await press('Approve', getRow(CHEQUE.number))
  await expectMessage('The payment has been approved.', press('OK'))
  await press('Go Back')
  await getRow(CHEQUE.number).getByText('Current Account').waitFor()
}

async function bounceCheque({ getCombobox, getRow, press, openFromMenu, expectMessage }: AppControls) {
  await openFromMenu('Payment')
  await press('More actions', getRow(CHEQUE.number))
  await press('Cheque Bounce')
  await getCombobox('Account Head').selectOption({ index: 1 })
  await expectMessage('The cheque has been bounced.', press('Bounce'))
}

/**
 * What all units owe according to the ledger. Also checks that the home screen shows the same amount in whole rupees.
 */
async function readSiteDues({ page, getRow, press, openFromMenu }: AppControls): Promise<number> {
  await openFromMenu('Accounting', 'Accounting')
  await press('Trial Balance')
  const dues = parseFigure(await getRow('Dues from Residents').getByRole('cell').nth(-2).innerText())

  await openFromMenu('Dashboard')
  const widget = page.getByRole('region', { name: 'Collections against dues' })
  const balance = widget.getByRole('paragraph').filter({ hasText: 'Balance' })
  await expect.poll(async () => Math.abs(parseFigure(await balance.innerText()) - dues)).toBeLessThanOrEqual(1)
  return dues
}

test("a new unit's first month: the ledger, the home screen and the resident's screens agree when a cheque bounces", async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const adminApp = createAppControls(page)
  await page.goto('/admin/')
  await waitForFirstScreen(page)
  const duesBefore = await readSiteDues(adminApp)

  await registerUnit(adminApp)
  await addMeterAndReading(adminApp)
  await generateBills(adminApp)
  await enterAndApproveCheque(adminApp)
  expect(await readSiteDues(adminApp)).toBe(
    sumAmounts([duesBefore, MAINTENANCE_TOTAL, ELECTRICITY_TOTAL, -CHEQUE.amount]),
  )
  await bounceCheque(adminApp)
  expect(await readSiteDues(adminApp)).toBe(
    sumAmounts([duesBefore, MAINTENANCE_TOTAL, ELECTRICITY_TOTAL, CHEQUE.charge]),
  )

  const owner = demo.site.users.find(({ flat_no }) => flat_no === NEW_UNIT)!
  const { page: phone } = await openPage({ as: owner.id, screen: 'phone', demo })
  await phone.goto('/admin/')
  const owed = sumAmounts([MAINTENANCE_TOTAL, CHEQUE.charge])
  const dues = phone.getByRole('region', { name: 'Outstanding' }).locator('strong')
  await expect.poll(async () => (await dues.allInnerTexts()).map(parseFigure)).toEqual([owed, ELECTRICITY_TOTAL])
  await phone.getByRole('link', { name: 'House Statement' }).click()
  const lines = phone.getByRole('cell', { name: /^Balance/ })
  const readBalances = async () => (await lines.allInnerTexts()).map(parseFigure)
  await expect
    .poll(readBalances)
    .toEqual([owed, MAINTENANCE_TOTAL, sumAmounts([MAINTENANCE_TOTAL, -CHEQUE.amount]), MAINTENANCE_TOTAL])
})

const JOB = 'Change the pump seal'
const PART = 'Mechanical seal 25 mm'
const ORDER_TITLE = 'Seals for the booster pumps'
const USED_QUANTITY = 2

async function planJob({ page, press, openFromMenu }: AppControls) {
  const dialog = page.getByRole('dialog')
  await openFromMenu('PM Schedule')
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

async function completeJob({ page, press }: AppControls) {
  await press(new RegExp(`${JOB}.*Booster pump set`))
  await press('Part')
  await page.getByRole('dialog').getByRole('searchbox').fill(PART)
  await page.getByRole('radio', { name: PART }).check()
  await press('Add Part')
  await page.getByLabel(`Quantity: ${PART}`).fill(String(USED_QUANTITY))
  await controls.expectMessage(page, 'This work order is completed.', press('Mark as Completed'))
}

async function readPartStock({ page, getCombobox, getRow, openFromMenu }: AppControls): Promise<number> {
  await openFromMenu('Items', 'Item List')
  await getCombobox('Category').selectOption({ label: 'Mechanical' })
  await getRow(PART).waitFor()
  const column = (await page.getByRole('columnheader').allInnerTexts()).indexOf('Stock')
  return parseFigure(await getRow(PART).locator('> *').nth(column).innerText())
}

/** A work order only lists its parts. The stock falls when the store issues them. */
async function issuePart({ page, getRow, press, pickOption, openFromMenu }: AppControls, quantity: string) {
  await openFromMenu('Issue', '+ Order')
  await pickOption('Employee', 'Ravi Kumar')
  await pickOption(/^Item/, PART)
  await page.getByRole('spinbutton', { name: 'Quantity' }).fill(quantity)
  await press('Save')
  await getRow(`${PART} × ${quantity}`).getByText('Ravi Kumar').waitFor()
}

async function orderPart({ page, getCombobox, getRow, press, pickOption, openFromMenu }: AppControls) {
  const dialog = page.getByRole('dialog').last()
  async function chooseOrderAction(name: string) {
    await press(/^Actions/, getRow(ORDER_TITLE))
    await press(name, getRow(ORDER_TITLE))
  }

  await openFromMenu('Purchase Request', '+ Request')
  await page.getByRole('textbox', { name: 'Title' }).fill(ORDER_TITLE)
  await getCombobox('Suggested Vendor').click()
  await page.getByRole('listbox').getByRole('option').last().click()
  await pickOption('Name', 'Ravi Kumar')
  await pickOption(/^Item/, PART)
  await page.getByRole('spinbutton', { name: 'Quantity' }).fill('10')
  await press('Create')
  await chooseOrderAction('Approve')
  await press('Approve', dialog)
  await press('Approve Request', dialog)
  await getRow(ORDER_TITLE).getByText('APPROVED').waitFor()

  await openFromMenu('Purchase Order', 'Requests')
  await chooseOrderAction('Create Po')
  await press('Create', dialog)
  await getRow(ORDER_TITLE).getByText('NEW').waitFor()
  await chooseOrderAction('Release')
  await press('Release Order', dialog)
  await getRow(ORDER_TITLE).getByText('RELEASED').waitFor()
}

test('a planned job uses a part, which leaves the stock and is ordered again', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  await page.goto('/admin/')
  const maintenanceApp = await createAppControls(page).openApp('Asset & PPM')
  await planJob(maintenanceApp)

  const { page: phone } = await openPage({ as: 'groundstaff', deployment: 'technician', screen: 'phone', demo })
  await phone.goto('/')
  await completeJob(createAppControls(phone))

  await maintenanceApp.openFromMenu('Work Order')
  await maintenanceApp.press(/^COMPLETED/)
  await maintenanceApp.press(new RegExp(`${JOB} WO-`))
  const usedQuantity = await maintenanceApp.page.getByLabel(`Quantity: ${PART}`).inputValue()

  const stockApp = await maintenanceApp.openApp('Inventory')
  const stockBefore = await readPartStock(stockApp)
  await issuePart(stockApp, usedQuantity)
  expect(await readPartStock(stockApp)).toBe(stockBefore - USED_QUANTITY)

  await orderPart(await stockApp.openApp('Purchase'))
  await stockApp.openFromMenu('Receive', '+ Order')
  await stockApp.pickOption('Purchase Order', ORDER_TITLE)
  await stockApp.page.getByRole('spinbutton', { name: 'Quantity' }).fill('10')
  await stockApp.press('Save')
  await stockApp.getRow(`${PART} × 10`).waitFor()
  expect(await readPartStock(stockApp)).toBe(stockBefore - USED_QUANTITY + 10)
})
