// What is typed at full speed while the services take their time.
import { refusal } from '@demo/core/route'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, pick, press } from './controls'
import { visit } from './journey'

const DELAY = 300

async function enter(page: Page, ...texts: string[]) {
  for (const text of texts) {
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
  }
}

/** Letters without a pause, until something has happened. */
async function typeUntil(page: Page, happened: Promise<unknown>) {
  let isOver = false
  const typeOn = async () => {
    while (!isOver) await page.keyboard.press('x')
  }
  await Promise.all([typeOn(), happened.finally(() => (isOver = true))])
}

/** In the middle of typing nobody reads it, and neither Tab nor Enter does anything. Enter closes it once the keys have rested. */
async function readMessage(page: Page, text: string) {
  const message = page.getByRole('dialog').filter({ hasText: text })
  await message.waitFor()
  await enter(page, 'x ')
  for (const key of ['Tab', 'Tab', 'y']) await page.keyboard.press(key)
  expect(await message.locator(':focus').count()).toBe(0)
  await message.getByRole('button', { name: 'OK' }).and(page.locator(':focus')).waitFor()
  await page.keyboard.press('Enter')
  await message.waitFor({ state: 'detached' })
}

test('a pile of payments: each is booked as it was typed, or asked for again', async () => {
  const { page, demo } = await visit({ as: 'admin', delay: DELAY })
  const route = 'POST payment/v1/society/:society/addpayment'
  const booked = () => demo.getBodies(route).map(({ flat_no, amount, mode }) => [flat_no, amount, mode].join(' '))
  const type = async (unit: string, amount: string) => {
    await enter(page, unit, '', amount, '')
    await page.keyboard.type('cash')
    await page.keyboard.press('Control+Enter')
  }
  await page.goto('/admin/#/payment')
  await press(page, 'Add New Payment')
  await page.locator('[aria-label=Unit]:focus').waitFor()
  const byEnter = ['A-101', 'B-104', 'A-104', 'C-302', 'B-102']
  for (const [at, unit] of byEnter.entries()) await type(unit, `${100 + at}`)
  await expect.poll(booked).toEqual(byEnter.map((unit, at) => `${unit} ${100 + at} CASH`))

  // By mouse, into a form that is still locked: nobody can tell where that was to lead.
  await page.locator('[aria-label=Unit]:focus').waitFor()
  const book = demo.holdReplies(route)
  await type('A-102', '200')
  const { x, y } = (await page.getByRole('spinbutton', { name: 'Amount' }).boundingBox())!
  await page.keyboard.type('A-103')
  await page.mouse.click(x + 9, y + 9)
  await enter(page, '302')
  book()
  await readMessage(page, 'The previous entry was still being saved')
  await type('A-103', '302')
  await expect.poll(() => booked().slice(byEnter.length)).toEqual(['A-102 200 CASH', 'A-103 302 CASH'])

  // A correction that leads back. All but the amount is kept from the entry before.
  await page.locator('[aria-label=Unit]:focus').waitFor()
  await page.getByLabel('Conserve Payment Data').check()
  await page.getByRole('combobox', { name: 'Unit' }).focus()
  const bookNext = demo.holdReplies(route)
  await type('C-101', '300')
  for (const key of ['B-304', '', '400', 'Shift+Tab', '2100', 'Control+Enter']) {
    if (key.includes('+')) await page.keyboard.press(key)
    else await enter(page, key)
  }
  bookNext()
  await readMessage(page, 'The previous entry was still being saved')
  expect(booked().at(-1)).toBe('C-101 300 CASH')
})

test('a pile of vouchers: one that was begun during a save is asked for again', async () => {
  const { page, demo } = await visit({ as: 'admin', delay: DELAY })
  const route = 'POST payment/v1/society/12/addmultipleentrytransaction'
  const posted = () => demo.getBodies(route).map(({ reference_no, total_amount }) => [reference_no, total_amount].join())
  const type = async (number: string) => {
    await enter(page, `120${number}2026`, number, '', 'Bank Interest', '', `10${number}`, 'Cash in Hand', `10${number}`)
    await page.keyboard.press('Control+Enter')
  }
  await page.goto('/admin/#/income-expense')
  await press(page, 'Make Journal Entry')
  await page.getByLabel('Transaction Date').focus()
  const post = demo.holdReplies(route)
  await type('1')
  await type('2')
  post()
  await typeUntil(page, page.getByText('The previous entry was still being saved').waitFor())
  await readMessage(page, 'The previous entry was still being saved')
  await type('2')
  await expect.poll(posted).toEqual(['1,101', '2,102'])
})

test('a long request that names an item twice keeps all its lines, and is not sent by itself', async () => {
  const { page, demo } = await visit({ as: 'admin', delay: DELAY })
  const route = 'POST ppm/v3/purchase/request'
  await page.goto('/purchase/#!/purchase/request/new')
  await page.getByRole('textbox', { name: 'Title' }).fill('Monthly stores')
  await pick(page.getByRole('combobox', { name: 'Name' }), 'Ravi Kumar')
  await page.getByRole('combobox', { name: /^Item/ }).click()
  const items = page.getByRole('listbox').getByRole('option')
  await items.nth(7).waitFor()
  const names = await items.allInnerTexts()
  const [twin, last] = [names[1]!, names[7]!]
  // Past priority, price and remarks.
  for (const name of names.slice(0, 6)) await enter(page, name, '2', '', '', '')
  await enter(page, twin)
  await readMessage(page, 'is already added')
  // One Enter too many, and the line is still empty.
  await enter(page, '', last, '3')
  expect(demo.getRequests(route)).toEqual([])
  await page.keyboard.press('Control+Enter')
  await expect.poll(() => demo.getRequests(route)).toHaveLength(1)
  const lines = demo.getBodies(route)[0]!.line_items.map(({ Name, Quantity }: Record<string, unknown>) => [Name, Quantity])
  expect(lines).toEqual([...names.slice(0, 6).map((name) => [name, 2]), [last, 3]])
})

test.each([
  ['/admin/#/custom-charge', 'Add'],
  ['/admin/#/payment', 'Add New Payment'],
  ['/admin/#/unit-remark', 'Add: Categories'],
])('what is typed before the code of a form has come is lost as a whole: %s', async (address, name) => {
  const { page } = await visit({ as: 'admin' })
  await page.goto(address)
  await button(page, name).waitFor()
  let send = () => {}
  const mayCome = new Promise<void>((resolve) => (send = resolve))
  await page.route('**/assets/*', (route) => mayCome.then(() => route.continue()))
  await press(page, name)
  await page.keyboard.type('C-2')
  send()
  await page.keyboard.type('02, and what else is typed', { delay: 60 })
  const field = page.locator('input:focus')
  await field.waitFor()
  expect(await field.inputValue()).toBe('')
})

test('a question and a refusal come at once, also while somebody types on', async () => {
  const { page, demo } = await visit({ as: 'admin', delay: DELAY })
  const route = 'DELETE main/deleteRoleGroup/:id/:force'
  demo.setReply(route, { status: 'warning', message: 'Two people have this role.' })
  await page.goto('/admin/#/add-role-nonresident')
  await button(page, 'Delete').last().click()
  await press(page.getByRole('dialog'), 'Delete')
  await typeUntil(page, page.getByText('Two people have this role.').waitFor())
  demo.setReply(route, refusal('The role is needed.'))
  await press(page, 'OK')
  await typeUntil(page, page.getByText('The role is needed.').waitFor())
})

test('a warning that comes between a digit and Enter stays until it can have been read', async () => {
  const { page } = await visit({ as: 'admin', delay: DELAY })
  await page.goto('/stock/#!/stock/adjustments')
  await press(page, 'Adjust Stock')
  await page.locator('dialog select:focus').waitFor()
  await enter(page, 'Reduce', '', '')
  await page.keyboard.type('Diesel')
  await page.getByRole('option', { name: 'Diesel' }).waitFor()
  await enter(page, '')
  // More than there is.
  await page.keyboard.type('45')
  const warning = page.getByRole('dialog', { name: 'Warning' })
  await warning.waitFor()
  await page.keyboard.press('Enter')
  await page.waitForTimeout(700)
  expect(await warning.isVisible()).toBe(true)
  await page.keyboard.press('Enter')
  await warning.waitFor({ state: 'detached' })
})
