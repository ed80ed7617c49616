import type { SessionRecord } from '@/common/session/sessionRecord'
import { settings } from '@/common/settings'
import { enter } from './enter'
import { bind, call, clearMessages, create, element, hide, reasonOf, say, show, typed, whileShowing } from './page'

export interface Account {
  user_id: number
  name: string
  designation_name?: string
  flat_no?: string | null
  society_name: string
}

export const IDENTITY_HINT = 'Please enter your email or phone no.'
const CONTACT = 'dwl-admin-app-wrap'

export function bindPasswordSignIn(): void {
  bind('login-form', login)
  // The accounts on offer belong to the identity that was typed before.
  element('identity').addEventListener('input', () => offerAccounts([]))
}

async function login(): Promise<void> {
  const identity = typed('identity')
  const password = element('password').value
  clearMessages()
  say('identity-hint', !identity && IDENTITY_HINT)
  say('password-hint', !password && 'Please enter your password')
  if (!identity || !password) return

  const user_id = element('multipleFlats').value
  const asked = call<SessionRecord | Account[]>('login', { identity, password, tenant: 0, ...(user_id && { user_id }) })
  hide(CONTACT)
  asked.catch(() => show(CONTACT))
  const reply = await whileShowing('login-initiating', asked)

  if (reply.status === 'success') return admit(reply.data as SessionRecord | undefined)
  if (reply.status === 'multipleLogin' && Array.isArray(reply.data)) {
    say('login_info', reply.message)
    return offerAccounts(reply.data)
  }
  say('login_error', reasonOf(reply))
  show(CONTACT)
}

function admit(record: SessionRecord | undefined): void {
  if (!record?.api_token || settings.APP_ROLES.includes(record.role)) return enter(record, 'password')
  say('login_error', `This is not for ${record.role}  `)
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
