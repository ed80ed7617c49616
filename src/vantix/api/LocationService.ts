import type { AssetRow } from '@/vantix/records/asset'
import type { Location, LocationRow } from '@/vantix/records/location'
import type { WithUuid, Change, Draft } from '@/vantix/records/node'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'
import { pickFields } from './inputSteps'

export const LocationService = createMaintenanceService({
  getParentLocations: get<LocationRow[]>('v3/location', 'uuid_as_site_id'),
  getAllLocations: get<Location[]>('v3/location/all', 'uuid_as_site_id'),
  getByUuid: get<LocationRow[], WithUuid>('v3/location/uuid', pickFields('uuid'), 'site_id'),
  getAssets: get<AssetRow[], WithUuid>('v3/location/assets', pickFields('uuid'), 'uuid_as_site_id'),
  addLocation: post<Location, Draft<Location, 'Name'>>('v3/location', 'uuid_as_site_id', 'created_by'),
  updateLocation: put<Location, Change<Location>>('v3/location', 'uuid_as_site_id'),
  delete: deleteCall<unknown, WithUuid>('v3/location', pickFields('uuid')),
})
