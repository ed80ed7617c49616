// The sign-in page's flows, without its OTP sign-in and its check of the role, and with a box for tenants.
import { getMainApp } from '@/common/session/landing'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { bindStep, bindViews, element, hide, show, getInputValue } from '../page'
import { enter, setLanding } from '../sign-in/enter'
import { bindPasswordReset, startFirstSignIn } from '../sign-in/passwordReset'
import { requestLogin, bindPasswordSignIn, readCredentials, showLoginRefusal } from '../sign-in/passwordSignIn'

export function bindSignInBox(): void {
  setLanding((record, wayIn) => getMainApp(record, wayIn === 'stored'))
  bindPasswordSignIn(login)
  element('identity').addEventListener('input', () => show('tenant-box'))
  bindPasswordReset()
  bindStep('first-login-form', () => firstPassword('fs_mobile'))
  bindStep('send-password-form', () => firstPassword('fs__email_mobile'))
  bindViews()
}

async function login(): Promise<void> {
  const credentials = readCredentials()
  const reply = await requestLogin(credentials, Number(element('tenant').checked))
  if (!credentials.identity || !credentials.password) return
  if (reply.status === 'success') enter(reply.data as SessionRecord | undefined, 'password')
  else if (showLoginRefusal(reply)) hide('tenant-box')
}

function firstPassword(field: string): Promise<void> {
  // Here only a reset can ask for its OTP again.
  hide('otp-resend')
  return startFirstSignIn(getInputValue(field))
}
