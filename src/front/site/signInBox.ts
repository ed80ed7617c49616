// The public site's sign-in box. It has no OTP sign-in and no check of the role, but a checkbox for tenants.
import { getMainApp } from '@/common/session/landing'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { bindStep, bindViewLinks, getElement, hide, show, getInputValue } from '../page'
import { enterApp, setLandingRule } from '../sign-in/enterApp'
import { bindPasswordReset, startFirstSignIn } from '../sign-in/passwordReset'
import { requestLogin, bindPasswordSignIn, readCredentials, showLoginRefusal } from '../sign-in/passwordSignIn'

export function bindSignInBox(): void {
  setLandingRule((record, signInMethod) => getMainApp(record, signInMethod === 'stored'))
  bindPasswordSignIn(login)
  getElement('identity').addEventListener('input', () => show('tenant-box'))
  bindPasswordReset()
  bindStep('first-login-form', () => requestFirstPassword('fs_mobile'))
  bindStep('send-password-form', () => requestFirstPassword('fs__email_mobile'))
  bindViewLinks()
}

async function login(): Promise<void> {
  const credentials = readCredentials()
  const reply = await requestLogin(credentials, Number(getElement('tenant').checked))
  if (!credentials.identity || !credentials.password) return
  if (reply.status === 'success') enterApp(reply.data as SessionRecord | undefined, 'password')
  else if (showLoginRefusal(reply)) hide('tenant-box')
}

function requestFirstPassword(fieldId: string): Promise<void> {
  // On this page, the OTP can be sent again only for a password reset.
  hide('otp-resend')
  return startFirstSignIn(getInputValue(fieldId))
}
