import { parseJsonList } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'

/** A person who works in households, such as a maid, cook or driver. */
export interface StaffMember {
  id: number
  name?: string | null
  mobile?: string | null
  category?: string | null
  /** 1 means full time. Any other value means part time. */
  type?: number | string | null
  /** The ids of the users who are notified when this person enters or leaves, as JSON text. */
  notify_to?: string | null
  avg_rating?: string | number | null
  /** The units where this person works, as JSON text. */
  work_location?: string | null
}

const getServedUnits = (staff: StaffMember) => parseJsonList<{ id: string; flat_no?: string }>(staff.work_location)

export const worksForUser = (staff: StaffMember, userId: number) =>
  getServedUnits(staff).some((unit) => isSameId(unit.id, userId))

export const isUserNotified = (staff: StaffMember, userId: number) =>
  parseJsonList<string>(staff.notify_to).some((id) => isSameId(id, userId))

/** The service may send the average with quotation marks around it. */
function formatAverageRating({ avg_rating }: StaffMember): string {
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
  { key: 'avg_rating', label: LANG.RATING, text: formatAverageRating },
]
