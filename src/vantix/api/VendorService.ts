import type { Vendor } from '@/vantix/records/asset'
import type { WithUuid, Change, Draft, Paging } from '@/vantix/records/node'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'

export const VENDORS_PER_PAGE = 20

type PageQuery = Partial<Paging> | void

const toPageQuery = (page: PageQuery) => (page?.per_page && page.page_no ? page : { get_all: true })

export const VendorService = createMaintenanceService({
  getVendorBySite: get<Vendor[], PageQuery>('v3/vendor', toPageQuery, 'site_uuid'),
  getVendorsByAsset: get<Vendor[], { asset_uuid: string }>('v3/vendor/asset'),
  addVendorV2: post<Vendor, Draft<Vendor, 'Name'>>('v3/vendor'),
  cloneVendor: post<Vendor, object>('v3/vendor/clone'),
  updateVendor: put<Vendor, Change<Vendor>>('v3/vendor'),
  deleteVendor: deleteCall<unknown, WithUuid>('v3/vendor'),
  associateVendorToAsset: post<unknown, object>('v3/vendor/asset'),
  /** The body is the asset's whole record, plus the vendor's uuid in `vendor_uuid`. */
  dissociateVendor: post<unknown, WithUuid & { vendor_uuid: string }>('v3/vendor/dissociate/asset'),

  // Only for the screens in vantix/tasks.
  getAllVendors: get<unknown[]>('v1/society/{site}/getvendors'),
  addVendor: post<unknown, object>('v1/society/{site}/addvendor'),
})
