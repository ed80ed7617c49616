import { refusal } from '@demo/core/route'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, press } from './controls'
import { visit } from './journey'

const UPLOAD = 'POST document/v1/society/12/publicupload'

async function attachPlan(page: Page, field: string) {
  const attach = page.getByRole('group', { name: field }).getByRole('button', { name: 'Attach file' })
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), attach.click()])
  await chooser.setFiles({ name: 'plan.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') })
}

test("a slow upload reaches its asset's field while another tab shows", async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const pump = demo.site.graph.getByName('ASSET', 'Fire pump')
  pump.Manuals = ''
  const finish = demo.holdReplies(UPLOAD)

  await page.goto(`/vantix/#!/site/12/ast/${pump['Sequence No']}`)
  await attachPlan(page, 'Manuals')
  await page.getByRole('tab', { name: 'Child' }).click()
  await button(page, /^Jockey pump/).waitFor()
  finish()
  await page.getByRole('tab', { name: 'Info' }).click()
  await press(page, 'Save')
  await expect.poll(() => pump.Manuals).toEqual([expect.stringContaining('plan')])
})

test('a slow upload reaches a work order that was closed meanwhile', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const order = demo.site.graph.getByName('WORKORDER', 'Weekly check of the fire pump')
  order.Photos = ''
  const finish = demo.holdReplies(UPLOAD)

  await page.goto('/vantix/#!/site/12/work-order')
  await press(page, new RegExp(`${order['Sequence No']}`))
  await attachPlan(page, 'Photos')
  await page.getByRole('link', { name: 'Location' }).click()
  await page.getByRole('heading', { name: 'Location', exact: true }).waitFor()
  finish()
  await expect.poll(() => order.Photos).toEqual([expect.stringContaining('plan')])
})

test('a file of a contract that is not stored yet is removed without a question', async () => {
  const { page } = await visit({ as: 'admin' })
  const dialogs = page.getByRole('dialog')

  await page.goto('/vantix/#!/site/12/amc')
  await press(page, 'Add AMC')
  await press(dialogs, 'Field')
  await press(dialogs.last(), /^Documents/)
  await press(dialogs.last(), 'Add')
  await attachPlan(page, 'Documents')
  await press(dialogs, /^Remove .*plan/)
  await button(page, /^Remove .*plan/).waitFor({ state: 'detached' })
})

test('a name that was not saved says so, is not dropped unasked, and can be sent again', async () => {
  const { page, demo } = await visit({ as: 'admin', screen: 'phone' })
  const tower = demo.site.graph.getByName('LOCATION', 'Tower A')
  const mend = demo.setReply('PUT ppm/v3/location', refusal('Not now.'))

  await page.goto('/vantix/#!/site/12/location')
  await press(page, /^Tower A/)
  await page.getByRole('textbox', { name: 'Name' }).fill('North tower')
  await page.getByRole('tab', { name: 'Assets' }).click()
  await button(page, 'Try Again').waitFor()
  await page.goBack()
  await press(page, 'Keep Editing')
  mend()
  await press(page, 'Try Again')
  await expect.poll(() => tower.Name).toBe('North tower')
  await button(page, 'Try Again').waitFor({ state: 'hidden' })
})

test('another record drops no comment unasked, and does not ask about a value that is on its way', async () => {
  const { page, demo } = await visit({ as: 'admin' })
  const question = page.getByRole('dialog', { name: 'Discard your changes?' })
  const comment = page.getByPlaceholder('Add a comment')
  const pump = demo.site.graph.getByName('AMC', 'Fire pump overhaul')

  await page.goto('/vantix/#!/site/12/amc')
  await press(page, /^Lift maintenance/)
  await comment.fill('The ropes are worn.')
  // What this saves is not the comment.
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
  // The second value waits for the first, and then both for the record, which is still being read.
  for (const [held, From, To] of [
    ['PUT ppm/v3/amc', '2020-02-03', '2031-02-03'],
    ['GET ppm/v3/amc', '2020-02-04', '2031-02-04'],
  ] as const) {
    const answer = demo.holdReplies(held)
    await press(page, /^Fire pump overhaul/)
    await page.getByRole('textbox', { name: 'From' }).fill(From)
    await page.getByRole('textbox', { name: 'To', exact: true }).fill(To)
    await press(page, /^Lift maintenance/)
    await expect.poll(() => page.getByRole('textbox', { name: 'Name' }).inputValue()).toBe('Lift maintenance')
    answer()
    await expect.poll(() => [pump.From, pump.To]).toEqual([From, To])
  }
  expect(await question.count()).toBe(0)
})
