import { readSession } from '@/common/session/session'
import { getActiveSiteId, getActiveSite } from './AuthService'

// Read at each call, since the linked sites arrive while the page starts. What is not known goes out empty.
const siteId = () => getActiveSiteId() ?? ''
const siteUuid = () => getActiveSite()?.ppm_site?.uuid ?? ''
const userId = () => readSession()?.id ?? ''
const token = () => readSession()?.api_token ?? ''

/** What a call can have added, by the name that its row gives. */
export const CONTEXT = {
  site_id: () => ({ site_id: siteId() }),
  site_uuid: () => ({ site_uuid: siteUuid() }),
  /** Some calls want the uuid under the key that others have for the number. */
  uuid_as_site_id: () => ({ site_id: siteUuid() }),
  society_id: () => ({ society_id: siteId() }),
  site: () => ({ site: siteId() }),
  'site-id': () => ({ 'site-id': siteId() }),
  user_id: () => ({ user_id: userId() }),
  created_by: () => ({ created_by: userId() }),
  updated_by: () => ({ updated_by: userId() }),
  session: () => ({ 'api-token': token(), 'user-id': userId() }),
  meter_session: () => ({ api_token: token(), user_id: userId() }),
}

export type ContextName = keyof typeof CONTEXT

/** Fills the places of a path that name a context value: "v1/society/{site}/assets". */
export const withContext = (path: string) =>
  path.replace(/\{(site|site_uuid)\}/g, (_, name) => encodeURIComponent(name === 'site' ? siteId() : siteUuid()))
