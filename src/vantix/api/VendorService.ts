import type { Vendor } from '@/vantix/records/asset'
import type { ByUuid, Change, Draft, Paging } from '@/vantix/records/node'
import { deleteCall, get, maintenanceService, post, put } from './maintenanceService'

export const VENDORS_A_PAGE = 20

type Page = Partial<Paging> | void

const pageOrAll = (page: Page) => (page?.per_page && page.page_no ? page : { get_all: true })

export const VendorService = maintenanceService({
  getVendorBySite: get<Vendor[], Page>('v3/vendor', pageOrAll, 'site_uuid'),
  getVendorsByAsset: get<Vendor[], { asset_uuid: string }>('v3/vendor/asset'),
  addVendorV2: post<Vendor, Draft<Vendor, 'Name'>>('v3/vendor'),
  cloneVendor: post<Vendor, object>('v3/vendor/clone'),
  updateVendor: put<Vendor, Change<Vendor>>('v3/vendor'),
  deleteVendor: deleteCall<unknown, ByUuid>('v3/vendor'),
  associateVendorToAsset: post<unknown, object>('v3/vendor/asset'),
  /** Takes the record of the asset. */
  dissociateVendor: post<unknown, ByUuid & { vendor_uuid: string }>('v3/vendor/dissociate/asset'),

  // For the per-society task screens.
  getAllVendors: get<unknown[]>('v1/society/{site}/getvendors'),
  addVendor: post<unknown, object>('v1/society/{site}/addvendor'),
})
