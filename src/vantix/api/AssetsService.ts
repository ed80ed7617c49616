import { toFormData } from '@/common/http/toFormData'
import type { ApiReply } from '@/common/http/reply'
import { request } from '@/common/http/request'
import type { Asset, AssetSummary, AssetRow, Efficiency } from '@/vantix/records/asset'
import type { Location } from '@/vantix/records/location'
import type { WithUuid, Change, Draft, Paging, PPMNode } from '@/vantix/records/node'
import { get, createMaintenanceService, post, put, defineRequest } from './createService'
import { pickFields, omitIfEmpty } from './inputSteps'

/** `category` and `location` are uuids. */
export type AssetSearch = { name?: string; category?: string; location?: string; _ID?: number }

type AssetRef = { asset_uuid: string }
type DisplaySearch = { category_uuid?: string; name?: string }

const toDisplayQuery = ({ category_uuid, name }: DisplaySearch) =>
  category_uuid ? { category_uuid } : { name: name || undefined }

/** The service can't store an object inside a record, so the field settings are sent as JSON text. */
function stringifyFieldSettings(asset: Change<Asset>) {
  const settings = asset._custom_field_config
  return settings && typeof settings === 'object' ? { ...asset, _custom_field_config: JSON.stringify(settings) } : asset
}

const addDeletedFlag = (asset: Change<Asset>) => ({ ...asset, flag_deleted: true })

const postFormData = (address: string, values: object) =>
  request<ApiReply>('POST', address, { body: toFormData(values) })

// prettier-ignore
export const AssetsService = createMaintenanceService({
  getAllAssetBySite: get<Asset[]>('v3/asset/all', 'uuid_as_site_id'),
  getAllAssetByLocation: get<Asset[], { location: string }>('v3/asset'),
  getAssetByVendor: get<Asset[], { vendor_uuid: string }>('v3/asset/vendor'),
  getAllAssetBySearch: get<Asset[], { str: string }>('v3/asset/search', 'site_id'),
  getParentAssetBySite: get<AssetRow[], Paging & AssetSearch>('v3/asset/parents', omitIfEmpty('name', 'category', 'location', '_ID'), 'site_id'),
  getAllDisplayAssets: get<AssetSummary[], DisplaySearch>('v3/asset/search/display', toDisplayQuery, 'site_id'),
  getAllAssetBySiteForDisplay: get<AssetSummary[]>('v3/asset/all/display', 'site_id'),
  getAllServicesBySiteForDisplay: get<AssetSummary[]>('v3/service/all/display', 'site_id'),

  getAssetByUuid: get<Asset[], AssetRef>('v3/asset/uuid1', 'site_id'),
  getAssetBySequence: get<AssetRow[], { sequence: string }>('v3/asset/sequence', 'site_id'),
  /** Returns the assets and locations with this NFC tag. `tag` is the id of the tag in hexadecimal. */
  getNFCData: get<PPMNode[], { tag: string }>('v3/nfc', 'site_id'),
  getChildAsset: get<Asset[], AssetRef>('v3/asset/child'),
  getAssociatedLocation: get<Location[], AssetRef>('v3/asset/associated/location'),
  getActiveBreakdowns: get<number[], WithUuid>('v3/asset/activebreakdowncount', pickFields('uuid'), 'site_id'),
  getAssetEfficiency: get<{ summary?: Efficiency }, Pick<Asset, '_ID'>>('v3/assetefficiency', ({ _ID }) => ({ id: _ID })),

  addAsset: post<Asset, Draft<Asset, 'Name'>>('v3/asset', 'site_uuid'),
  updateAsset: put<Asset, Change<Asset>>('v3/asset', stringifyFieldSettings, 'site_uuid'),
  /** The service keeps a deleted asset and only marks it. The children of the asset are not marked. */
  deleteAsset: put<Asset, Change<Asset>>('v3/asset', addDeletedFlag, stringifyFieldSettings, 'site_uuid'),
  /** If the service refuses the file, the `data` of the reply contains the reasons. */
  importAssets: defineRequest<{ file: File }, Promise<ApiReply>>('v3/asset/import', [], postFormData),
  cloneAsset: post<Asset, object>('v3/asset/clone'),
  addAssetCategory: post<unknown, object>('v3/asset/category'),

  /** Send the record of the child, with the parent's uuid as `asset_uuid`. */
  addChildAsset: post<unknown, WithUuid & AssetRef>('v3/asset/child'),
  /** Send the record of the parent, with the child's uuid as `asset_uuid`. */
  removeChildAsset: post<unknown, WithUuid & AssetRef>('v3/asset/remove/child'),
  associateVendorToAsset: post<unknown, WithUuid & { vendor_uuid: string }>('v3/asset/associate/vendor', 'created_by'),
})
