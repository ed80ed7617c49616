import type { Query } from '@/common/http/address'
import type { ApiReply } from '@/common/http/reply'
import { request } from '@/common/http/request'
import { getSessionQuery } from '@/common/http/sessionQuery'
import { readSession, getSignedInUser } from '@/common/session/session'

export const AuthService = {
  /** Adds the session to the headers, because the dashboard's widgets need it there. `site-id` is the society's id. */
  getHeaders(headers: Record<string, string> = {}): Record<string, string> {
    const user = readSession()
    if (user) headers['dwl-auth'] = JSON.stringify({ ...getSessionQuery(user), 'site-id': user.societyId })
    else console.error('There is no session for the header of a request.')
    headers['Content-Type'] ??= 'application/json'
    return headers
  },
}

export const requestWithSessionHeader = (address: string, query?: Query) =>
  request<ApiReply>('GET', address, { query, headers: AuthService.getHeaders() })

/** The user's society. The maintenance service calls it a site. */
export const getOwnSiteId = () => getSignedInUser().societyId
