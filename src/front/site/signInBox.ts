// The public site's sign-in box. It has a checkbox "I am a tenant". Unlike the sign-in page, it has no OTP sign-in and
// doesn't check the person's role.
import { getMainAppPage } from '@/common/session/landing'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { onSubmitOrClick, addLinkAndFieldListeners, getElement, hide, show, getInputValue } from '../page'
import { enterApp, setLandingPageRule } from '../sign-in/enterApp'
import { addPasswordResetListeners, startFirstSignIn } from '../sign-in/passwordReset'
import {
  requestLogin,
  addPasswordSignInListeners,
  readAndCheckCredentials,
  showLoginRefusal,
} from '../sign-in/passwordSignIn'

export function addSignInBoxListeners(): void {
  setLandingPageRule((record, signInMethod) => getMainAppPage(record, signInMethod === 'stored'))
  addPasswordSignInListeners(login)
  getElement('identity').addEventListener('input', () => show('tenant-box'))
  addPasswordResetListeners()
  onSubmitOrClick('first-login-form', () => startFirstSignInFromField('fs_mobile'))
  onSubmitOrClick('send-password-form', () => startFirstSignInFromField('fs__email_mobile'))
  addLinkAndFieldListeners()
}

async function login(): Promise<void> {
  const credentials = readAndCheckCredentials()
  const reply = await requestLogin(credentials, Number(getElement('tenant').checked))
  if (!credentials.identity || !credentials.password) return
  if (reply.status === 'success') enterApp(reply.data as SessionRecord | undefined, 'password')
  else if (showLoginRefusal(reply)) hide('tenant-box')
}

function startFirstSignInFromField(fieldId: string): Promise<void> {
  // On this page, the button "Resend OTP" only works for a password reset, so hide it.
  hide('otp-resend')
  return startFirstSignIn(getInputValue(fieldId))
}
