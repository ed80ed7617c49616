// Resets a forgotten password with an OTP or an e-mail, and sends a first password to new users and tenants.
import { parseJsonList } from '@/common/format/parseJson'
import {
  onSubmitOrClick,
  requestUnlessCancelled,
  clearMessages,
  createElement,
  getElement,
  hide,
  getRefusalText,
  showMessage,
  setRunningStep,
  show,
  showView,
  getInputValue,
} from '../page'
import { disableResend, hideResendLater } from './resendCountdown'

/** The reply to a correct OTP. The service requires it to change a password or to send a password to a new user. */
interface VerifiedOtp {
  token: string
  id: number
}

type OtpHandler = (verifiedOtp: VerifiedOtp) => unknown

const MOBILE_HINT = 'Please enter your mobile no.'
const CONTACT_HINT = 'Please enter your Email/Mobile no.'

let sentOtp: { hash: string; id: number; onVerified: OtpHandler } | undefined
let verifiedOtp: VerifiedOtp | undefined

/** The forms for the first sign-in are not bound here, because the public site handles them differently. */
export function addPasswordResetListeners(): void {
  // `options` is the field for the unit. It is shown only during a reset by e-mail, so Enter in this field continues
  // that reset.
  onSubmitOrClick('forgot-form', () =>
    document.activeElement === getElement('options') ? requestPasswordByEmail() : sendResetOtp(),
  )
  onSubmitOrClick('otp-resend', sendResetOtp)
  onSubmitOrClick('otp-step', valOTP)
  onSubmitOrClick('change-pwd-form', changePassword)
  onSubmitOrClick('reset-by-email', requestPasswordByEmail)
  // The chosen unit belongs to the typed e-mail address, so it is removed when the address changes.
  getElement('email-reset').addEventListener('input', () => {
    setRunningStep(undefined)
    Object.assign(getElement('options'), { value: '', hidden: true })
  })
}

export function addFirstSignInListeners(): void {
  for (const id of ['first-login-form', 'send-pswd-resend']) {
    onSubmitOrClick(id, () => {
      disableResend('send-pswd-resend')
      return startFirstSignIn(getInputValue('fs_mobile'))
    })
  }
  onSubmitOrClick('send-password-form', sendTenantPassword)
  getElement('fs__email_mobile').addEventListener('input', () => show('send-tenant_pswd'))
}

async function sendResetOtp(): Promise<void> {
  const phone = getInputValue('email-reset')
  clearMessages()
  showMessage('msg_reset', !phone && MOBILE_HINT)
  disableResend('otp-resend')
  await genOTP(phone, 'msg_reset', (newVerifiedOtp) => {
    verifiedOtp = newVerifiedOtp
    showView('change-pwd-form')
  })
}

export async function startFirstSignIn(phone: string): Promise<void> {
  clearMessages()
  if (phone.length < 10) return showMessage('first-login_err', CONTACT_HINT)

  const reply = await requestUnlessCancelled('checkFirstLogin', { phone })
  if (reply.status === 'error') return showMessage('first-login_err', getRefusalText(reply))
  await genOTP(phone, 'first-login_err', (newVerifiedOtp) => sendPassword(newVerifiedOtp, phone))
}

/**
 * Sends an OTP to the phone number. `onVerified` runs after the person has entered it correctly. An error is shown in
 * `firstMessageId`, or in the OTP form if that is already open.
 */
async function genOTP(phone: string, firstMessageId: string, onVerified: OtpHandler): Promise<void> {
  const messageId = getElement('otp-step').hidden ? firstMessageId : 'otp-error'
  hide('otp-send')
  const reply = await requestUnlessCancelled<never, { hash: string; id: number }>('otpGen', { phone }).catch(
    console.error,
  )
  if (!reply) return showMessage(messageId, 'Retry after Sometime !')

  getElement('enter-otp').disabled = getElement('otp-verify').disabled = reply.status === 'error'
  if (reply.status !== 'success') {
    hideResendLater()
    return showMessage(messageId, getRefusalText(reply))
  }
  sentOtp = { hash: reply.hash, id: reply.id, onVerified }
  getElement('enter-otp').value = ''
  showView('otp-step')
  show('otp-send')
}

async function valOTP(): Promise<void> {
  const { hash, id, onVerified } = sentOtp!
  clearMessages()
  const reply = await requestUnlessCancelled<never, VerifiedOtp>('otpVal', {
    hash,
    id,
    otp: getInputValue('enter-otp'),
  })
  if (reply.status === 'success') await onVerified({ token: reply.token, id: reply.id })
  else showMessage('otp-error', getRefusalText(reply))
}

async function changePassword(): Promise<void> {
  const [newPassword, repeatedPassword] = [getElement('new-password'), getElement('conf-password')]
  clearMessages()
  if (newPassword.value !== repeatedPassword.value || newPassword.value.length <= 4) {
    return showMessage('ch-error', 'Password should be Same and Length should be Greater than 4')
  }
  const reply = await requestUnlessCancelled('chpwd', { ...verifiedOtp, password: newPassword.value })
  if (reply.status !== 'success') return showMessage('ch-error', 'Password Couldnot be Changed! Try Later ')
  newPassword.value = repeatedPassword.value = ''
  showView('change-ok')
}

async function sendPassword(verifiedOtp: VerifiedOtp, phone: string): Promise<void> {
  const reply = await requestUnlessCancelled('firstLogin', { ...verifiedOtp, phone })
  const isRefused = reply.status === 'error'
  showView(isRefused ? 'first-login-form' : 'fs-login-ok')
  showMessage('first-login_err', isRefused && getRefusalText(reply))
}

async function sendTenantPassword(): Promise<void> {
  const identity = getInputValue('fs__email_mobile')
  clearMessages()
  if (!identity) return showMessage('first-login_err', CONTACT_HINT)

  const reply = await requestUnlessCancelled('sendPasswordTenant', { identity })
  if (reply.status === 'error') return showMessage('first-login_err', getRefusalText(reply))
  showMessage('first-login_suc', 'Password sent to your Email/Phone no.')
  setTimeout(() => hide('send-tenant_pswd'), 1000)
}

async function requestPasswordByEmail(): Promise<void> {
  const [email, flat] = [getInputValue('email-reset'), getInputValue('options')]
  clearMessages()
  showMessage('msg_reset', !email && MOBILE_HINT)
  const reply = await requestUnlessCancelled<{ flats?: string[] }>('retpwd', { email, ...(flat && { flat }) })
  if (reply.status !== 'success') return showMessage('login_error', getRefusalText(reply))
  const flats = parseJsonList(reply.data?.flats)
  if (!flats.length) return showMessage('login-success', reply.message)

  showMessage('login_info', reply.message)
  getElement('flats').replaceChildren(...flats.map((value) => createElement('option', { value })))
  show('options')
  getElement('options').focus()
}
