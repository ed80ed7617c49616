import { readBeforeWrite } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { parseListReply, type ApiReply } from '@/common/http/reply'
import { saveRecord } from '../records'
import type { VehicleRow } from './vehicleRecord'

/** Stores a new or a changed vehicle. A tag with its code is registered with the society's tag provider. */
export async function addVehicle(vehicle: VehicleRow): Promise<ApiReply> {
  const provider = vehicle.rf_id && vehicle.secret_code ? { provider: await loadTagProvider() } : {}
  return saveRecord('vehicle', vehicle.vehicle_id, { ...vehicle, ...provider })
}

async function loadTagProvider(): Promise<string | undefined> {
  // Whoever may not read it can still enter a vehicle.
  const { rows } = parseListReply<{ type: string; service?: string }>(
    await readBeforeWrite(DataService.getRequest('setup')),
  )
  return rows.findLast(({ type }) => type === 'VEHICLE_TAG')?.service
}
