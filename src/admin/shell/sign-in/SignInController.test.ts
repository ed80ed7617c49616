import { DEMO_OTP, DEMO_PASSWORD } from '@demo/accounts/people'
import { expect, test, vi } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { readSession } from '@/common/session/session'
import { demo, openedAddresses, useSettings, getShownMessages } from '@/common/testing/harness'
import { SignInController } from './SignInController'

async function openForm(identity: string, password = '') {
  vi.spyOn(location, 'reload').mockImplementation(() => {})
  const { session } = await openShell()
  return { session, form: Object.assign(new SignInController(session), { item: { identity, password } }) }
}

test('if a password belongs to several accounts, the person chooses one, and its session is stored', async () => {
  const { form } = await openForm('several@demo.example')
  await form.login()
  expect([getShownMessages(), demo.getRequests('POST main/login')]).toEqual([['warning: Please Enter Values !!'], []])

  form.item.password = DEMO_PASSWORD
  await form.login()
  expect(form.multipleFlats.map(({ flat_no }) => flat_no)).toEqual(['Daniel Roy', 'Daniel Roy'])
  await form.login(form.multipleFlats[1])
  expect(readSession()?.id).toBe(21)
  expect(openedAddresses).toEqual([expect.stringMatching(/#\/dashboard$/)])
})

test('a late reply signs nobody in after the form was closed', async () => {
  const { form } = await openForm('supervisor@demo.example', DEMO_PASSWORD)
  const release = demo.holdReplies('POST main/login')
  const pendingLogin = form.login()
  form.end()
  release()
  await pendingLogin
  expect([readSession()?.role, openedAddresses]).toEqual(['admin', []])
})

test("a user whose role this app doesn't allow is signed out, and sees why", async () => {
  const { form, session } = await openForm('vendor@demo.example', DEMO_PASSWORD)
  useSettings({ APP_ROLES: ['admin'] })
  await form.login()
  expect([readSession(), session.signOutMessage]).toEqual([undefined, 'This app is not for vendor'])
})

test('if only one allowed account belongs to the OTP, the person is signed in with it', async () => {
  const { form } = await openForm('several@demo.example')
  await form.sendOTP()
  demo.setReply('POST main/validateotp', ({ body }, usual) =>
    body.otp ? usual() : { status: 'warning', message: 'No OTP' },
  )
  await form.verifyOTP()
  expect([form.display, form.makeVisible]).toEqual([{ error: 'No OTP' }, true])

  useSettings({ APP_ROLES: ['supervisor'] })
  form.otp.val = DEMO_OTP
  await form.verifyOTP()
  expect(readSession()?.id).toBe(21)
})

test('a new password is accepted if it is long enough and was typed twice', async () => {
  const { form } = await openForm('9800000004')
  await form.otpCheck()
  form.otp.val = DEMO_OTP
  await form.otpVal()
  for (const [pswd, cpswd] of [
    ['four', 'four'],
    ['fives', 'other'],
    ['fives', 'fives'],
  ] as const) {
    form.chpwd = { pswd, cpswd }
    await form.changePassword()
  }
  expect(getShownMessages()).toEqual(['warning: Length must me More than 4', 'warning: Password must be Same'])
  expect([form.otp.form, demo.site.users[3]?.password]).toEqual(['chpwd-ok', 'fives'])
})
