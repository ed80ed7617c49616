import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { describe, expect, test, vi } from 'vitest'
import { readSession } from '@/common/session/session'
import { demo, expectLogged, signIn } from '@/common/testing/harness'
import { getElement } from '../page'
import { fillAndPress, showPage, getVisibleText, getOpenedPages } from '../testing/plainPage'
import { startSite } from './startSite'

function openSite() {
  vi.useFakeTimers()
  showPage('site.html')
  return startSite()
}

const getSentMessages = () => demo.getBodies('POST main/sendFeedback')

describe('the sign-in box', () => {
  test.each([
    ['tenant', 'admin/#/dashboard', 'admin/#/dashboard'],
    ['member', 'user/index.html', 'user/index.html'],
    ['groundstaff', 'staff/index.html', 'staff/index.html#!/site/12/dashboard'],
  ])('opens the right app for %s by password and with the stored session', async (role, ...targets) => {
    await openSite()
    getElement('tenant').checked = true
    await fillAndPress('login-form', { identity: `${role}@demo.example`, password: 'demo' })
    await openSite()
    expect([getOpenedPages(), demo.requests[0]?.body.tenant]).toEqual([targets.join(), '1'])
  })

  test('ignores the reply to an empty password, and shows the accounts instead of the tenant checkbox', async () => {
    await openSite()
    await fillAndPress('login-form', { identity: 'several@demo.example' })
    expect([getVisibleText('password-hint'), getVisibleText('login_error')]).toEqual([
      'Please enter your password',
      undefined,
    ])
    await fillAndPress('login-form', { password: 'demo' })
    expect([getVisibleText('tenant-box'), getElement('multipleFlats').hidden]).toEqual([undefined, false])
  })

  test('sends an OTP before a tenant gets the password', async () => {
    await openSite()
    await fillAndPress('send-password-form', { fs__email_mobile: '9800000004' })
    expect(demo.requests.map(({ path }) => path)).toEqual(['main/checkFirstLogin', 'main/otpGen'])
    expect([getVisibleText('otp-send'), getVisibleText('send-pswd-resend')]).toEqual([expect.any(String), undefined])
  })

  test.each([
    ['a rejection drops', refusal('Expired'), undefined],
    ['no reply keeps', NO_REPLY, 'admin'],
  ] as const)('%s the stored session', async (_, reply, role) => {
    signIn('admin')
    demo.setReply('GET main/checklogin', reply)
    await openSite()
    expect([getOpenedPages(), readSession()?.role]).toEqual(['', role])
  })

  test('a late rejection of the old session does not end a newer one', async () => {
    signIn('admin')
    demo.setReply('GET main/checklogin', () => signIn('member') && refusal('Expired'))
    await openSite()
    expect(readSession()?.role).toBe('member')
  })
})

describe('enquiries', () => {
  test('a short referral fills the hidden fields and is sent once, and then the form can be used again', async () => {
    await openSite()
    document.querySelector<HTMLElement>('[data-mode=referral]')!.click()
    await fillAndPress('contact-form', { 'contact-name': ' Asha' })
    expect([getVisibleText('contact-phone-note'), getVisibleText('contact-message-note')]).toEqual([
      expect.any(String),
      undefined,
    ])

    await Promise.all([
      fillAndPress('contact-form', { 'contact-phone': '98', 'contact-message': ' ' }),
      fillAndPress('contact-form'),
    ])
    const hiddenValues = {
      society_id: '0',
      flat_no: 'Referral',
      email: 'Referral society',
      emailSubject: 'Refer to society',
    }
    expect(getSentMessages()).toEqual([{ name: ' Asha', phone_no: '98', emailBody: ' ', ...hiddenValues }])
    expect([getVisibleText('contact-success'), getVisibleText('contact-flat')]).toEqual([
      expect.stringContaining('Thank you'),
      '',
    ])
  })

  test('a referral needs a phone or e-mail for both sides, and keeps its values after a lost connection', async () => {
    expectLogged(/sendFeedback/)
    demo.setReply('POST main/sendFeedback', NO_REPLY)
    await openSite()
    const typedValues = {
      'referral-name': 'Asha',
      'referral-party': 'Cedar',
      'referral-flat': 'B-1',
      'referral-email': 'a@b',
    }
    await fillAndPress('referral-form', typedValues)
    expect([getSentMessages(), document.activeElement?.id]).toEqual([[], 'referred-phone'])

    await fillAndPress('referral-form', { 'referred-phone': '97', 'referral-remarks': 'Soon' })
    const emailBody = 'Referral Phone No :97,   Remarks : Soon'
    expect(getSentMessages()).toEqual([
      { name: 'Asha', emailSubject: 'Cedar', flat_no: 'B-1', phone_no: '', email: 'a@b', emailBody },
    ])
    expect(getVisibleText('referral-error')).toContain("can't be reached")
    expect([getVisibleText('referral-send'), getElement('referral-name').value]).toEqual(['Refer', 'Asha'])
  })
})

test('the slider changes by itself, but not under the pointer or after a click on its arrows', async () => {
  await openSite()
  const getNextSlideTitle = () =>
    vi.advanceTimersByTime(5500) && document.querySelector('.slide.current h3')?.textContent
  expect(getNextSlideTitle()).toBe('Bills and payments')
  getElement('slider').dispatchEvent(new Event('pointerenter'))
  expect(getNextSlideTitle()).toBe('Bills and payments')
  getElement('slider').dispatchEvent(new Event('pointerleave'))
  expect(getNextSlideTitle()).toBe('Maintenance')
  document.querySelector<HTMLElement>('[data-step="1"]')!.click()
  expect(getNextSlideTitle()).toBe('Help desk')
})
