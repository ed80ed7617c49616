import { parseJsonList } from '@/common/format/decoded'
import { isSameId } from '@/common/format/lookupMaps'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'

/** A maid, a cook or a driver, as the gate knows them. */
export interface StaffMember {
  id: number
  name?: string | null
  mobile?: string | null
  category?: string | null
  /** 1 for full time. */
  type?: number | string | null
  /** The ids of those who are told when this person comes and goes, as JSON text. */
  notify_to?: string | null
  avg_rating?: string | number | null
  /** The units served, as JSON text. */
  work_location?: string | null
}

const getServedUnits = (staff: StaffMember) => parseJsonList<{ id: string; flat_no?: string }>(staff.work_location)

export const worksForUser = (staff: StaffMember, userId: number) =>
  getServedUnits(staff).some((unit) => isSameId(unit.id, userId))

export const isUserNotified = (staff: StaffMember, userId: number) =>
  parseJsonList<string>(staff.notify_to).some((id) => isSameId(id, userId))

/** As JSON text, the number may stand in quotes. */
function formatRating({ avg_rating }: StaffMember): string {
  const rating = Number(String(avg_rating).replaceAll('"', ''))
  return rating ? `★ ${rating.toFixed(1)}` : ''
}

const getUnitNumbers = (staff: StaffMember) => getServedUnits(staff).flatMap((unit) => unit.flat_no ?? [])

export const STAFF_COLUMNS: Column<StaffMember>[] = [
  { key: 'name', label: LANG.NAME },
  { key: 'category', label: LANG.CATEGORY },
  { key: 'mobile', label: LANG.MOBILE },
  { key: 'type', label: LANG.TYPE, text: ({ type }) => (Number(type) === 1 ? LANG.FULL_TIME : LANG.PART_TIME) },
  { key: 'work_location', label: LANG.UNITS, text: (staff) => getUnitNumbers(staff).join(', ') },
  { key: 'avg_rating', label: LANG.RATING, text: formatRating },
]
