import { toFormData } from '@/common/http/formOf'
import type { ApiReply } from '@/common/http/reply'
import { request } from '@/common/http/request'
import type { Asset, AssetDisplay, AssetRow, Efficiency } from '@/vantix/records/asset'
import type { Location } from '@/vantix/records/location'
import type { ByUuid, Change, Draft, Paging, PPMNode } from '@/vantix/records/node'
import { get, maintenanceService, post, put, row } from './maintenanceService'
import { only, whenSet } from './shapes'

/** Category and location are uuids. */
export type AssetSearch = { name?: string; category?: string; location?: string; _ID?: number }

type OfAsset = { asset_uuid: string }
type DisplaySearch = { category_uuid?: string; name?: string }

const categoryOrName = ({ category_uuid, name }: DisplaySearch) =>
  category_uuid ? { category_uuid } : { name: name || undefined }

/** The graph holds no nested records. */
function settingsAsText(asset: Change<Asset>) {
  const settings = asset._custom_field_config
  return settings && typeof settings === 'object' ? { ...asset, _custom_field_config: JSON.stringify(settings) } : asset
}

const markDeleted = (asset: Change<Asset>) => ({ ...asset, flag_deleted: true })

const postForm = (address: string, values: object) => request<ApiReply>('POST', address, { body: toFormData(values) })

// prettier-ignore
export const AssetsService = maintenanceService({
  getAllAssetBySite: get<Asset[]>('v3/asset/all', 'uuid_as_site_id'),
  getAllAssetByLocation: get<Asset[], { location: string }>('v3/asset'),
  getAssetByVendor: get<Asset[], { vendor_uuid: string }>('v3/asset/vendor'),
  getAllAssetBySearch: get<Asset[], { str: string }>('v3/asset/search', 'site_id'),
  getParentAssetBySite: get<AssetRow[], Paging & AssetSearch>('v3/asset/parents', whenSet('name', 'category', 'location', '_ID'), 'site_id'),
  getAllDisplayAssets: get<AssetDisplay[], DisplaySearch>('v3/asset/search/display', categoryOrName, 'site_id'),
  getAllAssetBySiteForDisplay: get<AssetDisplay[]>('v3/asset/all/display', 'site_id'),
  getAllServicesBySiteForDisplay: get<AssetDisplay[]>('v3/service/all/display', 'site_id'),

  getAssetByUuid: get<Asset[], OfAsset>('v3/asset/uuid1', 'site_id'),
  getAssetBySequence: get<AssetRow[], { sequence: string }>('v3/asset/sequence', 'site_id'),
  /** The assets and locations that carry an NFC tag, by its id in hexadecimal. */
  getNFCData: get<PPMNode[], { tag: string }>('v3/nfc', 'site_id'),
  getChildAsset: get<Asset[], OfAsset>('v3/asset/child'),
  getAssociatedLocation: get<Location[], OfAsset>('v3/asset/associated/location'),
  getActiveBreakdowns: get<number[], ByUuid>('v3/asset/activebreakdowncount', only('uuid'), 'site_id'),
  getAssetEfficiency: get<{ summary?: Efficiency }, Pick<Asset, '_ID'>>('v3/assetefficiency', ({ _ID }) => ({ id: _ID })),

  addAsset: post<Asset, Draft<Asset, 'Name'>>('v3/asset', 'site_uuid'),
  updateAsset: put<Asset, Change<Asset>>('v3/asset', settingsAsText, 'site_uuid'),
  /** An asset is only ever marked as deleted, and its children are not marked with it. */
  deleteAsset: put<Asset, Change<Asset>>('v3/asset', markDeleted, settingsAsText, 'site_uuid'),
  /** A refusal lists its reasons in `data`. */
  importAssets: row<{ file: File }, Promise<ApiReply>>('v3/asset/import', [], postForm),
  cloneAsset: post<Asset, object>('v3/asset/clone'),
  addAssetCategory: post<unknown, object>('v3/asset/category'),

  /** Takes the child, with the parent's uuid as `asset_uuid`. */
  addChildAsset: post<unknown, ByUuid & OfAsset>('v3/asset/child'),
  /** Takes the parent, with the child's uuid as `asset_uuid`. */
  removeChildAsset: post<unknown, ByUuid & OfAsset>('v3/asset/remove/child'),
  associateVendorToAsset: post<unknown, ByUuid & { vendor_uuid: string }>('v3/asset/associate/vendor', 'created_by'),
})
