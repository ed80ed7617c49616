import type { StaffMember } from '@/common/complaints/complaintRecord'
import { parseJsonObject, parseJsonList } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import type { Role } from '@/common/session/sessionRecord'
import { createLookUp } from '@/common/society/LookUpList'
import type { Flag } from '@/common/society/records'

/** A row of the staff list. An update must send the complete record. */
export interface Staff extends StaffMember {
  id: number
  email?: string | null
  /** The role's id. */
  group_id?: number | null
  /** The supervisor's `id`. */
  report_to?: number | null
  join_date?: string | null
  left_date?: string | null
  slot_start?: string | null
  slot_end?: string | null
  banned?: Flag
}

const createLoader = (path: string) => () => DataService.getRequest(path)

export const employmentStatuses = createLookUp('empStatus', createLoader('constant/empstatus'))
export const allStaff = createLookUp<Staff>('staffRegister', createLoader('getAllStaff'))
export const roles = createLookUp<{ id: number; name: Role; designation_name?: string }>(
  'staffRoles',
  createLoader('getRoles'),
  {
    getLabel: ({ name, designation_name }) => designation_name || name,
  },
)

/** The names of the clusters and towers in which the staff member works. */
export const getWorkplaces = (staff?: Staff) =>
  parseJsonList(parseJsonObject<{ cluster?: string[] }>(staff?.custom)?.cluster)
