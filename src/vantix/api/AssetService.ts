import { get, maintenanceService, post } from './maintenanceService'
import { createWindowCall } from './newWindow'

type OfAsset = { asset_id: number }
type Export = { fields?: readonly string[] } | void

/** The export, and the asset calls of the per-society task screens. All others are in `AssetsService`. */
export const AssetService = maintenanceService({
  exportAll: createWindowCall<Export>(
    'v3/asset/all/export',
    (given) => ({ fields: given?.fields?.join() ?? '' }),
    'site_id',
  ),

  getAllAssets: get<unknown[]>('v1/society/{site}/assets'),
  getAssetRepairCost: get<unknown, OfAsset>('v1/society/{site}/assetrepaircost'),
  getcustomvalues: get<unknown, OfAsset>('v1/society/{site}/getcustomvalues'),
  addupdatecustomvalues: post<unknown, object>('v1/society/{site}/addupdatecustomvalues'),
})
