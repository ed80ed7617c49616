import { findUnit, unitsOf } from '../books/plans'
import { createCrudHandlers, createPeriodFilters, LIST_FORMATS } from '../core/collection'
import { csvReply, refusal, sheetImport, success } from '../core/route'
import type { Handler, AnyRecord, Routes, Site } from '../core/route'
import { nextId, timestamp } from '../core/sample'
import { emptySlots, passages, slots, vehicleRows, vehicles, type Row } from './records'

const VEHICLE_FIELDS = [
  'vehicle_no',
  'user_id',
  'parking_id',
  'vehicle_type',
  'owner_type',
  'rf_id',
  'secret_code',
  'provider_response',
]
const SLOT_FIELDS = ['slot_number', 'cluster', 'tower', 'level', 'slot_location', 'user_id', 'unit_no']

/** A form sends the joined row back, of which each register keeps its own part. */
const keeping =
  (fields: string[], handler: Handler): Handler =>
  (call, site) => {
    const kept = Object.entries(call.body).filter(([name]) => name === 'id' || fields.includes(name))
    return handler({ ...call, body: Object.fromEntries(kept) }, site)
  }

const setting =
  (handler: Handler, body: AnyRecord): Handler =>
  (call, site) =>
    handler({ ...call, body }, site)

const unitNumber = (site: Site, row: AnyRecord) => unitsOf(site).find(({ id }) => id === row.user_id)?.flat_no ?? ''

const fleet = createCrudHandlers(vehicles, {
  name: 'vehicle',
  filters: { user_id: 'user_id', vehicle_no: 'vehicle_no' },
  getRefusalReason: ({ rf_id }, others) => rf_id && others.some((other) => other.rf_id === rf_id) && 'This tag is in use.',
  getComputedFields: ({ is_approved = 1 }) => ({ is_approved }),
})

const parking = createCrudHandlers(slots, {
  name: 'parking slot',
  filters: { unit: 'unit_no' },
  getRefusalReason: (slot, others) => others.some((other) => other.slot_number === slot.slot_number) && 'This slot exists.',
  getComputedFields: (slot, _, site) =>
    slot.user_id ? { unit_no: unitNumber(site, slot) } : { user_id: findUnit(site, slot.unit_no)?.id ?? null },
})

const log = createCrudHandlers(passages, {
  filters: {
    ...createPeriodFilters<Row>(({ date_time }) => date_time),
    from: ({ date_time }, from) => date_time >= from,
    vehicle_id: 'vehicle_id',
    userId: 'user_id',
  },
})

const search: Handler = ({ query }, site) => {
  const fits: Record<string, (row: AnyRecord) => unknown> = {
    unit: (row) => unitNumber(site, row) === query.name,
    tower: (row) => unitNumber(site, row).startsWith(query.name),
    cluster: (row) => row.cluster === query.name,
    vehicle_no: (row) => row.vehicle_no?.includes(query.name.toUpperCase()),
    slot_no: (row) => row.slot_number === query.name,
  }
  const isAsAsked = (asked: string | undefined, flag: unknown) => !asked || (asked === '1') === Boolean(Number(flag))
  const rows = vehicleRows(site)
    .filter(fits[query.type]!)
    .filter((row) => isAsAsked(query.is_approved, row.is_approved) && isAsAsked(query.tag_lock, row.tag_lock))
  return success(rows.filter((row) => !query.is_registered || row.provider_response))
}

export const vehicleRoutes: Routes = {
  'GET main/getAllVehicleParking': (call, site) => LIST_FORMATS.envelope(vehicleRows(site), call),
  'GET main/getParkingVehicleForTower': search,
  'GET main/getParkingVehicleByVehicleNo': search,
  'GET main/vehicleforapproval': (_, site) => success(vehicleRows(site).filter((row) => row.is_approved === 0)),
  'GET main/vehicle': fleet.list(),
  'GET main/vehiclebytagnum': fleet.list(),
  'PUT main/vehicle': keeping(VEHICLE_FIELDS, fleet.add),
  'POST main/vehicle/:id': keeping(VEHICLE_FIELDS, fleet.update),
  'DELETE main/vehicle/:id': fleet.remove,
  'POST main/approvevehicle/:id': setting(fleet.update, { is_approved: 1 }),
  'POST main/removeparking/:id': setting(fleet.update, { parking_id: null }),
  'POST main/vehicletagautolock/:id': keeping(['tag_lock'], fleet.update),
  'DELETE main/vehicletag/:id': setting(fleet.update, { rf_id: null, secret_code: null, provider_response: null }),

  'GET main/vehicle/logs': log.list(),
  'GET main/vehicle/logdata': log.list(),
  'POST main/mimicvehicleentry': ({ body }, site) => {
    const vehicle = vehicles(site).find(({ id }) => id === body.id)
    if (!vehicle?.rf_id) return refusal('This vehicle has no tag.')
    const { id: vehicle_id, vehicle_no, user_id, rf_id } = vehicle
    const entry = { id: nextId(passages(site)), vehicle_id, vehicle_no, user_id, rf_id }
    passages(site).unshift({ ...entry, status: 1, date_time: timestamp() })
    return success(undefined, 'The entry has been sent to the gate.')
  },

  'GET main/getAllParkingData': parking.list(),
  'GET main/getParkingByFlatno/:unit': parking.list(),
  'GET main/availableparking': ({ query }, site) =>
    success(emptySlots(site).filter(({ user_id }) => !query.user_id || !user_id || user_id === Number(query.user_id))),
  'PUT main/parking': keeping(SLOT_FIELDS, parking.add),
  'POST main/parking/:id': keeping(SLOT_FIELDS, parking.update),
  'POST main/society/:society/addNewParking': parking.add,
  'POST main/society/:society/updateParking': parking.update,
  'POST main/removeunitfromparking/:id': setting(parking.update, { user_id: null, unit_no: '' }),
  'PUT main/society/:society/parking/bulkupdate': ({ body }, site) => {
    for (const slot of slots(site)) if (slot[body.name] === body.old_value) slot[body.name] = body.new_value
    return success(undefined, 'The slots have been updated.')
  },
  'POST main/society/:society/importParkingDetails': sheetImport(),
  'GET main/exportparkingdetails': (_, site) => csvReply(slots(site)),
}
