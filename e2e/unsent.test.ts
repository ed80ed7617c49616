import { httpError, Reply } from '@demo/core/route'
import { NO_REPLY, type SubstituteHandler } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import { press, pressFirst, told } from './controls'
import { visit } from './journey'

const PUMP = 'Weekly check of the fire pump'
const SIGN_IN_PAGE = new Reply(200, '<h1>Welcome to our guest network</h1>', 'text/html')

test('what a technician enters on a bad network is sent until it has arrived, also before a sign-out', async () => {
  const { page, demo } = await visit({
    as: 'groundstaff',
    deployment: 'technician',
    screen: 'phone',
    expected: /Failed to load resource|status 401/,
  })
  await page.clock.install()
  await page.goto('/staff/')
  await press(page, new RegExp(`${PUMP} WO-`))
  const tick = page.getByRole('checkbox', { name: 'Run the pump for ten minutes' })
  const pressure = page.getByRole('spinbutton', { name: 'Delivery pressure (bar)' })
  await tick.waitFor()

  const failures = [httpError(503), httpError(401), SIGN_IN_PAGE, NO_REPLY]
  let isBad = true
  const failInTurn: SubstituteHandler = ({ user }, usual) =>
    isBad && user.role === 'groundstaff' ? failures[demo.requests.length % failures.length] : usual()
  for (const call of ['PUT ppm/v3/inst', 'PUT ppm/v3/workorder']) demo.setReply(call, failInTurn)
  await tick.press('Space')
  await pressure.press('7')
  await pressure.press('Tab')
  await page.getByLabel('Add completing remarks').pressSequentially('Runs well.')
  await press(page, 'Mark as Completed')
  await page.getByRole('alert').filter({ hasText: 'You have changes that are not saved.' }).waitFor()
  await page.getByText('Not sent yet: 3').waitFor()
  failures.splice(0, failures.length, httpError(401))
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await page.getByRole('link', { name: 'Sign In' }).waitFor()

  // A colleague opens the same order, and reads the gauge again.
  const colleague = await visit({ as: 'supervisor', demo })
  await colleague.page.goto('/vantix/#!/site/12/work-order')
  await pressFirst(colleague.page, new RegExp(`${PUMP} WO-`))
  const theirs = colleague.page.getByRole('spinbutton', { name: 'Delivery pressure (bar)' })
  await theirs.press('9')
  await told(colleague.page, 'Instruction updated.', theirs.press('Tab'))

  isBad = false
  await page.clock.runFor(60_000)
  await page.getByText('Not saved: 7').waitFor()
  expect([await pressure.inputValue(), await tick.isChecked()]).toEqual(['9', true])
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
  const answers = demo.site.graph.findAll('INSTRUCTION', { ref_uuid: order.uuid }).map(({ result }) => result)
  expect([order.instruction_remark, answers]).toEqual(['Runs well.', ['1', 9, expect.stringMatching(/photo/)]])
})
