import { parseJsonList } from '@/common/format/decoded'
import { encodedPath } from '@/common/http/address'
import type { ApiReply } from '@/common/http/reply'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { settings } from '@/common/settings'
import { enter } from './enter'
import {
  runStep,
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
  showDuring,
} from '../page'
import { IDENTITY_HINT, type Account } from './passwordSignIn'

/** The OTP that was sent and waits to be verified. */
let itemOtp: { id: number } | undefined

export function bindOtpSignIn(): void {
  startOver()
  bindStep('otp-form', () => (itemOtp ? verifyOtp() : sendOtp()))
  bindStep('resend-otp', () => requestOtp('resendotp', { id: itemOtp?.id }))
  // A verified OTP is used up, so the account list's "Resend OTP" asks for a new one.
  bindStep('restart-otp', () => {
    showView('otp-form')
    return sendOtp()
  })
  element('identityotp').addEventListener('input', () => {
    setRunningStep()
    startOver()
  })
}

function startOver(): void {
  itemOtp = undefined
  element('otp').value = ''
  hide('otp', 'verify-otp', 'resend-otp')
  show('send-otp')
}

async function sendOtp(): Promise<void> {
  const identity = getInputValue('identityotp')
  if (!identity) return showMessage('identityotp-hint', IDENTITY_HINT)

  const reply = await requestOtp('generateotp', { identity, app_roles: settings.APP_ROLES })
  if (reply.status === 'error') return
  itemOtp = reply.data
  hide('send-otp')
  show('otp', 'verify-otp', 'resend-otp')
  element('otp').focus()
}

async function requestOtp(path: string, fields: object): Promise<ApiReply<{ id: number }>> {
  clearMessages()
  const reply = await showDuring('sending-otp', requestForStep<{ id: number }>(path, fields))
  if (reply.status === 'error') showMessage('otplogin_err', getRefusalText(reply))
  else showMessage('otplogin_suc', reply.message)
  return reply
}

async function verifyOtp(): Promise<void> {
  clearMessages()
  hide('resend-otp')
  const asked = requestForStep<{ token: string }>('validateotp', { id: itemOtp?.id, otp: getInputValue('otp') })
  // A wrong or expired one leads to the next.
  const reply = await asked.finally(() => show('resend-otp'))
  if (reply.status === 'warning') return showMessage('verotplogin_warn', getRefusalText(reply))
  if (reply.status === 'error' || !reply.data?.token) return showMessage('verotplogin_err', getRefusalText(reply))

  startOver()
  hide('select-account', 'accounts')
  showView('loadaccounts')
  showMessage('verotplogin_suc', reply.message)
  await loadAccounts(reply.data.token)
}

async function loadAccounts(token: string): Promise<void> {
  const reply = await showDuring('loading-accounts', requestForStep(encodedPath`getmyaccounts?token=${token}`))
  if (reply.status !== 'success') return showMessage('login_error', getRefusalText(reply))
  const accounts = parseJsonList<Account>(reply.data)
  const [first, second] = accounts
  if (!first) return

  const buttons = accounts.map((account) => accountButton(account, token))
  element('accounts').replaceChildren(...buttons)
  show('select-account', 'accounts')
  buttons[0]?.focus()
  if (!second) await otpLogin(first, token)
}

function accountButton(account: Account, token: string): HTMLButtonElement {
  const { name, designation_name, flat_no, society_name } = account
  const button = create('button', { onclick: () => runStep(() => otpLogin(account, token)) })
  button.append(
    create('span', { textContent: designation_name ? `${name} (${designation_name})` : name }),
    create('span', { textContent: `${flat_no ?? ''}  (${society_name})`.trim(), className: 'muted small' }),
  )
  return button
}

async function otpLogin(account: Account, token: string): Promise<void> {
  const reply = await requestForStep<SessionRecord>(encodedPath`logmein?token=${token}`, account)
  if (reply.status === 'success') enter(reply.data, 'otp')
  else showMessage('login_error', getRefusalText(reply))
}
