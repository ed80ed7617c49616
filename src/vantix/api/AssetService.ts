import { get, createMaintenanceService, post } from './createService'
import { defineNewWindowRequest } from './windowRequests'

type AssetRef = { asset_id: number }
type ExportQuery = { fields?: readonly string[] } | void

/** For asset requests that are missing here, use `AssetsService`. */
export const AssetService = createMaintenanceService({
  exportAll: defineNewWindowRequest<ExportQuery>(
    'v3/asset/all/export',
    (query) => ({ fields: query?.fields?.join() ?? '' }),
    'site_id',
  ),

  getAllAssets: get<unknown[]>('v1/society/{site}/assets'),
  getAssetRepairCost: get<unknown, AssetRef>('v1/society/{site}/assetrepaircost'),
  getcustomvalues: get<unknown, AssetRef>('v1/society/{site}/getcustomvalues'),
  addupdatecustomvalues: post<unknown, object>('v1/society/{site}/addupdatecustomvalues'),
})
