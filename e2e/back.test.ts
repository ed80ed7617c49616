import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { pick } from './controls'
import { visit } from './journey'

function controls(page: Page) {
  const dialog = (name: string | RegExp) => page.getByRole('dialog', { name })
  /** Waits until the history has one entry for each thing that is open. */
  const entries = (open: number) => page.waitForFunction((open) => (history.state?.backDepth ?? 0) === open, open)
  return {
    dialog,
    entries,
    button: (name: string | RegExp) => page.getByRole('button', { name, exact: true }),
    answer: (name: string) => dialog('Discard your changes?').getByRole('button', { name }).click(),
    async back(open: number) {
      await entries(open)
      await page.goBack()
    },
  }
}

test('Back, Escape and a click beside close the top dialog only, and never drop what was typed unasked', async () => {
  const { page } = await visit({ as: 'admin' })
  const { dialog, entries, button, answer, back } = controls(page)
  const [complaint, update] = [dialog('Complaint LKV-1084').first(), dialog('Update Complaint')]
  const remarks = update.getByRole('textbox', { name: 'Remarks' })

  await page.goto('/admin/#/complaint-dashboard')
  await button('LKV-1084').waitFor()
  await page.getByRole('link', { name: 'Search Complaint' }).click()
  await page.waitForURL('**/#/complaint')
  await button('LKV-1084').click()
  // An impatient second press, while the dialog still loads, opens no second one.
  for (const key of ['Enter', 'Enter']) await complaint.getByRole('button', { name: 'Update' }).press(key)
  await remarks.fill('Parts ordered.')

  const escape = () => page.keyboard.press('Escape')
  const otherScreen = () => page.evaluate(() => void (location.hash = '#/complaint-dashboard'))
  const farBack = () => page.evaluate(() => history.go(-3))
  for (const leave of [escape, () => page.mouse.click(5, 5), () => back(2), farBack, () => back(2), otherScreen]) {
    await entries(2)
    await leave()
    await answer('Keep Editing')
    await page.waitForURL('**/#/complaint')
    expect(await remarks.inputValue()).toBe('Parts ordered.')
  }
  await back(2)
  await answer('Discard')
  await update.waitFor({ state: 'detached' })

  const photo = { name: 'tap.png', mimeType: 'image/png', buffer: await page.screenshot() }
  await complaint.locator('[type=file]').setInputFiles(photo)
  await button('Remove').waitFor()
  await escape()
  await answer('Keep Editing')

  // What has been sent is no change any more.
  await complaint.getByLabel('Write a comment').fill('On our way.')
  await complaint.getByRole('button', { name: 'Send' }).click()
  await complaint.getByRole('listitem').getByText('On our way.').waitFor()
  await back(1)
  await complaint.waitFor({ state: 'detached' })

  // Neither Forward nor a telephone link nor a reload leaves an entry behind that would swallow a press.
  await page.goForward()
  await entries(0)
  await button('LKV-1084').click()
  await entries(1)
  await page.evaluate(() => Object.assign(document.createElement('a'), { href: 'tel:100' }).click())
  await escape()
  await complaint.waitFor({ state: 'detached' })
  await page.goBack()
  await page.waitForURL('**/#/complaint-dashboard')
  await page.goForward()
  await page.waitForURL('**/#/complaint')
  await button('LKV-1084').click()
  await entries(1)
  await page.reload()
  await button('LKV-1084').waitFor()
  await back(0)
  await page.waitForURL('**/#/complaint-dashboard')
})

test('the second half of a double click presses nothing that has come under the pointer', async () => {
  const { page } = await visit({ as: 'admin' })
  const { dialog, button } = controls(page)
  const form = dialog('New Complaint')
  await page.goto('/admin/#/complaint')
  await button('New Complaint').waitFor()
  const clicks = await page.evaluateHandle(() => {
    const pressed: number[] = []
    document.addEventListener('click', ({ detail }) => pressed.push(detail))
    return pressed
  })
  for (const [name, state] of [
    ['New Complaint', 'visible'],
    ['Dismiss', 'detached'],
  ] as const) {
    // The dialog grows as its list comes, which moves its cross.
    if (state === 'detached') await form.getByRole('button', { name: 'Plumbing' }).waitFor()
    await button(name).hover()
    for (const clickCount of [1, 2]) {
      await page.mouse.down({ clickCount })
      await page.mouse.up({ clickCount })
      await form.waitFor({ state })
    }
  }
  expect(await clicks.jsonValue()).toEqual([1, 1])
})

test('a tap beside a dialog does not reach what lies behind it', async () => {
  const { page } = await visit({ as: 'admin', screen: 'phone' })
  const { dialog, button } = controls(page)
  await page.goto('/admin/#/complaint')
  await button('Actions: LKV-1084').click()
  await button('Assign').click()
  await dialog(/Assign/).waitFor()
  const menu = (await page.locator('header').getByTitle('Menu').first().boundingBox())!
  await page.touchscreen.tap(menu.x + 20, menu.y + 20)
  await dialog(/Assign/).waitFor({ state: 'detached' })
  expect(await page.getByRole('link', { name: 'Dashboard' }).count()).toBe(0)
})

test("Back steps through a technician's views, in the tab that is in front", async () => {
  const { page, demo } = await visit({ as: 'groundstaff', deployment: 'technician', screen: 'phone' })
  const { button, entries, answer, back } = controls(page)
  const remarks = page.getByLabel('Add completing remarks')

  await page.goto('/staff/')
  await button(/Weekly check of the fire pump WO-/).click()
  await entries(1)
  await page.reload()
  await remarks.waitFor()

  await button('Service Requests').click()
  await button('New service request').click()
  await button('Plumbing').click()
  await button('Leaking tap').click()
  await page.getByRole('textbox', { name: 'Description' }).fill('In the gym.')
  await back(2)
  await answer('Discard')
  await page.getByRole('heading', { name: 'Select Category' }).waitFor()
  await back(1)
  await button(/The kitchen tap drips/)
    .first()
    .waitFor()
  expect(page.url()).toContain('tab=complaint')

  await page.getByRole('navigation').getByRole('button').first().click()
  // A field that is saved on leaving it needs no question.
  await remarks.fill('Runs well.')
  await back(1)
  await remarks.waitFor({ state: 'detached' })
  await expect
    .poll(() => demo.requests.some(({ body }) => JSON.stringify(body ?? '').includes('Runs well.')))
    .toBe(true)
  await entries(0)
})

test('a dialog that leads to another page does not call it off by closing', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  demo.setReply('GET main/constantBySocietyAndUsers', { constantBySociety: [], constant: [], users: [] })
  // Slow enough for the step back that takes the dialog's entry off the history.
  await page.route('**/registration/**', (route) => void setTimeout(() => route.continue(), 500))
  const { dialog, entries } = controls(page)
  await page.goto('/admin/')
  await entries(1)
  await dialog('No Customer Found').getByRole('button', { name: 'Continue' }).click()
  await page.waitForURL('**/registration/**')
})

test('a Cancel while the form is being saved asks only until it is stored, and the list hears of it all the same', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const { dialog, button, answer } = controls(page)
  await page.goto('/stock/#!/stock/adjustments')
  const before = await page.getByText('Street light 45 W').count()
  for (const [at, isDiscarded] of [false, true].entries()) {
    await button('Adjust Stock').click()
    const form = dialog(/Adjust Stock/)
    await form.getByRole('combobox', { name: 'Type' }).selectOption({ index: 1 })
    await pick(form.getByRole('combobox', { name: /^Item/ }), 'Street light 45 W')
    await form.getByRole('spinbutton', { name: 'Quantity' }).fill('3')
    const release = demo.holdReplies('POST ppm/v3/stock/adjust/add')
    await form.getByRole('button', { name: 'Save' }).click()
    await form.getByRole('button', { name: 'Cancel' }).click()
    await dialog('Discard your changes?').waitFor()
    if (isDiscarded) await answer('Discard')
    release()
    await expect.poll(() => page.getByText('Street light 45 W').count()).toBe(before + 1 + at)
    await expect.poll(() => page.getByRole('dialog').count()).toBe(0)
  }
})

test("a record's own page asks for as long as a comment stands in it", async () => {
  const { page } = await visit({ as: 'admin' })
  const { button, answer, back, entries } = controls(page)
  await page.goto('/vantix/#!/site/12/work-order')
  await button(/WO-1060/).waitFor()
  await page.evaluate(() => void (location.hash = '#!/site/12/wo/WO-1060'))
  await page.getByRole('textbox', { name: 'Add a comment' }).fill('Seal ordered.')
  for (const choice of ['Keep Editing', 'Keep Editing', 'Discard']) {
    await page.waitForURL('**/wo/WO-1060')
    await back(1)
    await answer(choice)
  }
  await page.waitForURL('**/work-order')
  await entries(0)
})

test('a double click removes one of several', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const { button } = controls(page)
  const order = demo.site.graph.getByName('WORKORDER', 'Weekly check of the fire pump')
  order.Assigned = [3, 11, 12]
  await page.goto('/vantix/#!/site/12/work-order')
  await button(new RegExp(`${order['Sequence No']}`)).click()
  await page
    .getByRole('group', { name: 'Assignee' })
    .getByRole('button', { name: /Remove/ })
    .first()
    .dblclick()
  await expect.poll(() => order.Assigned).toHaveLength(2)
})

test('a double click removes one schedule, though the next one has moved under the pointer', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const { button, dialog } = controls(page)
  const { graph } = demo.site
  const { uuid: pm_uuid, site_uuid } = graph.getByName('PM', 'Test the fire alarm')
  for (const cron of ['0 7 * * *', '0 8 * * *']) graph.add('SCHEDULE', site_uuid, { pm_uuid, cron, active: true })
  await page.goto('/vantix/#!/site/12/pm')
  await button(/^Test the fire alarm/).click()
  await button(/^Active Monthly/).click()
  const remove = dialog('Set Recurrence').getByRole('button', { name: 'Delete' }).first()
  // Within the page, since a busy machine may take longer from one click to the next than a hand.
  await remove.evaluate(async (first) => {
    const { x, y } = first.getBoundingClientRect()
    function click(detail: number) {
      for (const type of ['mousedown', 'click']) {
        const event = new MouseEvent(type, { detail, bubbles: true, cancelable: true })
        Object.defineProperty(event, 'timeStamp', { value: detail * 200 })
        document.elementFromPoint(x + 9, y + 9)!.dispatchEvent(event)
      }
    }
    click(1)
    while (first.isConnected) await new Promise(requestAnimationFrame)
    click(2)
  })
  await dialog('Set Recurrence').getByRole('button', { name: 'Close' }).click()
  await dialog('Set Recurrence').waitFor({ state: 'detached' })
  expect(graph.findAll('SCHEDULE', { pm_uuid })).toHaveLength(2)
})
