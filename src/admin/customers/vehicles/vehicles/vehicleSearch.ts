import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { toChoices } from '@/common/ui/inputs/selection'
import { getUnitLevelChoices } from '@/common/ui/inputs/unitChoice'
import type { Search, SearchInput, SearchKind } from '@/common/ui/search/searchKinds'
import type { VehicleRow } from './vehicleRecord'

/** "free" lists the free parking slots, not vehicles. */
export type VehicleList = 'all' | 'pending' | 'free' | Search

const FILTER_CHOICES = [
  { value: 'approved', label: LANG.APPROVED, query: { is_approved: 1 } },
  { value: 'not_approved', label: LANG.PENDING_FOR_APPROVAL, query: { is_approved: 2 } },
  { value: 'registered', label: LANG.TAG_IS_REGISTERED, query: { is_registered: 1 } },
  { value: 'lock', label: LANG.TAG_IS_LOCKED, query: { tag_lock: 1 } },
  { value: 'not_lock', label: LANG.TAG_IS_NOT_LOCKED, query: { tag_lock: 2 } },
]

export function createSearchKinds(rows: readonly VehicleRow[]): SearchKind[] {
  const getNumberChoices = (field: 'vehicle_no' | 'slot_number') =>
    toChoices([...new Set(rows.flatMap((row) => (row[field] ? String(row[field]) : [])))])
  const filterInput: SearchInput = {
    type: 'choice',
    label: LANG.FILTER,
    placeholder: LANG.ALL,
    choices: FILTER_CHOICES,
  }
  return [
    { kind: 'unit', label: LANG.UNIT, choices: getUnitLevelChoices('unit') },
    { kind: 'tower', label: LANG.TOWER, choices: getUnitLevelChoices('tower') },
    { kind: 'cluster', label: LANG.CLUSTER, choices: getUnitLevelChoices('cluster') },
    { kind: 'vehicle_no', label: LANG.VEHICLE_NO, choices: getNumberChoices('vehicle_no') },
    { kind: 'slot_no', label: LANG.SLOT_NO, choices: getNumberChoices('slot_number') },
  ].map(({ choices, ...kind }) => ({ ...kind, inputs: [{ type: 'text', name: 'name', choices }, filterInput] }))
}

export const isSearchForAll = ({ kind, values: [name] }: Search) =>
  !name || (name === 'ALL' && ['tower', 'cluster'].includes(kind))

export function requestVehicles({ kind, values: [name, filter] }: Search) {
  const path = ['vehicle_no', 'slot_no'].includes(kind) ? 'getParkingVehicleByVehicleNo' : 'getParkingVehicleForTower'
  const query = FILTER_CHOICES.find(({ value }) => value === filter)?.query
  return DataService.getRequest(path, { name, type: kind, ...query })
}

/**
 * Only the list of all vehicles has pages. For the other lists, `count` is the number of rows, so there is no next
 * page.
 */
export async function loadVehicles(list: VehicleList, page_no: number, per_page: number): Promise<unknown> {
  if (list === 'all') return DataService.getRequest('getAllVehicleParking', { per_page, page_no })
  const reply = await (typeof list === 'object'
    ? requestVehicles(list)
    : DataService.getRequest(list === 'pending' ? 'vehicleforapproval' : 'availableparking'))
  if (!containsList(reply)) return reply
  const { rows } = parseListReply(reply)
  return { data: rows, count: rows.length }
}
