import { LANG } from '@/common/language/texts'
import { isFlagSet } from '@/common/society/records'
import type { ParkingVehicleController } from '../ParkingVehicleController'
import type { VehicleRow } from './vehicleRecord'

export function createVehicleMenu(
  { vehiclesController, tagController, parkingController, rights }: ParkingVehicleController,
  row: VehicleRow,
) {
  const { vehicle_id, rf_id, is_approved } = row
  const isPending = vehiclesController.shownList === 'pending'
  // `id` is the id of a parking slot. But in the list of vehicles that wait for approval, it may be the vehicle's id.
  const isSlot = row.id && !isPending
  const isUnapproved = vehicle_id && is_approved !== undefined && !isFlagSet(is_approved)
  return [
    // This entry is hidden in the list of vehicles that wait for approval, because each row there has its own button.
    {
      label: LANG.APPROVE_VEHICLE,
      isVisible: rights.update && isUnapproved && !isPending,
      run: vehiclesController.confirmApproval,
    },
    { label: LANG.VEHICLE_DETAILS, isVisible: rights.update && vehicle_id, run: vehiclesController.openVehicleModal },
    {
      label: LANG.ADD_VEHICLE,
      isVisible: rights.create && isSlot && !vehicle_id,
      run: vehiclesController.openVehicleModal,
    },
    { label: LANG.TAG_DETAIL, isVisible: rights.update && vehicle_id, run: tagController.editTag },
    { label: LANG.TAG_LOCK, isVisible: rights.update && vehicle_id && rf_id, run: tagController.openLockDialog },
    { label: LANG.TAG_REGISTER_STATUS, isVisible: row.provider_response, run: tagController.showTagRegistrationStatus },
    { label: LANG.TODAYS_LOG, isVisible: vehicle_id, run: tagController.showTodaysLog },
    { label: LANG.UPDATE_PARKING, isVisible: rights.update && isSlot, run: parkingController.openParkingModal },
    {
      label: LANG.REMOVE_PARKING,
      isVisible: rights.update && vehicle_id && row.parking_id,
      run: vehiclesController.removeConfirmParking,
    },
    {
      label: LANG.REMOVE_THE_TAG,
      isVisible: rights.update && vehicle_id && rf_id,
      run: tagController.openRemoveTagConfirm,
    },
    { label: LANG.DELETE, isVisible: rights.delete && vehicle_id, run: vehiclesController.openDeleteConfirm },
  ].filter(({ isVisible }) => isVisible)
}
