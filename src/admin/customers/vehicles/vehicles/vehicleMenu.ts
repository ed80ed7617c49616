import { LANG } from '@/common/language/texts'
import { isFlagSet } from '@/common/society/records'
import type { ParkingVehicleController } from '../ParkingVehicleController'
import type { VehicleRow } from './vehicleRecord'

/** What can be done to a row, by whether it has a vehicle, a tag and a slot, as far as the person may do it. */
export function vehicleMenu({ vehicles, tags, parking, may }: ParkingVehicleController, row: VehicleRow) {
  const { vehicle_id, rf_id, is_approved } = row
  const isPending = vehicles.shown === 'pending'
  // In the list of approvals, an `id` that stands alone is the vehicle's.
  const isSlot = row.id && !isPending
  const waits = vehicle_id && is_approved !== undefined && !isFlagSet(is_approved)
  return [
    // In the list of approvals, a button beside the menu does it.
    { label: LANG.APPROVE_VEHICLE, shown: may.update && waits && !isPending, run: vehicles.confirmApproval },
    { label: LANG.VEHICLE_DETAILS, shown: may.update && vehicle_id, run: vehicles.openVehicleModal },
    { label: LANG.ADD_VEHICLE, shown: may.create && isSlot && !vehicle_id, run: vehicles.openVehicleModal },
    { label: LANG.TAG_DETAIL, shown: may.update && vehicle_id, run: tags.editTag },
    { label: LANG.TAG_LOCK, shown: may.update && vehicle_id && rf_id, run: tags.editLock },
    { label: LANG.TAG_REGISTER_STATUS, shown: row.provider_response, run: tags.showProviderResponse },
    { label: LANG.TODAYS_LOG, shown: vehicle_id, run: tags.showTodaysLog },
    { label: LANG.UPDATE_PARKING, shown: may.update && isSlot, run: parking.openParkingModal },
    {
      label: LANG.REMOVE_PARKING,
      shown: may.update && vehicle_id && row.parking_id,
      run: vehicles.removeConfirmParking,
    },
    { label: LANG.REMOVE_THE_TAG, shown: may.update && vehicle_id && rf_id, run: tags.openRemoveTagConfirm },
    { label: LANG.DELETE, shown: may.delete && vehicle_id, run: vehicles.openDeleteConfirm },
  ].filter(({ shown }) => shown)
}
