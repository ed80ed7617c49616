// These two requests of `VantixService` are in their own file, because the frame needs only them.
import { DataService } from '@/common/http/DataService'
import { requestWithSessionHeader, getOwnSiteId } from './AuthService'

export const getAllAssetDisplay = () =>
  requestWithSessionHeader(`${DataService.getVantixURL()}/asset/all/display`, { site_id: getOwnSiteId() })

export const getAllCategoriesBySociety = () =>
  requestWithSessionHeader(`${DataService.getVantixURL()}/category/society/all`, { society_id: getOwnSiteId() })
