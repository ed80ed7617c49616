import { DEMO_OTP, DEMO_PASSWORD } from '@demo/accounts/people'
import { expect, test, vi } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { readSession } from '@/common/session/session'
import { demo, openedAddresses, useSettings, told } from '@/common/testing/harness'
import { SignInController } from './SignInController'

async function openForm(identity: string, password = '') {
  vi.spyOn(location, 'reload').mockImplementation(() => {})
  const { session } = await openShell()
  return { session, form: Object.assign(new SignInController(session), { item: { identity, password } }) }
}

test('a password that opens several accounts asks which, and the chosen one replaces the stored session', async () => {
  const { form } = await openForm('several@demo.example')
  await form.login()
  expect([told(), demo.sent('POST main/login')]).toEqual([['warning: Please Enter Values !!'], []])

  form.item.password = DEMO_PASSWORD
  await form.login()
  expect(form.multipleFlats.map(({ flat_no }) => flat_no)).toEqual(['Daniel Roy', 'Daniel Roy'])
  await form.login(form.multipleFlats[1])
  expect(readSession()?.id).toBe(21)
  expect(openedAddresses).toEqual([expect.stringMatching(/#\/dashboard$/)])
})

test('a late answer signs nobody in once the form was closed', async () => {
  const { form } = await openForm('supervisor@demo.example', DEMO_PASSWORD)
  const release = demo.hold('POST main/login')
  const late = form.login()
  form.end()
  release()
  await late
  expect([readSession()?.role, openedAddresses]).toEqual(['admin', []])
})

test('a role that this build does not admit is signed out and told why', async () => {
  const { form, session } = await openForm('vendor@demo.example', DEMO_PASSWORD)
  useSettings({ APP_ROLES: ['admin'] })
  await form.login()
  expect([readSession(), session.farewell]).toEqual([undefined, 'This app is not for vendor'])
})

test('an OTP that leaves one admitted account signs in with it', async () => {
  const { form } = await openForm('several@demo.example')
  await form.sendOTP()
  demo.on('POST main/validateotp', ({ body }, usual) => (body.otp ? usual() : { status: 'warning', message: 'No OTP' }))
  await form.verifyOTP()
  expect([form.display, form.makeVisible]).toEqual([{ error: 'No OTP' }, true])

  useSettings({ APP_ROLES: ['supervisor'] })
  form.otp.val = DEMO_OTP
  await form.verifyOTP()
  expect(readSession()?.id).toBe(21)
})

test('a forgotten password is set anew, once it is long enough and typed twice', async () => {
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
  expect(told()).toEqual(['warning: Length must me More than 4', 'warning: Password must be Same'])
  expect([form.otp.form, demo.site.users[3]?.password]).toEqual(['chpwd-ok', 'fives'])
})
