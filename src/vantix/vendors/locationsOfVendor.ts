import { getRowsOrThrow } from '@/common/http/reply'
import { AssetsService } from '../api/AssetsService'
import { LocationService } from '../api/LocationService'
import type { Asset } from '../records/asset'
import type { Location } from '../records/location'

export interface ServedLocation {
  location: Location
  /** The names of the vendor's assets there. */
  assets: string[]
}

export async function locationsOfVendor(vendor_uuid: string): Promise<ServedLocation[]> {
  const [assets, locations] = await Promise.all([
    AssetsService.getAssetByVendor({ vendor_uuid }).then(getRowsOrThrow<Asset>),
    LocationService.getAllLocations().then(getRowsOrThrow<Location>),
  ])
  const namesAt = ({ uuid }: Location) => assets.filter(({ location }) => location === uuid).map(({ Name }) => Name)
  return locations.map((location) => ({ location, assets: namesAt(location) })).filter(({ assets }) => assets.length)
}
