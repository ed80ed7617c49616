import { httpError, Reply } from '@demo/core/route'
import { NO_REPLY, type SubstituteHandler } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import { expectMessage, press, pressFirst } from './controls'
import { openPage } from './journey'

const PUMP = 'Weekly check of the fire pump'
const SIGN_IN_PAGE = new Reply(200, '<h1>Welcome to our guest network</h1>', 'text/html')

test('what a technician enters on a bad network is sent until it arrives, and signing out waits for that', async () => {
  const { page, demo } = await openPage({
    as: 'groundstaff',
    deployment: 'technician',
    screen: 'phone',
    expectedErrors: /Failed to load resource|status 401/,
  })
  await page.clock.install()
  await page.goto('/staff/')
  await press(page, new RegExp(`${PUMP} WO-`))
  const checkbox = page.getByRole('checkbox', { name: 'Run the pump for ten minutes' })
  const pressureField = page.getByRole('spinbutton', { name: 'Delivery pressure (bar)' })
  await checkbox.waitFor()

  const failures = [httpError(503), httpError(401), SIGN_IN_PAGE, NO_REPLY]
  let isFailing = true
  const failWithNextError: SubstituteHandler = ({ user }, getDefaultReply) =>
    isFailing && user.role === 'groundstaff' ? failures[demo.requests.length % failures.length] : getDefaultReply()
  for (const call of ['PUT ppm/v3/inst', 'PUT ppm/v3/workorder']) demo.setReply(call, failWithNextError)
  await checkbox.press('Space')
  await pressureField.press('7')
  await pressureField.press('Tab')
  await page.getByLabel('Add completing remarks').pressSequentially('Runs well.')
  await press(page, 'Mark as Completed')
  await page.getByRole('alert').filter({ hasText: 'You have changes that are not saved.' }).waitFor()
  await page.getByText('Not sent yet: 3').waitFor()
  failures.splice(0, failures.length, httpError(401))
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await page.getByRole('link', { name: 'Sign In' }).waitFor()

  // A colleague opens the same order, and reads the gauge again.
  const colleague = await openPage({ as: 'supervisor', demo })
  await colleague.page.goto('/vantix/#!/site/12/work-order')
  await pressFirst(colleague.page, new RegExp(`${PUMP} WO-`))
  const colleaguePressureField = colleague.page.getByRole('spinbutton', { name: 'Delivery pressure (bar)' })
  await colleaguePressureField.press('9')
  await expectMessage(colleague.page, 'Instruction updated.', colleaguePressureField.press('Tab'))

  isFailing = false
  await page.clock.runFor(60_000)
  await page.getByText('Not saved: 7').waitFor()
  expect([await pressureField.inputValue(), await checkbox.isChecked()]).toEqual(['9', true])
  await press(page, 'Discard')
  await page.getByText('Site Code # 12').waitFor()

  const finishUpload = demo.holdReplies('POST document/*')
  await press(page, 'Take Photo')
  await page.waitForFunction(() => document.querySelector<HTMLVideoElement>('dialog video')?.videoWidth)
  await page.getByRole('dialog').getByRole('button', { name: 'Take Photo' }).click()
  await page.getByText('Saving').waitFor()
  await press(page, 'Logout')
  await page.clock.runFor(3000)
  await page.getByRole('dialog').getByText('Photo of the pressure gauge').waitFor()
  finishUpload()
  await page.waitForURL('**/login.html')

  const order = demo.site.graph.getByName('WORKORDER', PUMP)
  const results = demo.site.graph.findAll('INSTRUCTION', { ref_uuid: order.uuid }).map(({ result }) => result)
  expect([order.instruction_remark, results]).toEqual(['Runs well.', ['1', 9, expect.stringMatching(/photo/)]])
})
