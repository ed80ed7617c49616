// Complaints and their related records, with the field names of the main API. Technicians know complaints as service
// requests.
import type { Flag } from '../society/records'

type Decimal = number | string | null

/** Updates send the whole record back, including the fields that are not named here. */
export interface Complaint {
  id: number
  /** Search replies repeat the id in this field. */
  complaint_id?: number
  com_no: string
  /** A built-in status or one that the society added. */
  status: string
  /** The id of the complaint type (`Nature`). */
  complaint_type: number
  sub_category?: string | null
  sub_category_id?: number | null
  description?: string | null
  severity?: string | null

  /** What the complaint is about: a unit (`flat_no`), a common area (its id) or a maintenance object (`resource`). */
  flat_no?: string | null
  display_unit_no?: string | null
  constant_society_id?: number | null
  resource?: { Name?: string } | null

  /** When the resident wants a visit, for example "2026-03-05" and "10:30 AM to 12:30 PM". */
  probable_date?: string | null
  probable_time?: string | null
  schedule_date?: string | null
  staff_id?: number | null
  staff_name?: string | null
  /** When the staff member visits, for example "05-Mar-2026" and "05-Mar-2026 10:30". */
  attendDate?: string | null
  attendTime?: string | null

  /** The person who changes the status can enter the remarks, the charge and the hours of work. */
  remarks?: string | null
  amount?: Decimal
  tax?: Decimal
  /** Hours. */
  spent_time?: Decimal
  /** The number of days in which the complaint should be resolved. */
  sla?: number | null
  rating?: number | string | null
  /** The resident's feedback, despite the name of the field. */
  staff_remarks?: string | null
  /** Use `getPictureAddress` to show the picture. */
  img_src?: string | null
  comment_count?: number
  /** Further details as JSON text. */
  data?: unknown

  /** Whether closing needs the resident's one-time code in `otp`. `force_update` closes the complaint without one. */
  ask_otp?: Flag
  otp?: string
  force_update?: true

  created_at: string
  updated_at?: string | null
  created_by?: number | string | null
  updated_by?: number | string | null
}

export interface ComplaintComment {
  id: number
  /** The author. */
  name: string
  created_by: number
  created_at: string
  remarks: string
  img_src?: string | null
}

export interface Nature {
  id: number
  name: string
  /** The society doesn't handle complaints of this type. `remarks` says whom to contact instead. */
  unhandled?: Flag
  remarks?: string | null
}

export interface SubNature extends Nature {
  complaint_category_id: number
}

/** A common area of the whole society, or a custom area that belongs to certain units. */
export interface Area {
  id: number
  name: string
  type: 'commonarea' | 'customarea'
  /** The names of the area's clusters, as JSON text. */
  associated_with?: string | null
}

export interface StatusCount {
  status: string
  count: number
  count_today?: number | null
}

export interface StaffMember {
  user_id: number
  name: string
  group_name: string
  phone_no?: string | null
  /** A staff type's id. */
  staff_type?: number | null
  /** The id of the complaint type (`Nature`) that this person handles. */
  complaint_category?: number | null
  on_duty?: string
  /** JSON text. Its `cluster` lists the clusters in which this person works. */
  custom?: string | null
}
