import { refusal } from '@demo/core/route'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, pickOption, press } from './controls'
import { openPage } from './journey'

const UPLOAD_ROUTE = 'POST document/v1/society/12/publicupload'

async function attachFile(page: Page, field: string) {
  const attachButton = page.getByRole('group', { name: field }).getByRole('button', { name: 'Attach file' })
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), attachButton.click()])
  await chooser.setFiles({ name: 'plan.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') })
}

test('a slow upload is added to the asset even if another tab is open by then', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const pump = demo.site.graph.getByName('ASSET', 'Fire pump')
  pump.Manuals = ''
  const releaseReply = demo.holdReplies(UPLOAD_ROUTE)

  await page.goto(`/vantix/#!/site/12/ast/${pump['Sequence No']}`)
  await attachFile(page, 'Manuals')
  await page.getByRole('tab', { name: 'Child' }).click()
  await button(page, /^Jockey pump/).waitFor()
  releaseReply()
  await page.getByRole('tab', { name: 'Info' }).click()
  await press(page, 'Save')
  await expect.poll(() => pump.Manuals).toEqual([expect.stringContaining('plan')])
})

test('a slow upload is added to the work order even if it has been closed by then', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const workOrder = demo.site.graph.getByName('WORKORDER', 'Weekly check of the fire pump')
  workOrder.Photos = ''
  const releaseReply = demo.holdReplies(UPLOAD_ROUTE)

  await page.goto('/vantix/#!/site/12/work-order')
  await press(page, new RegExp(`${workOrder['Sequence No']}`))
  await attachFile(page, 'Photos')
  await page.getByRole('link', { name: 'Location' }).click()
  await page.getByRole('heading', { name: 'Location', exact: true }).waitFor()
  releaseReply()
  await expect.poll(() => workOrder.Photos).toEqual([expect.stringContaining('plan')])
})

test('a file is removed without a question while its contract is not saved yet', async () => {
  const { page } = await openPage({ as: 'admin' })
  const dialogs = page.getByRole('dialog')

  await page.goto('/vantix/#!/site/12/amc')
  await press(page, 'Add AMC')
  await press(dialogs, 'Field')
  await press(dialogs.last(), /^Documents/)
  await press(dialogs.last(), 'Add')
  await attachFile(page, 'Documents')
  await press(dialogs, /^Remove .*plan/)
  await button(page, /^Remove .*plan/).waitFor({ state: 'detached' })
})

test('a name that was refused is marked, is not discarded without a question, and can be sent again', async () => {
  const { page, demo } = await openPage({ as: 'admin', screen: 'phone' })
  const tower = demo.site.graph.getByName('LOCATION', 'Tower A')
  const restoreReply = demo.setReply('PUT ppm/v3/location', refusal('Not now.'))

  await page.goto('/vantix/#!/site/12/location')
  await press(page, /^Tower A/)
  await page.getByRole('textbox', { name: 'Name' }).fill('North tower')
  await page.getByRole('tab', { name: 'Assets' }).click()
  await button(page, 'Try Again').waitFor()
  await page.goBack()
  await press(page, 'Keep Editing')
  restoreReply()
  await press(page, 'Try Again')
  await expect.poll(() => tower.Name).toBe('North tower')
  await button(page, 'Try Again').waitFor({ state: 'hidden' })
})

test('opening another record asks about an unsaved comment, but not about a value that is being saved', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const question = page.getByRole('dialog', { name: 'Discard your changes?' })
  const comment = page.getByPlaceholder('Add a comment')
  const pump = demo.site.graph.getByName('AMC', 'Fire pump overhaul')

  await page.goto('/vantix/#!/site/12/amc')
  await press(page, /^Lift maintenance/)
  await comment.fill('The ropes are worn.')
  // This saves the status, but not the comment.
  await press(page, 'Disable')
  await button(page, 'Enable').waitFor()
  await press(page, /^Fire pump overhaul/)
  await press(question, 'Keep Editing')
  await press(page, /^Expired/)
  await button(page, /^Camera upkeep/).waitFor()
  expect(await comment.inputValue()).toBe('The ropes are worn.')

  await press(page, /^Open/)
  await press(page, /^Fire pump overhaul/)
  await press(question, 'Discard')
  // Both values must be saved, although the person opens another record early. In the first case, the second value
  // waits for the reply to the first one. In the second case, both wait until the record has loaded.
  for (const [heldRoute, From, To] of [
    ['PUT ppm/v3/amc', '2020-02-03', '2031-02-03'],
    ['GET ppm/v3/amc', '2020-02-04', '2031-02-04'],
  ] as const) {
    const releaseReply = demo.holdReplies(heldRoute)
    await press(page, /^Fire pump overhaul/)
    await page.getByRole('textbox', { name: 'From' }).fill(From)
    await page.getByRole('textbox', { name: 'To', exact: true }).fill(To)
    await press(page, /^Lift maintenance/)
    await expect.poll(() => page.getByRole('textbox', { name: 'Name' }).inputValue()).toBe('Lift maintenance')
    releaseReply()
    await expect.poll(() => [pump.From, pump.To]).toEqual([From, To])
  }
  expect(await question.count()).toBe(0)
})

test('a reload asks while a typed value is not saved yet, but not after Enter or after a choice from a list', async () => {
  const { page } = await openPage({ as: 'admin' })
  const isAsked = () => page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })))
  await page.goto('/vantix/#!/site/12/compliance')
  await press(page, /^Lift licence/)
  await page.getByRole('textbox', { name: 'Name', exact: true }).fill('Lift permit')
  expect(await isAsked()).toBe(true)
  await page.keyboard.press('Enter')
  expect(await isAsked()).toBe(false)
  await pickOption(page.getByRole('combobox', { name: 'Category' }).last(), 'Fire')
  expect(await isAsked()).toBe(false)
})
