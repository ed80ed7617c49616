/*
 * Tests the sign-in page from the outside, against a demo service. The tests open the page, fill
 * in its forms, and compare the visible texts, the recorded requests, the stored session and the
 * addresses that were opened. Settings, a stored session and a fake phone have to be in place
 * before the page opens, because its start already uses them. Replies can be replaced or held back
 * to test failures and late answers.
 */
import { DEMO_OTP, findUser, openSession } from '@demo/accounts/people'
import { refusal, Reply, success } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { describe, expect, test, vi } from 'vitest'
import { fakePhone } from '@/common/phone/testing/fakePhone'
import { readSession, SESSION_KEY } from '@/common/session/session'
import { createStoredValue } from '@/common/session/storedValue'
import { demo, expectLogged, waitUntilSettled, signIn, waitOneTurn, useSettings } from '@/common/testing/harness'
import { getElement } from '../page'
import { fillAndPress, showPage, getVisibleText, getOpenedPages } from '../testing/plainPage'
import { startSignInPage } from './startSignInPage'

const TECHNICIAN_BUILD = { APP_NAME: 'TECHNICIAN', APP_ROLES: ['admin', 'groundstaff', 'supervisor'] }

function openPage(query = '') {
  showPage('login.html', query)
  // Not awaited, so that a test can check what the page shows directly after its start.
  void startSignInPage()
}

/**
 * The spaces around the address are deliberate: the request must contain it without them.
 */
const signInByPassword = (role: string) =>
  fillAndPress('login-form', { identity: ` ${role}@demo.example `, password: 'demo' })

/**
 * The same form is submitted twice. The first submit requests the OTP, and the second one verifies
 * it.
 */
async function signInByOtp(role: string) {
  await fillAndPress('otplogin')
  await fillAndPress('otp-form', { identityotp: `${role}@demo.example` })
  await fillAndPress('otp-form', { otp: DEMO_OTP })
}

describe('each role reaches its app', () => {
  const ADMIN = 'admin/#/dashboard'
  // The three addresses of a row belong to the password, the OTP and the stored session, in this
  // order.
  test.each([
    ['resident', 'user/index.html', 'user/index.html', 'user/index.html'],
    ['tenant', 'user/index.html', ADMIN, ADMIN],
    ['master', 'admin-dsb.html#/master', ADMIN, ADMIN],
    ['vendor', 'dwlvendor', ADMIN, ADMIN],
    ['partner', 'admin/#/register-society', ADMIN, ADMIN],
    ['groundstaff', 'staff/index.html', 'staff/index.html#!/site/12/dashboard', 'staff/index.html'],
    ['supervisor', ADMIN, ADMIN, ADMIN],
  ])('%s: by password, by OTP and with the stored session', async (role, ...targets) => {
    openPage()
    await signInByPassword(role)
    await signInByOtp(role)
    // The page opens again with the session that the OTP sign-in has stored, so the third address
    // comes from `autoLogin`.
    openPage()
    expect(getOpenedPages()).toBe(targets.join())
  })

  test("the technician app also accepts administrators, and a new sign-in clears the old session's data", async () => {
    useSettings(TECHNICIAN_BUILD)
    openPage()
    await signInByPassword('admin')
    // This stands for data that belongs to the administrator's session. The next sign-in is a
    // different user, so it must be gone afterwards.
    createStoredValue('ppm_sites').set({ 12: {} })
    await signInByPassword('groundstaff')
    expect(getOpenedPages()).toBe('staff/index.html,staff/index.html#!/site/12/dashboard')
    expect(readSession()?.role).toBe('groundstaff')
    expect(createStoredValue('ppm_sites').get()).toBeUndefined()
  })

  test('when the same person signs in again, the chosen site is kept', async () => {
    openPage()
    await signInByPassword('supervisor')
    createStoredValue('ppm_sites').set({ 12: {} })
    await signInByPassword('supervisor')
    expect(createStoredValue('ppm_sites').get()).toEqual({ 12: {} })
  })

  // Two different checks refuse the resident. With the stored session, the landing rule returns no
  // page, so `enterApp` ends the session. With the password, the role is missing in `APP_ROLES`,
  // so `enterApp` isn't called at all and a link to the other app is shown.
  test("the technician app refuses a resident and deletes a resident's stored session", async () => {
    useSettings(TECHNICIAN_BUILD)
    signIn('resident')
    openPage()
    expect(getVisibleText('login_error')).toBe('This is for Technicians only.')
    await signInByPassword('resident')
    // The two spaces are the end of the message. The text of the link follows them.
    expect(getVisibleText('login_error')).toBe('This is not for resident  Click here')
    expect([getOpenedPages(), localStorage.getItem(SESSION_KEY)]).toEqual(['', null])
  })
})

describe('signing in by password', () => {
  test('empty fields send no request, and a double click sends only one', async () => {
    openPage()
    // A single space counts as empty, because the identity is trimmed. The password was never
    // filled in, so both hints appear.
    await fillAndPress('login-form', { identity: ' ' })
    expect(getVisibleText('identity-hint')).toBe('Please enter your email or phone no.')
    expect(getVisibleText('password-hint')).toBe('Please enter your password')
    // Both submits start before a reply can arrive, as with a double click.
    await Promise.all([signInByPassword('admin'), signInByPassword('admin')])
    // The single entry proves two things: the empty form sent nothing, and the second click was
    // ignored. `tenant` is sent as the number 0 and recorded as text.
    expect(demo.requests.map(({ body }) => body)).toEqual([
      { identity: 'admin@demo.example', password: 'demo', tenant: '0' },
    ])
    // The page stays blocked after the sign-in, so that no second one can start before the app's
    // page arrives.
    expect(document.body.inert).toBe(true)
  })

  test('a pending sign-in does not block the other forms, and its late reply is ignored', async () => {
    openPage()
    const sendReply = demo.holdReplies('POST main/login')
    void signInByPassword('admin')
    // Gives the first request time to start. Without this, there would be no pending sign-in to
    // cancel.
    await waitOneTurn()
    void fillAndPress('forgot')
    expect(getElement('forgot-form').hidden).toBe(false)
    // Typing another identity cancels the administrator's sign-in, which frees the form for this
    // one.
    void signInByPassword('groundstaff')
    sendReply()
    await waitUntilSettled()
    // The administrator's late reply must neither open a page nor leave an error behind.
    expect([getOpenedPages(), getVisibleText('login_error')]).toEqual(['staff/index.html', undefined])
  })

  test('the reply to a sign-in is ignored if a different identity was typed meanwhile', async () => {
    openPage()
    const release = demo.holdReplies('POST main/login')
    void signInByPassword('admin')
    await waitOneTurn()
    void signInByPassword('groundstaff')
    release()
    await waitUntilSettled()
    expect(getOpenedPages()).toBe('staff/index.html')
  })

  test('the chosen account is sent, but not together with a different identity', async () => {
    openPage()
    await signInByPassword('several')
    // Chooses the account with the `user_id` 21 from the list that the first reply has filled.
    await fillAndPress('login-form', { multipleFlats: '21' })
    expect(readSession()?.society_name).toBe('Cedar Business Park')
    // Typing a new identity empties the list of accounts. Its value is then empty, and `user_id`
    // is left out of the request.
    await signInByPassword('admin')
    expect(demo.requests.at(-1)?.body).not.toHaveProperty('user_id')
  })

  // The rows cover refusals, a missing reply and unusable replies. Markup must appear literally as
  // text, and a refusal with an error status must still show the service's own message. The
  // success without a record has no `api_token`, so `enterApp` rejects it.
  test.each([
    ['a refusal with markup', refusal('<img src=x>No'), '<img src=x>No'],
    ['a refusal with an error status', new Reply(401, '{"status":"error","message":"Locked"}'), 'Locked'],
    ['no reply', NO_REPLY, "can't be reached"],
    ['a reply that is no JSON', new Reply(200, '<h1>Proxy</h1>'), 'problem with the server'],
    ['a success without a record', success({}), 'problem with the server'],
  ] as const)('%s shows a message and keeps the typed password', async (_, reply, message) => {
    expectLogged(/POST .*login/)
    demo.setReply('POST main/login', reply)
    openPage()
    await signInByPassword('admin')
    expect(getVisibleText('login_error')).toContain(message)
    // The note about the pending sign-in is gone, the password is still in its field, and no page
    // was opened.
    expect([getVisibleText('login-initiating'), getElement('password').value, getOpenedPages()]).toEqual([
      undefined,
      'demo',
      '',
    ])
  })
})

// A missing value becomes an empty list. An object with the keys 0 and 2 becomes a list of two
// entries, without a gap for the 1.
test.each([
  [undefined, []],
  [null, []],
  [{ 0: 'COM.R', 2: 'PMT.R' }, ['COM.R', 'PMT.R']],
])('permissions sent as %j are stored as a list, and the person is signed in', async (permissions, list) => {
  demo.setReply('POST main/login', success({ ...openSession(findUser(demo.site.users, 'admin')), permissions }))
  openPage()
  await signInByPassword('admin')
  expect([getOpenedPages(), readSession()?.permissions]).toEqual(['admin/#/dashboard', list])
})

// Each record is unusable in its own way, from broken JSON to an object that lacks some of its
// fields. `readSession` returns nothing for them, and `autoLogin` then shows a hint without
// deleting the stored text.
test.each(['{broken', '"text"', '{"id":1}', '{"id":1,"api_token":"t","role":"groundstaff"}'])(
  'the invalid stored session %s is kept, and signs nobody in',
  (record) => {
    localStorage.setItem(SESSION_KEY, record)
    openPage()
    expect(getVisibleText('login_info')).toContain('Please sign in again')
    expect([getOpenedPages(), localStorage.getItem(SESSION_KEY)]).toEqual(['', record])
  },
)

test("the page's address can set the identity and the host to return to, both as plain text", () => {
  openPage('?identity="><img src=x>&site=evil.example/%E0<b>')
  expect(getElement('identity').value).toBe('"><img src=x>')
  // The second opening has no query, so the check below also shows that the host remains stored.
  openPage()
  // The slash becomes %2F. The incomplete %E0 is decoded to the replacement character, which is
  // encoded as %EF%BF%BD, and the tag is encoded too.
  expect(localStorage.getItem('site')).toBe('evil.example%2F%EF%BF%BD%3Cb%3E')
})

test('the page hides the splash screen of the phone app', async () => {
  vi.spyOn(console, 'debug').mockReturnValue()
  // The fake phone must exist before the page starts and looks for the bridge.
  const phone = fakePhone()
  openPage()
  await waitUntilSettled()
  expect(phone.hideSplash).toHaveBeenCalled()
})

describe('the second script', () => {
  async function openPageWithSecondScript() {
    vi.spyOn(console, 'debug').mockReturnValue()
    // The technician setting is there to show that this script ignores it.
    useSettings({ SIGN_IN_SCRIPT: 'second', APP_NAME: 'TECHNICIAN' })
    showPage('login.html')
    // Awaited, unlike in `openPage`, because this script asks the service about a stored session
    // before it opens an app or deletes the session.
    await startSignInPage()
  }

  // For groundstaff, the address with the site comes last here. This script's landing rule depends
  // on whether the sign-in used the stored session, not on whether one existed before.
  test.each([
    ['groundstaff', 'staff/index.html', 'staff/index.html', 'staff/index.html#!/site/12/dashboard'],
    ['tenant', 'user/index.html', 'admin/#/dashboard', 'admin/#/dashboard'],
  ])('ignores the technician app: %s by password, by OTP and with the stored session', async (role, ...to) => {
    fakePhone()
    await openPageWithSecondScript()
    await signInByPassword(role)
    await signInByOtp(role)
    await openPageWithSecondScript()
    expect(getOpenedPages()).toBe(to.join())
  })

  test('deletes a session that the service rejects, and only logs a warning without camera permission', async () => {
    expectLogged(/Camera permission/)
    vi.spyOn(console, 'debug').mockReturnValue()
    fakePhone().permissions.requestCamera.mockResolvedValue(false)
    signIn('admin')
    // A refusal is a reply, so the session is deleted. The next test has no reply at all, and
    // there the session must survive.
    demo.setReply('GET main/checklogin', refusal('Expired'))
    await openPageWithSecondScript()
    expect([getOpenedPages(), readSession(), getVisibleText('login-initiating')]).toEqual(['', undefined, undefined])
    expect(console.warn).toHaveBeenCalledWith('Camera permission is not turned on')
    // The sign-in page stays open, so this page handles the push messages.
    await vi.waitFor(() => expect(console.debug).toHaveBeenCalledWith('Known to the push service:', true))
  })

  test('opens the app without a connection, and lets the app handle push messages', async () => {
    const phone = fakePhone()
    signIn('groundstaff')
    demo.setReply('GET main/checklogin', NO_REPLY)
    await openPageWithSecondScript()
    expect(getOpenedPages()).toBe('staff/index.html#!/site/12/dashboard')
    // The page is about to be replaced, so it must not register for push messages itself.
    expect(phone.push.setAppId).not.toHaveBeenCalled()
  })
})

test('a wrong OTP shows an error, and the right one shows the list of accounts', async () => {
  useSettings(TECHNICIAN_BUILD)
  openPage()
  await fillAndPress('otplogin')
  await fillAndPress('otp-form', { identityotp: 'several@demo.example' })
  expect(demo.requests[0]?.body.app_roles).toEqual(TECHNICIAN_BUILD.APP_ROLES)
  // A wrong OTP leaves `itemOtp` in place, so the next submit verifies again instead of requesting
  // a new OTP.
  await fillAndPress('otp-form', { otp: '1' })
  expect(getVisibleText('verotplogin_err')).toBe('This OTP is not correct.')

  // The spaces check that a typed OTP is trimmed.
  await fillAndPress('otp-form', { otp: ` ${DEMO_OTP} ` })
  getElement('accounts').querySelectorAll('button')[1]!.click()
  // A plain click returns no promise, so the test has to wait for the sign-in separately.
  await waitUntilSettled()
  expect([readSession()?.id, getOpenedPages()]).toEqual([21, 'admin/#/dashboard'])
})

test('an OTP for one address is ignored if a different address was typed meanwhile', async () => {
  openPage()
  const release = demo.holdReplies('POST main/generateotp')
  void fillAndPress('otp-form', { identityotp: 'admin@demo.example' })
  // The first request must be on its way before the address changes, or there would be no late
  // reply to ignore.
  await waitOneTurn()
  void fillAndPress('otp-form', { identityotp: 'resident@demo.example' })
  release()
  await waitUntilSettled()
  // If the late reply had been accepted, this OTP would be checked against the administrator's id.
  await fillAndPress('otp-form', { otp: DEMO_OTP })
  expect(readSession()?.role).toBe('resident')
})

test('a person with only one account is signed in immediately, and all fields of the account are sent', async () => {
  openPage()
  const flats = [{ no: 'A-101', block: null }]
  // The account contains null, a list and a nested object, to show how each is sent in the form
  // data.
  const account = { user_id: 4, name: 'Anita', flat_no: null, society_name: 'Lakeview', tags: ['a', 'b'], flats }
  demo.setReply('GET main/getmyaccounts', success([account]))
  await signInByOtp('resident')
  // Numbers arrive as text and null as an empty string. A nested value gets its path as the name,
  // such as "flats[0][no]".
  expect(demo.getBodies('POST main/logmein')).toEqual([
    {
      ...{ user_id: '4', name: 'Anita', flat_no: '', society_name: 'Lakeview', tags: ['a', 'b'] },
      ...{ 'flats[0][no]': 'A-101', 'flats[0][block]': '' },
    },
  ])
  // The two parts of the button are separate elements, so no space stands between them in the
  // text.
  expect(getVisibleText('accounts')).toBe('Anita(Lakeview)')
  expect(getOpenedPages()).toBe('user/index.html')
})

describe('getting a password', () => {
  test('a password reset uses the latest OTP, which can be sent again after a minute', async () => {
    vi.useFakeTimers()
    openPage()
    await fillAndPress('forgot')
    // The refused number starts a countdown too. The valid number below starts it again from the
    // beginning.
    await fillAndPress('forgot-form', { 'email-reset': '123' })
    expect(getVisibleText('msg_reset')).toContain('We know nobody')
    await fillAndPress('forgot-form', { 'email-reset': '9800000001' })

    // `advanceTimersByTime` returns `vi`, which is truthy, so the result is the label after that
    // time.
    const getResendLabelAfter = (seconds: number) =>
      vi.advanceTimersByTime(seconds * 1000) && getVisibleText('otp-resend')
    // The entries are evaluated from left to right, and each one moves the clock on. The first
    // tick shows 60 and the sixtieth shows 1, so the button is still disabled after 60 seconds.
    // The tick after that enables it.
    expect([getResendLabelAfter(1), getResendLabelAfter(59), getElement('otp-resend').disabled]).toEqual([
      'Resend OTP in 60 sec',
      'Resend OTP in 1 sec',
      true,
    ])
    expect([getResendLabelAfter(1), getElement('otp-resend').disabled, getElement('otp-verify').disabled]).toEqual([
      'Resend OTP',
      false,
      false,
    ])
    await fillAndPress('otp-resend')
    await fillAndPress('otp-step', { 'enter-otp': DEMO_OTP })
    // Two OTPs were sent to the valid number. The id 2 shows that the resent one has replaced the
    // first.
    expect(demo.getRequests('POST main/otpVal').map(({ body }) => body.id)).toEqual(['2'])

    // Four characters are one too few, even though both fields agree.
    await fillAndPress('change-pwd-form', { 'new-password': 'four', 'conf-password': 'four' })
    expect(getVisibleText('ch-error')).toBe('Password should be Same and Length should be Greater than 4')
    // The space is the fifth character. It has to be kept, because passwords are not trimmed.
    await fillAndPress('change-pwd-form', { 'new-password': 'five ', 'conf-password': 'five ' })
    expect(getVisibleText('change-ok')).toContain('Your Password is Changed')
    expect(demo.site.users[0]?.password).toBe('five ')
  })

  test('a first sign-in needs ten digits and an OTP', async () => {
    vi.useFakeTimers()
    openPage()
    await fillAndPress('first-login')
    // Nine digits are refused on the page itself, so the list of requests stays empty.
    await fillAndPress('first-login-form', { fs_mobile: '980000000' })
    expect([getVisibleText('first-login_err'), demo.requests]).toEqual(['Please enter your Email/Mobile no.', []])
    await fillAndPress('first-login-form', { fs_mobile: '9800000004' })
    await fillAndPress('otp-step', { 'enter-otp': DEMO_OTP })
    // The token and the id come from the reply to the correct OTP, and the phone number is the one
    // typed at the start.
    expect(demo.requests.at(-1)?.body).toEqual({ token: 'otp-proof-1', id: '1', phone: '9800000004' })
    expect(getVisibleText('fs-login-ok')).toContain('Password is Sent to Your Mobile')
  })

  test('a tenant gets the password sent, and a reset by e-mail asks for the unit', async () => {
    vi.useFakeTimers()
    openPage()
    await fillAndPress('send-password')
    await fillAndPress('send-password-form', { fs__email_mobile: 'tenant@demo.example' })
    expect(getVisibleText('first-login_suc')).toBe('Password sent to your Email/Phone no.')

    await fillAndPress('forgot-fs')
    await fillAndPress('reset-by-email', { 'email-reset': 'several@demo.example' })
    // The reply contained a list of units, so the field for the unit appears and nothing has been
    // sent to the person yet.
    expect([getElement('options').hidden, getVisibleText('login_info')]).toEqual([false, 'Please choose your unit.'])
    // The unit's field has the focus, and the person presses Enter.
    await fillAndPress('forgot-form', { options: 'Lakeview Residency' })
    expect([getVisibleText('login-success'), getVisibleText('login_info')]).toEqual([
      expect.stringContaining('Password sent'),
      undefined,
    ])

    // An empty list of units means that there is nothing to choose, so the message of the reply is
    // shown as a success.
    demo.setReply('POST main/retpwd', success({ flats: [] }, 'Look into your mail.'))
    await fillAndPress('reset-by-email', { 'email-reset': 'resident@demo.example' })
    // Typing a different address has cleared the chosen unit, so the request has no `flat`.
    expect(demo.requests.at(-1)?.body).toEqual({ email: 'resident@demo.example' })
    expect([getVisibleText('login-success'), getElement('options').hidden]).toEqual(['Look into your mail.', true])
  })
})
