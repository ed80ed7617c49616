import { isPageForGuests } from '../http/request'
import { readSession, SESSION_KEY } from '../session/session'

let session: string | null = null
let tokens: string[] = []

/** A reply can repeat its request's address, and with it the session's token. */
export function removeToken(text: string): string {
  if (isPageForGuests()) return text
  const stored = localStorage.getItem(SESSION_KEY)
  if (stored !== session) {
    const token = readSession()?.api_token
    session = stored
    tokens = token ? [token, encodeURIComponent(token)] : []
  }
  return tokens.reduce((rest, token) => rest.replaceAll(token, ''), text)
}
