import { beforehand } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { isList, isNoError, messageOf, Refused, rowsOf, type ApiReply } from '@/common/http/reply'
import { storeIn } from '../records'
import type { VehicleRow } from './vehicleRecord'

/** Stores a new or a changed vehicle. A tag with its code is registered with the society's tag provider. */
export async function addVehicle(vehicle: VehicleRow): Promise<ApiReply> {
  const provider = vehicle.rf_id && vehicle.secret_code ? { provider: await tagProvider() } : {}
  return storeIn('vehicle', vehicle.vehicle_id, { ...vehicle, ...provider })
}

async function tagProvider(): Promise<string | undefined> {
  const reply = await beforehand(DataService.getRequest('setup'))
  // A society without a provider may answer anything else.
  if (!isNoError(reply) && !isList(reply)) throw new Refused(messageOf(reply))
  return rowsOf<{ type: string; service?: string }>(reply).rows.find(({ type }) => type === 'VEHICLE_TAG')?.service
}
