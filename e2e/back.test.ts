import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { pickOption } from './controls'
import { openPage } from './journey'

function createControls(page: Page) {
  const dialog = (name: string | RegExp) => page.getByRole('dialog', { name })
  /** Waits until the history has one entry for each open dialog or view. */
  const waitForBackDepth = (depth: number) =>
    page.waitForFunction((depth) => (history.state?.backDepth ?? 0) === depth, depth)
  return {
    dialog,
    waitForBackDepth,
    button: (name: string | RegExp) => page.getByRole('button', { name, exact: true }),
    answerDiscardQuestion: (name: string) => dialog('Discard your changes?').getByRole('button', { name }).click(),
    async goBackFromDepth(depth: number) {
      await waitForBackDepth(depth)
      await page.goBack()
    },
  }
}

test('Back, Escape and a click outside close only the top dialog, and ask before they discard entries', async () => {
  const { page } = await openPage({ as: 'admin' })
  const { dialog, waitForBackDepth, button, answerDiscardQuestion, goBackFromDepth } = createControls(page)
  const [complaint, update] = [dialog('Complaint LKV-1084').first(), dialog('Update Complaint')]
  const remarks = update.getByRole('textbox', { name: 'Remarks' })

  await page.goto('/admin/#/complaint-dashboard')
  await button('LKV-1084').waitFor()
  await page.getByRole('link', { name: 'Search Complaint' }).click()
  await page.waitForURL('**/#/complaint')
  await button('LKV-1084').click()
  // Pressing the button again while the dialog is loading must not open a second one.
  for (const key of ['Enter', 'Enter']) await complaint.getByRole('button', { name: 'Update' }).press(key)
  await remarks.fill('Parts ordered.')

  const pressEscape = () => page.keyboard.press('Escape')
  const openOtherScreen = () => page.evaluate(() => void (location.hash = '#/complaint-dashboard'))
  const goFarBack = () => page.evaluate(() => history.go(-3))
  for (const tryToLeave of [
    pressEscape,
    () => page.mouse.click(5, 5),
    () => goBackFromDepth(2),
    goFarBack,
    () => goBackFromDepth(2),
    openOtherScreen,
  ]) {
    await waitForBackDepth(2)
    await tryToLeave()
    await answerDiscardQuestion('Keep Editing')
    await page.waitForURL('**/#/complaint')
    expect(await remarks.inputValue()).toBe('Parts ordered.')
  }
  await goBackFromDepth(2)
  await answerDiscardQuestion('Discard')
  await update.waitFor({ state: 'detached' })

  const photo = { name: 'tap.png', mimeType: 'image/png', buffer: await page.screenshot() }
  await complaint.locator('[type=file]').setInputFiles(photo)
  await button('Remove').waitFor()
  await pressEscape()
  await answerDiscardQuestion('Keep Editing')

  // A comment that has been sent is no longer an unsaved change.
  await complaint.getByLabel('Write a comment').fill('On our way.')
  await complaint.getByRole('button', { name: 'Send' }).click()
  await complaint.getByRole('listitem').getByText('On our way.').waitFor()
  await goBackFromDepth(1)
  await complaint.waitFor({ state: 'detached' })

  // Forward, a telephone link and a reload must not leave an extra history entry, because Back would then do nothing.
  await page.goForward()
  await waitForBackDepth(0)
  await button('LKV-1084').click()
  await waitForBackDepth(1)
  await page.evaluate(() => Object.assign(document.createElement('a'), { href: 'tel:100' }).click())
  await pressEscape()
  await complaint.waitFor({ state: 'detached' })
  await page.goBack()
  await page.waitForURL('**/#/complaint-dashboard')
  await page.goForward()
  await page.waitForURL('**/#/complaint')
  await button('LKV-1084').click()
  await waitForBackDepth(1)
  await page.reload()
  await button('LKV-1084').waitFor()
  await goBackFromDepth(0)
  await page.waitForURL('**/#/complaint-dashboard')
})

test('the second half of a double click does not press a button that has just appeared under the pointer', async () => {
  const { page } = await openPage({ as: 'admin' })
  const { dialog, button } = createControls(page)
  const form = dialog('New Complaint')
  await page.goto('/admin/#/complaint')
  await button('New Complaint').waitFor()
  const clickDetails = await page.evaluateHandle(() => {
    const details: number[] = []
    document.addEventListener('click', ({ detail }) => details.push(detail))
    return details
  })
  for (const [name, state] of [
    ['New Complaint', 'visible'],
    ['Dismiss', 'detached'],
  ] as const) {
    // The dialog grows when its list has loaded, which moves its close button.
    if (state === 'detached') await form.getByRole('button', { name: 'Plumbing' }).waitFor()
    await button(name).hover()
    for (const clickCount of [1, 2]) {
      await page.mouse.down({ clickCount })
      await page.mouse.up({ clickCount })
      await form.waitFor({ state })
    }
  }
  expect(await clickDetails.jsonValue()).toEqual([1, 1])
})

test('a tap outside a dialog does not press what is behind it', async () => {
  const { page } = await openPage({ as: 'admin', screen: 'phone' })
  const { dialog, button } = createControls(page)
  await page.goto('/admin/#/complaint')
  await button('Actions: LKV-1084').click()
  await button('Assign').click()
  await dialog(/Assign/).waitFor()
  const menu = (await page.locator('header').getByTitle('Menu').first().boundingBox())!
  await page.touchscreen.tap(menu.x + 20, menu.y + 20)
  await dialog(/Assign/).waitFor({ state: 'detached' })
  expect(await page.getByRole('link', { name: 'Dashboard' }).count()).toBe(0)
})

test("Back goes through a technician's views in the open tab", async () => {
  const { page, demo } = await openPage({ as: 'groundstaff', deployment: 'technician', screen: 'phone' })
  const { button, waitForBackDepth, answerDiscardQuestion, goBackFromDepth } = createControls(page)
  const remarks = page.getByLabel('Add completing remarks')

  await page.goto('/staff/')
  await button(/Weekly check of the fire pump WO-/).click()
  await waitForBackDepth(1)
  await page.reload()
  await remarks.waitFor()

  await button('Service Requests').click()
  await button('New service request').click()
  await button('Plumbing').click()
  await button('Leaking tap').click()
  await page.getByRole('textbox', { name: 'Description' }).fill('In the gym.')
  await goBackFromDepth(2)
  await answerDiscardQuestion('Discard')
  await page.getByRole('heading', { name: 'Select Category' }).waitFor()
  await goBackFromDepth(1)
  await button(/The kitchen tap drips/)
    .first()
    .waitFor()
  expect(page.url()).toContain('tab=complaint')

  await page.getByRole('navigation').getByRole('button').first().click()
  // No question is needed, because this field is saved when the person leaves it.
  await remarks.fill('Runs well.')
  await goBackFromDepth(1)
  await remarks.waitFor({ state: 'detached' })
  await expect
    .poll(() => demo.requests.some(({ body }) => JSON.stringify(body ?? '').includes('Runs well.')))
    .toBe(true)
  await waitForBackDepth(0)
})

test('a dialog that opens another page does not cancel that when it closes', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  demo.setReply('GET main/constantBySocietyAndUsers', { constantBySociety: [], constant: [], users: [] })
  // Delays the new page, so that the closing dialog removes its history entry in the meantime.
  await page.route('**/registration/**', (route) => void setTimeout(() => route.continue(), 500))
  const { dialog, waitForBackDepth } = createControls(page)
  await page.goto('/admin/')
  await waitForBackDepth(1)
  await dialog('No Customer Found').getByRole('button', { name: 'Continue' }).click()
  await page.waitForURL('**/registration/**')
})

test('Cancel during a save asks until the reply arrives, and the list shows the new entry in any case', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const { dialog, button, answerDiscardQuestion } = createControls(page)
  await page.goto('/stock/#!/stock/adjustments')
  const countBefore = await page.getByText('Street light 45 W').count()
  for (const [at, isDiscarded] of [false, true].entries()) {
    await button('Adjust Stock').click()
    const form = dialog(/Adjust Stock/)
    await form.getByRole('combobox', { name: 'Type' }).selectOption({ index: 1 })
    await pickOption(form.getByRole('combobox', { name: /^Item/ }), 'Street light 45 W')
    await form.getByRole('spinbutton', { name: 'Quantity' }).fill('3')
    const releaseReply = demo.holdReplies('POST ppm/v3/stock/adjust/add')
    await form.getByRole('button', { name: 'Save' }).click()
    await form.getByRole('button', { name: 'Cancel' }).click()
    await dialog('Discard your changes?').waitFor()
    if (isDiscarded) await answerDiscardQuestion('Discard')
    releaseReply()
    await expect.poll(() => page.getByText('Street light 45 W').count()).toBe(countBefore + 1 + at)
    await expect.poll(() => page.getByRole('dialog').count()).toBe(0)
  }
})

test('the page of a record asks before it is left as long as it contains an unsaved comment', async () => {
  const { page } = await openPage({ as: 'admin' })
  const { button, answerDiscardQuestion, goBackFromDepth, waitForBackDepth } = createControls(page)
  await page.goto('/vantix/#!/site/12/work-order')
  await button(/WO-1060/).waitFor()
  await page.evaluate(() => void (location.hash = '#!/site/12/wo/WO-1060'))
  await page.getByRole('textbox', { name: 'Add a comment' }).fill('Seal ordered.')
  for (const choice of ['Keep Editing', 'Keep Editing', 'Discard']) {
    await page.waitForURL('**/wo/WO-1060')
    await goBackFromDepth(1)
    await answerDiscardQuestion(choice)
  }
  await page.waitForURL('**/work-order')
  await waitForBackDepth(0)
})

test('a double click on Remove removes only one of several people', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const { button } = createControls(page)
  const workOrder = demo.site.graph.getByName('WORKORDER', 'Weekly check of the fire pump')
  workOrder.Assigned = [3, 11, 12]
  await page.goto('/vantix/#!/site/12/work-order')
  await button(new RegExp(`${workOrder['Sequence No']}`)).click()
  await page
    .getByRole('group', { name: 'Assignee' })
    .getByRole('button', { name: /Remove/ })
    .first()
    .dblclick()
  await expect.poll(() => workOrder.Assigned).toHaveLength(2)
})

test('a double click on Delete removes only one schedule, although the next one has moved under the pointer', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const { button, dialog } = createControls(page)
  const { graph } = demo.site
  const { uuid: pm_uuid, site_uuid } = graph.getByName('PM', 'Test the fire alarm')
  for (const cron of ['0 7 * * *', '0 8 * * *']) graph.add('SCHEDULE', site_uuid, { pm_uuid, cron, active: true })
  await page.goto('/vantix/#!/site/12/pm')
  await button(/^Test the fire alarm/).click()
  await button(/^Active Monthly/).click()
  const deleteButton = dialog('Set Recurrence').getByRole('button', { name: 'Delete' }).first()
  // Both clicks happen inside the page, because a busy machine might leave too much time between real ones.
  await deleteButton.evaluate(async (firstButton) => {
    const { x, y } = firstButton.getBoundingClientRect()
    function click(detail: number) {
      for (const type of ['mousedown', 'click']) {
        const event = new MouseEvent(type, { detail, bubbles: true, cancelable: true })
        Object.defineProperty(event, 'timeStamp', { value: detail * 200 })
        document.elementFromPoint(x + 9, y + 9)!.dispatchEvent(event)
      }
    }
    click(1)
    while (firstButton.isConnected) await new Promise(requestAnimationFrame)
    click(2)
  })
  await dialog('Set Recurrence').getByRole('button', { name: 'Close' }).click()
  await dialog('Set Recurrence').waitFor({ state: 'detached' })
  expect(graph.findAll('SCHEDULE', { pm_uuid })).toHaveLength(2)
})

test('in the maintenance app, "Keep Editing" keeps the dialog or the section that a new address would close', async () => {
  const { page } = await openPage({ as: 'admin' })
  const { button, answerDiscardQuestion } = createControls(page)
  const openAddress = (address: string) => page.evaluate((hash) => void (location.hash = hash), `#!/site/12/${address}`)
  const name = page.getByRole('dialog').getByRole('textbox', { name: 'Name' })
  const emails = page.getByRole('textbox', { name: 'Item Reorder Alert Emails' })

  await page.goto('/vantix/#!/site/12/location')
  await button(/^Add Location/).click()
  await name.fill('Roof')
  await openAddress('setup?section=inventory-settings')
  await answerDiscardQuestion('Keep Editing')
  await page.waitForURL('**/location')
  expect(await name.inputValue()).toBe('Roof')

  await openAddress('setup?section=inventory-settings')
  await answerDiscardQuestion('Discard')
  await emails.fill('store@example.com')
  await page.getByRole('link', { name: 'Setup' }).click()
  await answerDiscardQuestion('Keep Editing')
  await page.waitForURL('**/setup?section=inventory-settings')
  expect(await emails.inputValue()).toBe('store@example.com')
})
