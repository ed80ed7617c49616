import { loadOrThrow } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { parseListReply, type ApiReply } from '@/common/http/reply'
import { saveRecord } from '../vehicleRequests'
import type { VehicleRow } from './vehicleRecord'

/**
 * Saves a vehicle. If its tag has a code, the service also needs the provider: the company that registers such tags.
 */
export async function addVehicle(vehicle: VehicleRow): Promise<ApiReply> {
  const provider = vehicle.rf_id && vehicle.secret_code ? { provider: await loadVehicleTagProvider() } : {}
  return saveRecord('vehicle', vehicle.vehicle_id, { ...vehicle, ...provider })
}

async function loadVehicleTagProvider(): Promise<string | undefined> {
  // If the service refuses this request, `rows` is empty, and the vehicle is saved without a provider.
  const { rows } = parseListReply<{ type: string; service?: string }>(
    await loadOrThrow(DataService.getRequest('setup')),
  )
  return rows.findLast(({ type }) => type === 'VEHICLE_TAG')?.service
}
