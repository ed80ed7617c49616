import { unitsOf } from '../books/plans'
import type { Loose, Site } from '../core/route'
import { HOUR, nth, stamp, times } from '../core/sample'
import { shareOfLakeview } from '../core/share'

export type Row = Loose & { id: number }

/** Of the 48 slots, 40 are allotted and 30 have a vehicle. */
export const slots = shareOfLakeview((site) =>
  times(48, (n): Row => {
    const unit = n < 40 ? unitsOf(site)[n] : undefined
    const place = {
      level: nth(['Upper Basement', 'Lower Basement'], n),
      slot_location: nth(['North Ramp', 'Lift Lobby', null], n),
    }
    const holder = { user_id: unit?.id ?? null, unit_no: unit?.flat_no ?? '' }
    return { id: n + 1, slot_number: `P-${101 + n}`, cluster: unit?.flat_no?.[0] ?? 'A', ...place, ...holder }
  }),
)

export const vehicles = shareOfLakeview((site) =>
  times(32, (n): Row => {
    const tag = { rf_id: `E200${4100 + n}`, secret_code: `demo${n}`, provider_response: '{"status":"registered"}' }
    return {
      ...{ id: 501 + n, vehicle_no: `MH12${nth(['AB', 'KR', 'TC'], n)}${1200 + n * 37}` },
      ...{ user_id: nth(unitsOf(site), n % 30).id, parking_id: n < 30 ? n + 1 : null },
      ...{ vehicle_type: nth(['4-Wheeler', '4-Wheeler', '2-Wheeler'], n), owner_type: n % 9 === 8 ? null : 'Owner' },
      ...{ is_approved: n % 7 === 3 ? 0 : '1', tag_lock: Number(n % 12 === 5) },
      ...(n % 4 !== 3 && tag),
    }
  }),
)

export const passages = shareOfLakeview((site) =>
  times(60, (n): Row => {
    const { id: vehicle_id, vehicle_no, user_id, rf_id } = nth(vehicles(site), n % 9)
    return { id: n + 1, vehicle_id, vehicle_no, user_id, rf_id, status: n % 2, date_time: stamp(-n * HOUR) }
  }),
)

/** Each vehicle joined with its slot, and then the slots without one. The `id` is the slot's. */
export function vehicleRows(site: Site): Loose[] {
  const parked = vehicles(site).map(({ id, ...vehicle }) => {
    return { id: null, ...slots(site).find((slot) => slot.id === vehicle.parking_id), ...vehicle, vehicle_id: id }
  })
  return [...parked, ...emptySlots(site)]
}

export const emptySlots = (site: Site) =>
  slots(site).filter(({ id }) => vehicles(site).every(({ parking_id }) => parking_id !== id))
