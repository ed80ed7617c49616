import { readSession } from '@/common/session/session'
import { getActiveSiteId, getActiveSite } from './AuthService'

// These values are read for each request, because the list of the person's sites may load after the page has started.
// An unknown value is sent as an empty text. Only updates leave out an unknown `site_uuid` (see `sendRequest`).
const getSiteId = () => getActiveSiteId() ?? ''
const getSiteUuid = () => getActiveSite()?.ppm_site?.uuid ?? ''
const getUserId = () => readSession()?.id ?? ''
const getToken = () => readSession()?.api_token ?? ''

/** Fields about the site and the person. Each request names those that it needs, as in `get('v3/mcs', 'site_id')`. */
export const SITE_AND_USER_FIELDS = {
  site_id: () => ({ site_id: getSiteId() }),
  site_uuid: () => ({ site_uuid: getSiteUuid() }),
  /** Some requests need the uuid under the key that other requests use for the numeric id. */
  uuid_as_site_id: () => ({ site_id: getSiteUuid() }),
  society_id: () => ({ society_id: getSiteId() }),
  site: () => ({ site: getSiteId() }),
  'site-id': () => ({ 'site-id': getSiteId() }),
  user_id: () => ({ user_id: getUserId() }),
  created_by: () => ({ created_by: getUserId() }),
  updated_by: () => ({ updated_by: getUserId() }),
  session: () => ({ 'api-token': getToken(), 'user-id': getUserId() }),
  meter_session: () => ({ api_token: getToken(), user_id: getUserId() }),
}

export type SiteOrUserField = keyof typeof SITE_AND_USER_FIELDS

export const insertSiteIds = (path: string) =>
  path.replace(/\{(site|site_uuid)\}/g, (_, name) => encodeURIComponent(name === 'site' ? getSiteId() : getSiteUuid()))
