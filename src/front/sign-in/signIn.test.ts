import { DEMO_OTP, findUser, openSession } from '@demo/accounts/people'
import { refusal, Reply, success } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { describe, expect, test, vi } from 'vitest'
import { fakePhone } from '@/common/phone/testing/fakePhone'
import { readSession, SESSION_KEY } from '@/common/session/session'
import { storedValue } from '@/common/session/stored'
import { demo, expectLogged, waitUntilSettled, signIn, waitOneTurn, useSettings } from '@/common/testing/harness'
import { element } from '../page'
import { press, showPage, shown, target } from '../testing/plainPage'
import { startSignInPage } from './startSignInPage'

const TECHNICIAN_BUILD = { APP_NAME: 'TECHNICIAN', APP_ROLES: ['admin', 'groundstaff', 'supervisor'] }

function openPage(query = '') {
  showPage('login.html', query)
  void startSignInPage()
}

const login = (who: string) => press('login-form', { identity: ` ${who}@demo.example `, password: 'demo' })

async function loginByOtp(who: string) {
  await press('otplogin')
  await press('otp-form', { identityotp: `${who}@demo.example` })
  await press('otp-form', { otp: DEMO_OTP })
}

describe('each role reaches its app', () => {
  const ADMIN = 'admin/#/dashboard'
  test.each([
    ['resident', 'user/index.html', 'user/index.html', 'user/index.html'],
    ['tenant', 'user/index.html', ADMIN, ADMIN],
    ['master', 'admin-dsb.html#/master', ADMIN, ADMIN],
    ['vendor', 'dwlvendor', ADMIN, ADMIN],
    ['partner', 'admin/#/register-society', ADMIN, ADMIN],
    ['groundstaff', 'staff/index.html', 'staff/index.html#!/site/12/dashboard', 'staff/index.html'],
    ['supervisor', ADMIN, ADMIN, ADMIN],
  ])('%s: by password, by OTP, with the stored record', async (role, ...targets) => {
    openPage()
    await login(role)
    await loginByOtp(role)
    openPage()
    expect(target()).toBe(targets.join())
  })

  test('the technician build takes administrators too, and a new sign-in never runs on the old session', async () => {
    useSettings(TECHNICIAN_BUILD)
    openPage()
    await login('admin')
    storedValue('ppm_sites').set({ 12: {} })
    await login('groundstaff')
    expect(target()).toBe('staff/index.html,staff/index.html#!/site/12/dashboard')
    expect(readSession()?.role).toBe('groundstaff')
    expect(storedValue('ppm_sites').get()).toBeUndefined()
  })

  test('the same person signs in again, and pages that are still open keep their site', async () => {
    openPage()
    await login('supervisor')
    storedValue('ppm_sites').set({ 12: {} })
    await login('supervisor')
    expect(storedValue('ppm_sites').get()).toEqual({ 12: {} })
  })

  test('the technician build refuses a resident, and drops a stored one', async () => {
    useSettings(TECHNICIAN_BUILD)
    signIn('resident')
    openPage()
    expect(shown('login_error')).toBe('This is for Technicians only.')
    await login('resident')
    expect(shown('login_error')).toBe('This is not for resident  Click here')
    expect([target(), localStorage.getItem(SESSION_KEY)]).toEqual(['', null])
  })
})

describe('signing in by password', () => {
  test('empty fields send nothing; a double press sends once', async () => {
    openPage()
    await press('login-form', { identity: ' ' })
    expect(shown('identity-hint')).toBe('Please enter your email or phone no.')
    expect(shown('password-hint')).toBe('Please enter your password')
    await Promise.all([login('admin'), login('admin')])
    expect(demo.requests.map(({ body }) => body)).toEqual([
      { identity: 'admin@demo.example', password: 'demo', tenant: '0' },
    ])
    expect(document.body.inert).toBe(true)
  })

  test('a sign-in that gets no answer leaves the other ways open, and its late answer signs nobody in', async () => {
    openPage()
    const release = demo.hold('POST main/login')
    void login('admin')
    await waitOneTurn()
    void press('forgot')
    expect(element('forgot-form').hidden).toBe(false)
    void login('groundstaff')
    release()
    await waitUntilSettled()
    expect([target(), shown('login_error')]).toEqual(['staff/index.html', undefined])
  })

  test('a late answer signs nobody in once another identity is typed', async () => {
    openPage()
    const release = demo.hold('POST main/login')
    void login('admin')
    await waitOneTurn()
    void login('groundstaff')
    release()
    await waitUntilSettled()
    expect(target()).toBe('staff/index.html')
  })

  test('the chosen account is sent, but not with another identity', async () => {
    openPage()
    await login('several')
    await press('login-form', { multipleFlats: '21' })
    expect(readSession()?.society_name).toBe('Cedar Business Park')
    await login('admin')
    expect(demo.requests.at(-1)?.body).not.toHaveProperty('user_id')
  })

  test.each([
    ['a refusal with markup', refusal('<img src=x>No'), '<img src=x>No'],
    ['a refusal with an error status', new Reply(401, '{"status":"error","message":"Locked"}'), 'Locked'],
    ['no reply', NO_REPLY, "can't be reached"],
    ['a reply that is no JSON', new Reply(200, '<h1>Proxy</h1>'), 'could not use'],
    ['a success without a record', success({}), 'could not use'],
  ] as const)('%s is told and loses nothing', async (_, reply, message) => {
    expectLogged(/POST .*login/)
    demo.on('POST main/login', reply)
    openPage()
    await login('admin')
    expect(shown('login_error')).toContain(message)
    expect([shown('login-initiating'), element('password').value, target()]).toEqual([undefined, 'demo', ''])
  })
})

test.each([
  [undefined, []],
  [null, []],
  [{ 0: 'COM.R', 2: 'PMT.R' }, ['COM.R', 'PMT.R']],
])('rights that come as %j are stored as a list, and sign in', async (permissions, list) => {
  demo.on('POST main/login', success({ ...openSession(findUser(demo.site.users, 'admin')), permissions }))
  openPage()
  await login('admin')
  expect([target(), readSession()?.permissions]).toEqual(['admin/#/dashboard', list])
})

test.each(['{broken', '"text"', '{"id":1}', '{"id":1,"api_token":"t","role":"groundstaff"}'])(
  'the stored record %s stays where it is and signs nobody in',
  (record) => {
    localStorage.setItem(SESSION_KEY, record)
    openPage()
    expect(shown('login_info')).toContain('Please sign in again')
    expect([target(), localStorage.getItem(SESSION_KEY)]).toEqual(['', record])
  },
)

test('the address fills the identity and names the return host, both as text', () => {
  openPage('?identity="><img src=x>&site=evil.example/%E0<b>')
  expect(element('identity').value).toBe('"><img src=x>')
  openPage()
  expect(localStorage.getItem('site')).toBe('evil.example%2F%EF%BF%BD%3Cb%3E')
})

test("the phone app's splash screen gives way to the page", async () => {
  vi.spyOn(console, 'debug').mockReturnValue()
  const phone = fakePhone()
  openPage()
  await waitUntilSettled()
  expect(phone.hideSplash).toHaveBeenCalled()
})

describe('the second script', () => {
  async function openSecond() {
    vi.spyOn(console, 'debug').mockReturnValue()
    useSettings({ SIGN_IN_SCRIPT: 'second', APP_NAME: 'TECHNICIAN' })
    showPage('login.html')
    await startSignInPage()
  }

  test.each([
    ['groundstaff', 'staff/index.html', 'staff/index.html', 'staff/index.html#!/site/12/dashboard'],
    ['tenant', 'user/index.html', 'admin/#/dashboard', 'admin/#/dashboard'],
  ])('knows no technician build, and leads %s by password, by OTP and with the stored record', async (role, ...to) => {
    fakePhone()
    await openSecond()
    await login(role)
    await loginByOtp(role)
    await openSecond()
    expect(target()).toBe(to.join())
  })

  test('drops a session that the service rejects, and only warns of a refused camera', async () => {
    expectLogged(/Camera permission/)
    vi.spyOn(console, 'debug').mockReturnValue()
    fakePhone().permissions.requestCamera.mockResolvedValue(false)
    signIn('admin')
    demo.on('GET main/checklogin', refusal('Expired'))
    await openSecond()
    expect([target(), readSession(), shown('login-initiating')]).toEqual(['', undefined, undefined])
    expect(console.warn).toHaveBeenCalledWith('Camera permission is not turned on')
    // This page stays, and so it is the one that takes push messages.
    await vi.waitFor(() => expect(console.debug).toHaveBeenCalledWith('Known to the push service:', true))
  })

  test('opens the app without a connection, and leaves it the push messages', async () => {
    const phone = fakePhone()
    signIn('groundstaff')
    demo.on('GET main/checklogin', NO_REPLY)
    await openSecond()
    expect(target()).toBe('staff/index.html#!/site/12/dashboard')
    expect(phone.push.setAppId).not.toHaveBeenCalled()
  })
})

test('a wrong OTP keeps the view; the right one offers each account', async () => {
  useSettings(TECHNICIAN_BUILD)
  openPage()
  await press('otplogin')
  await press('otp-form', { identityotp: 'several@demo.example' })
  expect(demo.requests[0]?.body.app_roles).toEqual(TECHNICIAN_BUILD.APP_ROLES)
  await press('otp-form', { otp: '1' })
  expect(shown('verotplogin_err')).toBe('This OTP is not correct.')

  await press('otp-form', { otp: ` ${DEMO_OTP} ` })
  element('accounts').querySelectorAll('button')[1]!.click()
  await waitUntilSettled()
  expect([readSession()?.id, target()]).toEqual([21, 'admin/#/dashboard'])
})

test('an OTP on its way to one address signs nobody in once another is typed', async () => {
  openPage()
  const release = demo.hold('POST main/generateotp')
  void press('otp-form', { identityotp: 'admin@demo.example' })
  await waitOneTurn()
  void press('otp-form', { identityotp: 'resident@demo.example' })
  release()
  await waitUntilSettled()
  await press('otp-form', { otp: DEMO_OTP })
  expect(readSession()?.role).toBe('resident')
})

test('a single account is signed in to at once, with all that the service told of it', async () => {
  openPage()
  const flats = [{ no: 'A-101', block: null }]
  const account = { user_id: 4, name: 'Anita', flat_no: null, society_name: 'Lakeview', tags: ['a', 'b'], flats }
  demo.on('GET main/getmyaccounts', success([account]))
  await loginByOtp('resident')
  expect(demo.bodies('POST main/logmein')).toEqual([
    {
      ...{ user_id: '4', name: 'Anita', flat_no: '', society_name: 'Lakeview', tags: ['a', 'b'] },
      ...{ 'flats[0][no]': 'A-101', 'flats[0][block]': '' },
    },
  ])
  expect(shown('accounts')).toBe('Anita(Lakeview)')
  expect(target()).toBe('user/index.html')
})

describe('getting a password', () => {
  test('a reset verifies the latest OTP, after a minute of waiting to resend', async () => {
    vi.useFakeTimers()
    openPage()
    await press('forgot')
    await press('forgot-form', { 'email-reset': '123' })
    expect(shown('msg_reset')).toContain('We know nobody')
    await press('forgot-form', { 'email-reset': '9800000001' })

    const after = (seconds: number) => vi.advanceTimersByTime(seconds * 1000) && shown('otp-resend')
    expect([after(1), after(59), element('otp-resend').disabled]).toEqual([
      'Resend OTP in 60 sec',
      'Resend OTP in 1 sec',
      true,
    ])
    expect([after(1), element('otp-resend').disabled, element('otp-verify').disabled]).toEqual([
      'Resend OTP',
      false,
      false,
    ])
    await press('otp-resend')
    await press('otp-step', { 'enter-otp': DEMO_OTP })
    expect(demo.sent('POST main/otpVal').map(({ body }) => body.id)).toEqual(['2'])

    await press('change-pwd-form', { 'new-password': 'four', 'conf-password': 'four' })
    expect(shown('ch-error')).toBe('Password should be Same and Length should be Greater than 4')
    await press('change-pwd-form', { 'new-password': 'five ', 'conf-password': 'five ' })
    expect(shown('change-ok')).toContain('Your Password is Changed')
    expect(demo.site.users[0]?.password).toBe('five ')
  })

  test('a first sign-in needs ten digits and an OTP', async () => {
    vi.useFakeTimers()
    openPage()
    await press('first-login')
    await press('first-login-form', { fs_mobile: '980000000' })
    expect([shown('first-login_err'), demo.requests]).toEqual(['Please enter your Email/Mobile no.', []])
    await press('first-login-form', { fs_mobile: '9800000004' })
    await press('otp-step', { 'enter-otp': DEMO_OTP })
    expect(demo.requests.at(-1)?.body).toEqual({ token: 'otp-proof-1', id: '1', phone: '9800000004' })
    expect(shown('fs-login-ok')).toContain('Password is Sent to Your Mobile')
  })

  test('a tenant has the password sent; a reset by email asks which unit', async () => {
    vi.useFakeTimers()
    openPage()
    await press('send-password')
    await press('send-password-form', { fs__email_mobile: 'tenant@demo.example' })
    expect(shown('first-login_suc')).toBe('Password sent to your Email/Phone no.')

    await press('forgot-fs')
    await press('reset-by-email', { 'email-reset': 'several@demo.example' })
    expect([element('options').hidden, shown('login_info')]).toEqual([false, 'Please choose your unit.'])
    // Enter in the field that has the focus.
    await press('forgot-form', { options: 'Lakeview Residency' })
    expect([shown('login-success'), shown('login_info')]).toEqual([expect.stringContaining('Password sent'), undefined])

    demo.on('POST main/retpwd', success({ flats: [] }, 'Look into your mail.'))
    await press('reset-by-email', { 'email-reset': 'resident@demo.example' })
    expect(demo.requests.at(-1)?.body).toEqual({ email: 'resident@demo.example' })
    expect([shown('login-success'), element('options').hidden]).toEqual(['Look into your mail.', true])
  })
})
