import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { describe, expect, test, vi } from 'vitest'
import { readSession } from '@/common/session/session'
import { demo, expectLogged, signIn } from '@/common/testing/harness'
import { element } from '../page'
import { press, showPage, shown, target } from '../testing/plainPage'
import { startSite } from './startSite'

function openSite() {
  vi.useFakeTimers()
  showPage('site.html')
  return startSite()
}

const messages = () => demo.bodies('POST main/sendFeedback')

describe('the sign-in box', () => {
  test.each([
    ['tenant', 'admin/#/dashboard', 'admin/#/dashboard'],
    ['member', 'user/index.html', 'user/index.html'],
    ['groundstaff', 'staff/index.html', 'staff/index.html#!/site/12/dashboard'],
  ])('leads %s by password, and with the stored record', async (role, ...targets) => {
    await openSite()
    element('tenant').checked = true
    await press('login-form', { identity: `${role}@demo.example`, password: 'demo' })
    await openSite()
    expect([target(), demo.requests[0]?.body.tenant]).toEqual([targets.join(), '1'])
  })

  test('ignores the reply to an empty password, and offers accounts in place of the tenant box', async () => {
    await openSite()
    await press('login-form', { identity: 'several@demo.example' })
    expect([shown('password-hint'), shown('login_error')]).toEqual(['Please enter your password', undefined])
    await press('login-form', { password: 'demo' })
    expect([shown('tenant-box'), element('multipleFlats').hidden]).toEqual([undefined, false])
  })

  test("sends a tenant's password by way of an OTP", async () => {
    await openSite()
    await press('send-password-form', { fs__email_mobile: '9800000004' })
    expect(demo.requests.map(({ path }) => path)).toEqual(['main/checkFirstLogin', 'main/otpGen'])
    expect([shown('otp-send'), shown('send-pswd-resend')]).toEqual([expect.any(String), undefined])
  })

  test.each([
    ['a rejection drops', refusal('Expired'), undefined],
    ['no reply keeps', NO_REPLY, 'admin'],
  ] as const)('%s the stored record', async (_, reply, role) => {
    signIn('admin')
    demo.on('GET main/checklogin', reply)
    await openSite()
    expect([target(), readSession()?.role]).toEqual(['', role])
  })

  test('a late rejection leaves a newer session alone', async () => {
    signIn('admin')
    demo.on('GET main/checklogin', () => signIn('member') && refusal('Expired'))
    await openSite()
    expect(readSession()?.role).toBe('member')
  })
})

describe('enquiries', () => {
  test('a short referral fills the hidden fields, goes once, and leaves a form that can be used again', async () => {
    await openSite()
    document.querySelector<HTMLElement>('[data-mode=referral]')!.click()
    await press('contact-form', { 'contact-name': ' Asha' })
    expect([shown('contact-phone-note'), shown('contact-message-note')]).toEqual([expect.any(String), undefined])

    await Promise.all([press('contact-form', { 'contact-phone': '98', 'contact-message': ' ' }), press('contact-form')])
    const hidden = { society_id: '0', flat_no: 'Referral', email: 'Referral society', emailSubject: 'Refer to society' }
    expect(messages()).toEqual([{ name: ' Asha', phone_no: '98', emailBody: ' ', ...hidden }])
    expect([shown('contact-success'), shown('contact-flat')]).toEqual([expect.stringContaining('Thank you'), ''])
  })

  test('a referral needs a way to reach each side, and survives a lost connection', async () => {
    expectLogged(/sendFeedback/)
    demo.on('POST main/sendFeedback', NO_REPLY)
    await openSite()
    const typed = {
      'referral-name': 'Asha',
      'referral-party': 'Cedar',
      'referral-flat': 'B-1',
      'referral-email': 'a@b',
    }
    await press('referral-form', typed)
    expect([messages(), document.activeElement?.id]).toEqual([[], 'referred-phone'])

    await press('referral-form', { 'referred-phone': '97', 'referral-remarks': 'Soon' })
    const emailBody = 'Referral Phone No :97,   Remarks : Soon'
    expect(messages()).toEqual([
      { name: 'Asha', emailSubject: 'Cedar', flat_no: 'B-1', phone_no: '', email: 'a@b', emailBody },
    ])
    expect(shown('referral-error')).toContain("can't be reached")
    expect([shown('referral-send'), element('referral-name').value]).toEqual(['Refer', 'Asha'])
  })
})

test('the slider moves on, but not under the pointer, nor after its arrows were used', async () => {
  await openSite()
  const later = () => vi.advanceTimersByTime(5500) && document.querySelector('.slide.current h3')?.textContent
  expect(later()).toBe('Bills and payments')
  element('slider').dispatchEvent(new Event('pointerenter'))
  expect(later()).toBe('Bills and payments')
  element('slider').dispatchEvent(new Event('pointerleave'))
  expect(later()).toBe('Maintenance')
  document.querySelector<HTMLElement>('[data-step="1"]')!.click()
  expect(later()).toBe('Help desk')
})
