import { expect, test } from 'vitest'
import { openPage } from './journey'

test('the contact form waits for the captcha and a message, then goes to the CRM', async () => {
  const { page, demo, origin } = await openPage({ screen: 'phone' })
  const submit = page.getByRole('button', { name: 'Submit' })
  await page.goto('/admin-contact.html?source=spring+fair')
  await page.getByLabel('Name').fill('Đặng Asha')
  await page.getByLabel('Phone').fill('9800000004')
  await page.getByLabel('Email').fill('asha+home@demo.example')
  await page.getByLabel('Your Message').fill('  ')
  expect(await submit.isDisabled()).toBe(true)

  await page.getByLabel('I am a person').check()
  await submit.click()
  expect(await page.getByRole('alert').textContent()).toBe('Your Message cannot be empty.')
  await page.keyboard.type('Please call.')
  await submit.click()
  await page.waitForURL('**/crm/lead')
  expect(demo.getBodies('POST crm/lead')).toMatchObject([
    {
      'Last Name': 'Đặng Asha',
      Email: 'asha+home@demo.example',
      Description: '  Please call.',
      'Lead Source': 'spring fair',
      returnURL: `${origin}/outside/product/#contact-us`,
    },
  ])
})

test("at a partner's address, people can sign in before the brand has loaded, and its logo appears later", async () => {
  const { page, demo, origin } = await openPage()
  const releaseReply = demo.holdReplies('GET brands/harbour/environment.json')
  await page.goto(`${origin.replace('localhost', 'harbour.localhost')}/login.html`)
  await page.locator('#identity').fill('resident@demo.example')
  await page.keyboard.press('Enter')
  await page.getByText('Please enter your password').waitFor()

  releaseReply()
  await page.getByRole('img', { name: 'Harbour Homes' }).waitFor()
  await page.keyboard.type('demo')
  await page.keyboard.press('Enter')
  await page.waitForURL('**/user/index.html')
})

test('on the public site, people can request a demo and sign in', async () => {
  const { page, demo } = await openPage({ screen: 'phone' })
  await page.goto('/site.html')
  await page.getByRole('link', { name: 'Request a demo' }).click()
  const form = page.locator('#contact-form')
  for (const label of ['Name', 'Flat no', 'Email', 'Phone', 'Message']) await form.getByLabel(label).fill('x')
  await form.getByRole('button', { name: 'Request for Demo' }).click()
  await form.getByText('Thank you').waitFor()
  expect(demo.getRequests('POST main/sendFeedback')[0]?.body.emailSubject).toBe('Requesting for demo')

  await page.locator('#identity').fill('resident@demo.example')
  await page.locator('#password').fill('demo')
  await page.keyboard.press('Enter')
  await page.waitForURL('**/user/index.html')
})
