import type { Area, Nature, StaffMember, SubNature } from '@/common/complaints/complaintRecord'
import type { User } from '../accounts/people'

const [PLUMBING, ELECTRICAL, CARPENTRY, HOUSEKEEPING, LIFTS] = [201, 202, 203, 204, 205]

export const NATURES: Nature[] = [
  { id: PLUMBING, name: 'Plumbing' },
  { id: ELECTRICAL, name: 'Electrical' },
  { id: CARPENTRY, name: 'Carpentry' },
  { id: HOUSEKEEPING, name: 'Housekeeping' },
  { id: LIFTS, name: 'Lifts' },
  {
    id: 206,
    name: 'Internet',
    unhandled: 1,
    remarks: 'The society does not run the internet. Please call your provider.',
  },
  { id: 207, name: 'Others' },
]

const SUB_NATURE_NAMES: [nature: number, names: string[]][] = [
  [PLUMBING, ['Leaking tap', 'Blocked drain', 'Low pressure']],
  [ELECTRICAL, ['No power', 'Lights', 'Switch or socket']],
  [CARPENTRY, ['Door', 'Window']],
  [HOUSEKEEPING, ['Cleaning', 'Pests']],
  [LIFTS, ['Not working', 'Noise']],
]

export const SUB_NATURES: SubNature[] = [
  ...SUB_NATURE_NAMES.flatMap(([nature, names]) => names.map((name) => ({ name, complaint_category_id: nature }))),
  {
    name: 'Home appliance',
    complaint_category_id: ELECTRICAL,
    unhandled: 1,
    remarks: "Appliances are repaired by their maker's service.",
  },
].map((subNature, n) => ({ id: 301 + n, ...subNature }))

export const CUSTOM_AREAS: Area[] = [
  { id: 141, name: 'Private Terrace', type: 'customarea' },
  { id: 142, name: 'Store Room', type: 'customarea' },
]

export const STAFF_TYPES = ['Plumber', 'Electrician', 'Carpenter', 'Housekeeper', 'Lift Mechanic'].map((name, n) => ({
  id: n + 1,
  name,
}))

/** The nature of complaints that each staff member handles, by user id. */
export const NATURE_BY_STAFF_ID: Record<number, number> = {
  2: PLUMBING,
  3: PLUMBING,
  11: PLUMBING,
  12: ELECTRICAL,
  13: HOUSEKEEPING,
  14: CARPENTRY,
  15: LIFTS,
  16: ELECTRICAL,
}

export function toStaffRecord({ id, name, role, phone_no, on_duty = 'EMPLOYED' }: User): StaffMember {
  const nature = NATURE_BY_STAFF_ID[id]
  const natureFields = nature && { complaint_category: nature, staff_type: nature - 200 }
  return { user_id: id, name, group_name: role, phone_no, on_duty, ...natureFields }
}
