// The sign-in page's flows, without its OTP sign-in and its check of the role, and with a box for tenants.
import { mainApp } from '@/common/session/landing'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { bind, bindViews, element, hide, show, typed } from '../page'
import { enter, setLanding } from '../sign-in/enter'
import { bindPasswordReset, firstSignIn } from '../sign-in/passwordReset'
import { askLogin, bindPasswordSignIn, readCredentials, tellWhyNot } from '../sign-in/passwordSignIn'

export function bindSignInBox(): void {
  setLanding((record, wayIn) => mainApp(record, wayIn === 'stored'))
  bindPasswordSignIn(login)
  element('identity').addEventListener('input', () => show('tenant-box'))
  bindPasswordReset()
  bind('first-login-form', () => firstPassword('fs_mobile'))
  bind('send-password-form', () => firstPassword('fs__email_mobile'))
  bindViews()
}

async function login(): Promise<void> {
  const credentials = readCredentials()
  const reply = await askLogin(credentials, Number(element('tenant').checked))
  if (!credentials.identity || !credentials.password) return
  if (reply.status === 'success') enter(reply.data as SessionRecord | undefined, 'password')
  else if (tellWhyNot(reply)) hide('tenant-box')
}

function firstPassword(field: string): Promise<void> {
  // Here only a reset can ask for its OTP again.
  hide('otp-resend')
  return firstSignIn(typed(field))
}
