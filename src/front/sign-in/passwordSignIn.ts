import { parseJsonList } from '@/common/format/decoded'
import type { ApiReply } from '@/common/http/reply'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { settings } from '@/common/settings'
import { enter } from './enter'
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
  getInputValue,
  showDuring,
} from '../page'

export interface Account {
  user_id: number
  name: string
  designation_name?: string
  flat_no?: string | null
  society_name: string
}

export const IDENTITY_HINT = 'Please enter your email or phone no.'
const CONTACT = 'dwl-admin-app-wrap'

/** Whom the form names, and whom it named when it was last sent. */
const named = () => getInputValue('identity') + element('multipleFlats').value
let asked: string

export function bindPasswordSignIn(step = login): void {
  bindStep('login-form', step)
  // A late answer signs nobody in once somebody else was typed or chosen.
  for (const id of ['identity', 'multipleFlats'])
    element(id).addEventListener('input', () => named() === asked || setRunningStep())
  // The accounts on offer belong to the identity that was typed before.
  element('identity').addEventListener('input', () => offerAccounts([]))
}

async function login(): Promise<void> {
  const credentials = readCredentials()
  if (!credentials.identity || !credentials.password) return

  hide(CONTACT)
  const answer = requestLogin(credentials, 0)
  answer.catch(() => show(CONTACT))
  const reply = await answer
  if (reply.status === 'success') admit(reply.data as SessionRecord | undefined)
  else if (!showLoginRefusal(reply)) show(CONTACT)
}

/** What the form holds. An empty field gets its hint, and the first of them the focus. */
export function readCredentials() {
  const [identity, password, user_id] = [
    getInputValue('identity'),
    element('password').value,
    element('multipleFlats').value,
  ]
  clearMessages()
  if (!identity || !password) element(identity ? 'password' : 'identity').focus()
  showMessage('identity-hint', !identity && IDENTITY_HINT)
  showMessage('password-hint', !password && 'Please enter your password')
  return { identity, password, ...(user_id && { user_id }) }
}

export function requestLogin(credentials: object, tenant: number) {
  asked = named()
  return showDuring('login-initiating', requestForStep('login', { ...credentials, tenant }))
}

/** Shows a reply that signs nobody in. True when it offers accounts to choose from. */
export function showLoginRefusal(reply: ApiReply): boolean {
  const accounts = parseJsonList<Account>(reply.data)
  const isChoice = reply.status === 'multipleLogin' && accounts.length > 0
  if (isChoice) {
    showMessage('login_info', reply.message)
    offerAccounts(accounts)
  } else showMessage('login_error', getRefusalText(reply))
  return isChoice
}

function admit(record: SessionRecord | undefined): void {
  if (!record?.api_token || settings.APP_ROLES.includes(record.role)) return enter(record, 'password')
  showMessage('login_error', `This is not for ${record.role}  `)
  const link = element('login_error').appendChild(create('a', { href: 'user/' }))
  link.append(create('b', { textContent: 'Click here' }))
}

function offerAccounts(accounts: Account[]): void {
  const list = element('multipleFlats')
  list.replaceChildren(
    ...accounts.map(({ user_id, society_name, flat_no, name }) =>
      create('option', { value: String(user_id), textContent: `${society_name} - ${flat_no || name}` }),
    ),
  )
  list.hidden = !accounts.length
  if (accounts.length) list.focus()
}
