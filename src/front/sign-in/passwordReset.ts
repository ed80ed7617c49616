// The ways to a password: reset by OTP or by email, the first sign-in, and a tenant's password.
import { parseJsonList } from '@/common/format/decoded'
import {
  bindStep,
  requestForStep,
  clearMessages,
  create,
  element,
  hide,
  getRefusalText,
  showMessage,
  setRunningStep,
  show,
  showView,
  getInputValue,
} from '../page'
import { disableResend, withdrawResend } from './resendCountdown'

/** What a verified OTP is traded for. */
interface Proof {
  token: string
  id: number
}

type FinalStep = (proof: Proof) => unknown

const MOBILE_HINT = 'Please enter your mobile no.'
const CONTACT_HINT = 'Please enter your Email/Mobile no.'

let otpRequest: { hash: string; id: number; finalStep: FinalStep } | undefined
let resetProof: Proof | undefined

/** Binds what the sign-in page and the public site share. Each binds the start of a first sign-in itself. */
export function bindPasswordReset(): void {
  // Enter in the unit's field goes on with the reset by email, which asked for the unit.
  bindStep('forgot-form', () => (document.activeElement === element('options') ? resetByEmail() : resetPassword()))
  bindStep('otp-resend', resetPassword)
  bindStep('otp-step', valOTP)
  bindStep('change-pwd-form', changePassword)
  bindStep('reset-by-email', resetByEmail)
  // Typing another address drops the choice of units, which belonged to the last one.
  element('email-reset').addEventListener('input', () => {
    setRunningStep()
    Object.assign(element('options'), { value: '', hidden: true })
  })
}

export function bindFirstPasswords(): void {
  for (const id of ['first-login-form', 'send-pswd-resend']) {
    bindStep(id, () => {
      disableResend('send-pswd-resend')
      return startFirstSignIn(getInputValue('fs_mobile'))
    })
  }
  bindStep('send-password-form', sendTenantPassword)
  element('fs__email_mobile').addEventListener('input', () => show('send-tenant_pswd'))
}

async function resetPassword(): Promise<void> {
  const phone = getInputValue('email-reset')
  clearMessages()
  showMessage('msg_reset', !phone && MOBILE_HINT)
  disableResend('otp-resend')
  await genOTP(phone, 'msg_reset', (proof) => {
    resetProof = proof
    showView('change-pwd-form')
  })
}

export async function startFirstSignIn(phone: string): Promise<void> {
  clearMessages()
  if (phone.length < 10) return showMessage('first-login_err', CONTACT_HINT)

  const reply = await requestForStep('checkFirstLogin', { phone })
  if (reply.status === 'error') return showMessage('first-login_err', getRefusalText(reply))
  await genOTP(phone, 'first-login_err', (proof) => sendPassword(proof, phone))
}

/** `hint` is where the flow's first view reports trouble; a resend reports it in the OTP step. */
async function genOTP(phone: string, hint: string, finalStep: FinalStep): Promise<void> {
  const place = element('otp-step').hidden ? hint : 'otp-error'
  hide('otp-send')
  const reply = await requestForStep<never, { hash: string; id: number }>('otpGen', { phone }).catch(console.error)
  if (!reply) return showMessage(place, 'Retry after Sometime !')

  element('enter-otp').disabled = element('otp-verify').disabled = reply.status === 'error'
  if (reply.status !== 'success') {
    withdrawResend()
    return showMessage(place, getRefusalText(reply))
  }
  otpRequest = { hash: reply.hash, id: reply.id, finalStep }
  element('enter-otp').value = ''
  showView('otp-step')
  show('otp-send')
}

async function valOTP(): Promise<void> {
  const { hash, id, finalStep } = otpRequest!
  clearMessages()
  const reply = await requestForStep<never, Proof>('otpVal', { hash, id, otp: getInputValue('enter-otp') })
  if (reply.status === 'success') await finalStep({ token: reply.token, id: reply.id })
  else showMessage('otp-error', getRefusalText(reply))
}

async function changePassword(): Promise<void> {
  const [first, again] = [element('new-password'), element('conf-password')]
  clearMessages()
  if (first.value !== again.value || first.value.length <= 4) {
    return showMessage('ch-error', 'Password should be Same and Length should be Greater than 4')
  }
  const reply = await requestForStep('chpwd', { ...resetProof, password: first.value })
  if (reply.status !== 'success') return showMessage('ch-error', 'Password Couldnot be Changed! Try Later ')
  first.value = again.value = ''
  showView('change-ok')
}

async function sendPassword(proof: Proof, phone: string): Promise<void> {
  const reply = await requestForStep('firstLogin', { ...proof, phone })
  const isRefused = reply.status === 'error'
  showView(isRefused ? 'first-login-form' : 'fs-login-ok')
  showMessage('first-login_err', isRefused && getRefusalText(reply))
}

async function sendTenantPassword(): Promise<void> {
  const identity = getInputValue('fs__email_mobile')
  clearMessages()
  if (!identity) return showMessage('first-login_err', CONTACT_HINT)

  const reply = await requestForStep('sendPasswordTenant', { identity })
  if (reply.status === 'error') return showMessage('first-login_err', getRefusalText(reply))
  showMessage('first-login_suc', 'Password sent to your Email/Phone no.')
  setTimeout(() => hide('send-tenant_pswd'), 1000)
}

async function resetByEmail(): Promise<void> {
  const [email, flat] = [getInputValue('email-reset'), getInputValue('options')]
  clearMessages()
  showMessage('msg_reset', !email && MOBILE_HINT)
  const reply = await requestForStep<{ flats?: string[] }>('retpwd', { email, ...(flat && { flat }) })
  if (reply.status !== 'success') return showMessage('login_error', getRefusalText(reply))
  const flats = parseJsonList(reply.data?.flats)
  if (!flats.length) return showMessage('login-success', reply.message)

  showMessage('login_info', reply.message)
  element('flats').replaceChildren(...flats.map((value) => create('option', { value })))
  show('options')
  element('options').focus()
}
