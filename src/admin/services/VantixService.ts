import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { request } from '@/common/http/request'
import { sessionQuery } from '@/common/http/sessionQuery'
import { signedInUser } from '@/common/session/session'

/** The maintenance service wants the session in a header too, and the site under a name that differs by call. */
function get(path: string, siteKey: 'site_id' | 'society_id') {
  const { societyId } = signedInUser()
  const headers = { 'dwl-auth': JSON.stringify({ ...sessionQuery(), 'site-id': societyId }) }
  return request<ApiReply>('GET', DataService.getVantixURL() + path, { query: { [siteKey]: societyId }, headers })
}

/** What the administration app reads of the maintenance service, for the user's own society. */
export const VantixService = {
  getAllAssetDisplay: () => get('/asset/all/display', 'site_id'),
  getAllCategoriesBySociety: () => get('/category/society/all', 'society_id'),
}
