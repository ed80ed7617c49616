import { getRowsOrThrow } from '@/common/http/reply'
import { AssetsService } from '../api/AssetsService'
import { LocationService } from '../api/LocationService'
import type { Asset } from '../records/asset'
import type { Location } from '../records/location'

export interface VendorLocation {
  location: Location
  assetNames: string[]
}

export async function loadLocationsOfVendorAssets(vendor_uuid: string): Promise<VendorLocation[]> {
  const [assets, locations] = await Promise.all([
    AssetsService.getAssetByVendor({ vendor_uuid }).then(getRowsOrThrow<Asset>),
    LocationService.getAllLocations().then(getRowsOrThrow<Location>),
  ])
  const getAssetNames = ({ uuid }: Location) =>
    assets.filter(({ location }) => location === uuid).map(({ Name }) => Name)
  return locations
    .map((location) => ({ location, assetNames: getAssetNames(location) }))
    .filter(({ assetNames }) => assetNames.length)
}
