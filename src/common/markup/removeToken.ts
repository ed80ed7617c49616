import { isPageForGuests } from '../http/request'
import { readSession, SESSION_KEY } from '../session/session'

let checkedSession: string | null = null
let tokenForms: string[] = []

/** Removes the session's token, because a reply can contain the address of its request, and the token with it. */
export function removeToken(text: string): string {
  if (isPageForGuests()) return text
  const currentSession = localStorage.getItem(SESSION_KEY)
  if (currentSession !== checkedSession) {
    const token = readSession()?.api_token
    checkedSession = currentSession
    tokenForms = token ? [token, encodeURIComponent(token)] : []
  }
  return tokenForms.reduce((rest, token) => rest.replaceAll(token, ''), text)
}
