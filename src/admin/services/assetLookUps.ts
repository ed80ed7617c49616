// The two calls of `VantixService` that the frame makes. They stand apart so that it need not load the whole service.
import { DataService } from '@/common/http/DataService'
import { getWithHeader, getOwnSiteId } from './AuthService'

export const getAllAssetDisplay = () =>
  getWithHeader(`${DataService.getVantixURL()}/asset/all/display`, { site_id: getOwnSiteId() })

export const getAllCategoriesBySociety = () =>
  getWithHeader(`${DataService.getVantixURL()}/category/society/all`, { society_id: getOwnSiteId() })
