/*
 * Signs a person in with an OTP. An identity is exchanged for an OTP, the OTP for a token, and the
 * token for the list of accounts, one of which then yields the session record for `enterApp`.
 * `itemOtp` decides whether a submit of the form requests an OTP or verifies one, so it has to be
 * cleared when the identity changes or the OTP is used up.
 */
import { parseJsonList } from '@/common/format/parseJson'
import { encodedPath } from '@/common/http/address'
import type { ApiReply } from '@/common/http/reply'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { settings } from '@/common/settings'
import { enterApp } from './enterApp'
import {
  runStepIfNoneRunning,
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
  showWhilePending,
} from '../page'
import { IDENTITY_HINT, type Account } from './passwordSignIn'

/** The OTP that was sent and is not verified yet. */
let itemOtp: { id: number } | undefined

export function addOtpSignInListeners(): void {
  resetOtpForm()
  onSubmitOrClick('otp-form', () => (itemOtp ? verifyOtp() : sendOtp()))
  // The reply is not stored here, so `verifyOtp` goes on using the id from the first request.
  onSubmitOrClick('resend-otp', () => requestOtpAndShowResult('resendotp', { id: itemOtp?.id }))
  // This button is shown after a correct OTP. An OTP can't be used twice, so the button requests a new one.
  onSubmitOrClick('restart-otp', () => {
    showView('otp-form')
    return sendOtp()
  })
  getElement('identityotp').addEventListener('input', () => {
    // Cancel first. Otherwise a late reply for the previous identity could set `itemOtp` after the
    // reset, and the next submit would verify an OTP of the wrong person.
    setRunningStep(undefined)
    resetOtpForm()
  })
}

function resetOtpForm(): void {
  itemOtp = undefined
  getElement('otp').value = ''
  hide('otp', 'verify-otp', 'resend-otp')
  show('send-otp')
}

async function sendOtp(): Promise<void> {
  const identity = getInputValue('identityotp')
  if (!identity) return showMessage('identityotp-hint', IDENTITY_HINT)

  const reply = await requestOtpAndShowResult('generateotp', { identity, app_roles: settings.APP_ROLES })
  if (reply.status === 'error') return
  itemOtp = reply.data
  hide('send-otp')
  show('otp', 'verify-otp', 'resend-otp')
  getElement('otp').focus()
}

async function requestOtpAndShowResult(path: string, fields: object): Promise<ApiReply<{ id: number }>> {
  clearMessages()
  const reply = await showWhilePending('sending-otp', requestUnlessCancelled<{ id: number }>(path, fields))
  if (reply.status === 'error') showMessage('otplogin_err', getRefusalText(reply))
  else showMessage('otplogin_suc', reply.message)
  return reply
}

async function verifyOtp(): Promise<void> {
  clearMessages()
  hide('resend-otp')
  const replyPromise = requestUnlessCancelled<{ token: string }>('validateotp', {
    id: itemOtp?.id,
    otp: getInputValue('otp'),
  })
  // After a wrong or expired OTP, the person can request another one.
  const reply = await replyPromise.finally(() => show('resend-otp'))
  if (reply.status === 'warning') return showMessage('verotplogin_warn', getRefusalText(reply))
  // A success without a token counts as an error, because the accounts can't be requested without
  // it.
  if (reply.status === 'error' || !reply.data?.token) return showMessage('verotplogin_err', getRefusalText(reply))

  // The OTP is used up. This also hides the resend button again, which `finally` has just shown.
  resetOtpForm()
  hide('select-account', 'accounts')
  showView('loadaccounts')
  showMessage('verotplogin_suc', reply.message)
  await loadAccounts(reply.data.token)
}

async function loadAccounts(token: string): Promise<void> {
  const reply = await showWhilePending(
    'loading-accounts',
    requestUnlessCancelled(encodedPath`getmyaccounts?token=${token}`),
  )
  if (reply.status !== 'success') return showMessage('login_error', getRefusalText(reply))
  const accounts = parseJsonList<Account>(reply.data)
  const [firstAccount, secondAccount] = accounts
  if (!firstAccount) return

  const buttons = accounts.map((account) => createAccountButton(account, token))
  getElement('accounts').replaceChildren(...buttons)
  show('select-account', 'accounts')
  buttons[0]?.focus()
  // A single account leaves nothing to choose. Its button exists already, so the person can press
  // it if this sign-in is refused.
  if (!secondAccount) await otpLogin(firstAccount, token)
}

function createAccountButton(account: Account, token: string): HTMLButtonElement {
  const { name, designation_name, flat_no, society_name } = account
  const button = createElement('button', { onclick: () => runStepIfNoneRunning(() => otpLogin(account, token)) })
  // Without a unit, the second line is only the society: `flat_no` null and "Lakeview" give "
  // (Lakeview)", trimmed to "(Lakeview)".
  button.append(
    createElement('span', { textContent: designation_name ? `${name} (${designation_name})` : name }),
    createElement('span', { textContent: `${flat_no ?? ''}  (${society_name})`.trim(), className: 'muted small' }),
  )
  return button
}

/**
 * The whole account goes back to the service as the body, while the token travels in the address.
 */
async function otpLogin(account: Account, token: string): Promise<void> {
  const reply = await requestUnlessCancelled<SessionRecord>(encodedPath`logmein?token=${token}`, account)
  if (reply.status === 'success') enterApp(reply.data, 'otp')
  else showMessage('login_error', getRefusalText(reply))
}
