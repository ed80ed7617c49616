import { isPageForGuests } from '../http/request'
import { readSession, SESSION_KEY } from '../session/session'

let checkedSession: string | null = null
let tokenForms: string[] = []

/** Removes the session's token from a text. A reply can contain its request's address, and this contains the token. */
export function removeSessionToken(text: string): string {
  if (isPageForGuests()) return text
  const currentSession = localStorage.getItem(SESSION_KEY)
  if (currentSession !== checkedSession) {
    const token = readSession()?.api_token
    checkedSession = currentSession
    tokenForms = token ? [token, encodeURIComponent(token)] : []
  }
  return tokenForms.reduce((rest, token) => rest.replaceAll(token, ''), text)
}
