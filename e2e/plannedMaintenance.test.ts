import { findUser, OAKWOOD } from '@demo/accounts/people'
import { addInstruction } from '@demo/maintenance/instructions'
import { getSiteUuid } from '@demo/maintenance/sites'
import { expect, test } from 'vitest'
import { button, press } from './controls'
import { openPage } from './journey'

const JOB = 'Flush the roof tank'

test("from a site that is not set up to a planned job in the technician's list", async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const dialog = page.getByRole('dialog')
  const getDialogButton = (name: string | RegExp) => button(dialog, name).last()
  const { graph, users } = demo.site
  const site_uuid = getSiteUuid(OAKWOOD)!
  findUser(users, 'groundstaff').societyId = OAKWOOD
  const checklist = graph.add('CHECKLIST', site_uuid, { Name: 'Tank care' })
  addInstruction(graph, checklist, { title: 'Open the drain valve', type: 'checkbox', order: 1, ref_type: 'CL' })

  await page.goto(`/vantix/#!/site/${OAKWOOD}/pm`)
  await press(page, 'Get Started')
  await page.getByRole('heading', { name: 'Work Orders' }).waitFor()
  await page.getByRole('link', { name: 'PM Schedule' }).click()

  await press(page, 'Add PM')
  await dialog.getByRole('textbox', { name: 'Name' }).fill(JOB)
  await getDialogButton('Add PM').click()

  await press(page, 'Create a Schedule')
  await getDialogButton('Add new Schedule').click()
  await getDialogButton('Save').click()
  await dialog.getByRole('switch').waitFor()
  await getDialogButton('Save').and(page.locator(':focus')).waitFor()
  await getDialogButton('Close').click()

  await press(page, /Select Checklist/i)
  await dialog.getByText('Tank care').click()
  await expect.poll(() => graph.findAll('INSTRUCTION', { ref_uuid: graph.getByName('PM', JOB).uuid })).toHaveLength(1)

  await press(page, 'Add Assignee or Team')
  await dialog.getByText('Ravi Kumar').click()
  await button(page, /Remove Ravi Kumar/).waitFor()

  const opening = page.context().waitForEvent('page')
  await press(page, 'Create Wo')
  const workOrderPage = await opening
  await workOrderPage.getByRole('article', { name: JOB }).waitFor()
  expect(workOrderPage.url()).toContain(`/site/${OAKWOOD}/wo/`)
  expect(graph.getByName('PM', JOB)).toMatchObject({ site_uuid })
  expect(demo.getRequests('POST ppm/v3/schedule/pm')).toMatchObject([{ body: { cron: '0 9 * * *', active: true } }])

  const { page: phone } = await openPage({ as: 'groundstaff', deployment: 'technician', screen: 'phone', demo })
  await phone.goto('/')
  await phone.getByRole('button', { name: JOB }).click()
  await phone.getByRole('checkbox', { name: 'Open the drain valve' }).waitFor()
})
