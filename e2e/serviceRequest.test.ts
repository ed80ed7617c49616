import { DEMO_OTP } from '@demo/accounts/people'
import { expect, test } from 'vitest'
import { button, press } from './controls'
import { openPage } from './journey'

test("a technician comments with a photo, and closes a service request with the resident's OTP", async () => {
  const { page, demo } = await openPage({ as: 'groundstaff', deployment: 'technician', screen: 'phone' })
  const request = demo.site.helpDesk.complaints.find(({ ask_otp, status }) => ask_otp && status === 'Open')!
  const row = page.getByRole('button', { name: new RegExp(`^${request.com_no.slice(4)} `) })
  async function choosePhoto(buffer: Buffer) {
    const [chooser] = await Promise.all([page.waitForEvent('filechooser'), press(page, 'Select Photo')])
    await chooser.setFiles({ name: 'tap.png', mimeType: 'image/png', buffer })
  }

  await page.goto('/staff/')
  await press(page, 'Service Requests')
  await row.click()

  await page.getByLabel('comment here...').fill('Descaled the inlet.')
  await choosePhoto(Buffer.alloc(4_000_001))
  await page.getByText('Image size must be less than 4MB').waitFor()
  await choosePhoto(await page.screenshot())
  await button(page, 'Remove').waitFor()
  await button(page, 'Send').dblclick()
  await page.getByRole('listitem').filter({ hasText: 'Descaled the inlet.' }).getByAltText('Photo').waitFor()
  const comments = demo.getRequests('POST main/staff/addcomment')
  expect(comments.map(({ body }) => body.file.slice(0, 23))).toEqual(['data:image/jpeg;base64,'])

  await page.getByLabel('Enter OTP').fill('000000')
  await press(page, 'Close')
  await page.getByText('The OTP is not right.').waitFor()
  expect(request.status).toBe('Open')

  await page.getByLabel('Enter OTP').fill(DEMO_OTP)
  await press(page, 'Close')
  await press(page, 'Closed')
  await row.waitFor()
  expect(request.status).toBe('Closed')
})

test('without the right to update complaints there is no way to close one', async () => {
  const { page, demo } = await openPage({ as: 'groundstaff', deployment: 'technician', screen: 'phone' })
  const technician = demo.site.users.find(({ role }) => role === 'groundstaff')!
  technician.permissions = ['COM.R']

  await page.goto('/staff/')
  await page.getByRole('button', { name: 'Service Requests' }).click()
  await page.getByRole('button', { name: 'The kitchen tap drips' }).first().click()
  await page.getByRole('list', { name: 'Comments' }).waitFor()
  await page.getByRole('button', { name: 'Close' }).waitFor({ state: 'hidden' })
})
