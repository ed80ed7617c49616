// Two requests of `VantixService`, in their own file so that the start of the app doesn't load the whole service.
import { DataService } from '@/common/http/DataService'
import { requestWithSessionHeader, getOwnSiteId } from './AuthService'

export const getAllAssetDisplay = () =>
  requestWithSessionHeader(`${DataService.getVantixURL()}/asset/all/display`, { site_id: getOwnSiteId() })

export const getAllCategoriesBySociety = () =>
  requestWithSessionHeader(`${DataService.getVantixURL()}/category/society/all`, { society_id: getOwnSiteId() })
