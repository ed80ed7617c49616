import { parseJsonList } from '@/common/format/parseJson'
import type { ApiReply } from '@/common/http/reply'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { settings } from '@/common/settings'
import { enterApp } from './enterApp'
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
  getInputValue,
  showWhilePending,
} from '../page'

export interface Account {
  user_id: number
  name: string
  designation_name?: string
  flat_no?: string | null
  society_name: string
}

export const IDENTITY_HINT = 'Please enter your email or phone no.'
const CONTACT_BOX_ID = 'dwl-admin-app-wrap'

const getEnteredIdentity = () => getInputValue('identity') + getElement('multipleFlats').value
/** The typed identity and the chosen account at the last request. */
let submittedIdentity: string

export function addPasswordSignInListeners(loginStep = login): void {
  onSubmitOrClick('login-form', loginStep)
  // If the identity or the account changes while a sign-in is pending, the sign-in is cancelled.
  for (const id of ['identity', 'multipleFlats'])
    getElement(id).addEventListener(
      'input',
      () => getEnteredIdentity() === submittedIdentity || setRunningStep(undefined),
    )
  // The list of accounts belongs to the previous identity, so empty it.
  getElement('identity').addEventListener('input', () => showAccountChoices([]))
}

async function login(): Promise<void> {
  const credentials = readAndCheckCredentials()
  if (!credentials.identity || !credentials.password) return

  hide(CONTACT_BOX_ID)
  const replyPromise = requestLogin(credentials, 0)
  replyPromise.catch(() => show(CONTACT_BOX_ID))
  const reply = await replyPromise
  if (reply.status === 'success') enterAppOrShowRoleError(reply.data as SessionRecord | undefined)
  else if (!showLoginRefusal(reply)) show(CONTACT_BOX_ID)
}

/** Returns the values of the form. If one is missing, a hint is shown and the first empty field gets the focus. */
export function readAndCheckCredentials() {
  const [identity, password, user_id] = [
    getInputValue('identity'),
    getElement('password').value,
    getElement('multipleFlats').value,
  ]
  clearMessages()
  if (!identity || !password) getElement(identity ? 'password' : 'identity').focus()
  showMessage('identity-hint', !identity && IDENTITY_HINT)
  showMessage('password-hint', !password && 'Please enter your password')
  return { identity, password, ...(user_id && { user_id }) }
}

export function requestLogin(credentials: object, tenant: number) {
  submittedIdentity = getEnteredIdentity()
  return showWhilePending('login-initiating', requestUnlessCancelled('login', { ...credentials, tenant }))
}

/** Shows why the sign-in didn't succeed. Returns true if the person can now choose one of several accounts. */
export function showLoginRefusal(reply: ApiReply): boolean {
  const accounts = parseJsonList<Account>(reply.data)
  const hasAccountChoices = reply.status === 'multipleLogin' && accounts.length > 0
  if (hasAccountChoices) {
    showMessage('login_info', reply.message)
    showAccountChoices(accounts)
  } else showMessage('login_error', getRefusalText(reply))
  return hasAccountChoices
}

function enterAppOrShowRoleError(record: SessionRecord | undefined): void {
  if (!record?.api_token || settings.APP_ROLES.includes(record.role)) return enterApp(record, 'password')
  showMessage('login_error', `This is not for ${record.role}  `)
  const link = getElement('login_error').appendChild(createElement('a', { href: 'user/' }))
  link.append(createElement('b', { textContent: 'Click here' }))
}

function showAccountChoices(accounts: Account[]): void {
  const list = getElement('multipleFlats')
  list.replaceChildren(
    ...accounts.map(({ user_id, society_name, flat_no, name }) =>
      createElement('option', { value: String(user_id), textContent: `${society_name} - ${flat_no || name}` }),
    ),
  )
  list.hidden = !accounts.length
  if (accounts.length) list.focus()
}
