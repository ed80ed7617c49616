import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { createLookUp } from '@/common/society/LookUpList'
import type { Flag } from '@/common/society/records'
import type { Id } from '../vehicleRequests'

export interface Device {
  id: number
  name: string
  controller_id: string
}

export interface Door {
  id: number
  name: string
  door_no: string
  device_id: Id
}

/** A card or tag, the unit that uses it, and the door that it opens. An unused tag has only a number. */
export interface AccessRecord {
  id?: Id
  card_no?: string
  type?: string | null
  user_id?: Id | null
  device_id?: Id | null
  controller_id?: string
  door_id?: Id | null
  /** If `type` is "VEHICLE", this is the vehicle's number, not a door's name. */
  door_name?: string | null
  vehicle_no?: string | null
  active?: Flag
}

export const ACCESS_TYPES = [
  { value: 'DOOR', label: LANG.DOOR },
  { value: 'VEHICLE', label: LANG.VEHICLE },
]

export const devices = createLookUp<Device>('accessDevices', () => DataService.getRequest('device'))
/** The label includes the device, because two devices may each have a door named "Entrance". */
export const doors = createLookUp<Door>('accessDoors', () => DataService.getRequest('door'), {
  getLabel: ({ name, device_id }) => [name, devices.getName(device_id)].filter(Boolean).join(' · '),
})
