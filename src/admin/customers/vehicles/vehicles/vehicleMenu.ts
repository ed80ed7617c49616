import { LANG } from '@/common/language/texts'
import { isSet } from '@/common/society/records'
import type { ParkingVehicleController } from '../ParkingVehicleController'
import type { VehicleRow } from './vehicleRecord'

/** What can be done to a row, by whether it has a vehicle, a tag and a slot. */
export function vehicleMenu({ vehicles, tags, parking }: ParkingVehicleController, row: VehicleRow) {
  const { vehicle_id, rf_id } = row
  const isPending = vehicles.shown === 'pending'
  // In the list of approvals, an `id` that stands alone is the vehicle's.
  const isSlot = row.id && !isPending
  const waits = isPending || (vehicle_id && !isSet(row.is_approved))
  return [
    { label: LANG.APPROVE_VEHICLE, shown: waits, run: vehicles.confirmApproval },
    { label: LANG.VEHICLE_DETAILS, shown: vehicle_id, run: vehicles.openVehicleModal },
    { label: LANG.ADD_VEHICLE, shown: isSlot && !vehicle_id, run: vehicles.openVehicleModal },
    { label: LANG.TAG_DETAIL, shown: vehicle_id, run: tags.editTag },
    { label: LANG.TAG_LOCK, shown: vehicle_id && rf_id, run: tags.editLock },
    { label: LANG.TAG_REGISTER_STATUS, shown: row.provider_response, run: tags.showProviderResponse },
    { label: LANG.TODAYS_LOG, shown: vehicle_id, run: tags.showTodaysLog },
    { label: LANG.UPDATE_PARKING, shown: isSlot, run: parking.openParkingModal },
    { label: LANG.REMOVE_PARKING, shown: vehicle_id && row.parking_id, run: vehicles.removeConfirmParking },
    { label: LANG.REMOVE_THE_TAG, shown: vehicle_id && rf_id, run: tags.openRemoveTagConfirm },
    { label: LANG.DELETE, shown: vehicle_id, run: vehicles.openDeleteConfirm },
  ].filter(({ shown }) => shown)
}
