import { isPageForGuests } from '../http/request'
import { readSession, SESSION_KEY } from '../session/session'

let lastReadSession: string | null = null
let plainAndEncodedToken: string[] = []

/** Removes the session's token from a text. A reply can contain its request's address, and this contains the token. */
export function removeSessionToken(text: string): string {
  if (isPageForGuests()) return text
  const currentSession = localStorage.getItem(SESSION_KEY)
  if (currentSession !== lastReadSession) {
    const token = readSession()?.api_token
    lastReadSession = currentSession
    plainAndEncodedToken = token ? [token, encodeURIComponent(token)] : []
  }
  return plainAndEncodedToken.reduce((rest, token) => rest.replaceAll(token, ''), text)
}
