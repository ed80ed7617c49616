import type { Asset } from './asset'
import type { PPMComment } from './comment'
import type { Category, PPMNode, StoredList } from './node'
import type { EmployeeNode } from './people'
import type { PM, PMRow, WorkTerms } from './pm'

/** A task for a technician. For a breakdown, `breakdown` is true. */
export interface WorkOrder extends PPMNode, WorkTerms {
  'Sequence No': string
  Status: string
  status_uuid?: string
  breakdown?: boolean
  'Due Date'?: string
  Type?: string
  Priority?: string
  'Breakdown Hours'?: number
  team_uuid?: string
  /** `completed_at` and `approved_at` are in the local time of the person who completed or approved the work order. */
  completed_at?: string
  closed_by?: number
  /** The work order is approved only if `approved_by` and `approved_at` are both set. */
  approved_by?: number | null
  approved_at?: string | null
  instruction_remark?: string
  flag_delay?: boolean
  flag_delay_reason?: string
  _escalatables?: unknown
  /** The results of the submitted log books, by form id. The service stores them as JSON text. */
  _log_forms_response?: object | string
  /** The history of the work order: JSON text of a list of `HistoryEntry`, oldest first. */
  _uh?: string
  'Log Hour'?: number
  'Log Minute'?: number
  'Log Description'?: string
  _business_cost?: number
  _labour_cost?: number
}

export interface HistoryEntry {
  /** The time of the change, in the local time of the person who made it. */
  t: string
  /** The new status, or "Approved" or "Unapproved". */
  s: string
  u: number
}

export interface WorkOrderRow {
  wo: WorkOrder
  as?: Asset | null
  /** The escalations of the work order: `n` is the name, `c` the number of levels that have been reached. */
  el?: { n: string; c: number }[]
}

export interface WorkOrderWithLinks {
  wo: WorkOrder
  status?: WorkOrderStatus | null
  pm?: PM | null
  asset?: Asset | null
  assigned?: EmployeeNode[]
  parts?: PPMNode[]
  comments?: PPMComment[]
  category?: Category | null
}

/** The work orders of one maintenance plan that are due in a period. */
export interface CalendarRow {
  pm?: PMRow | null
  /**
   * An entry without a "Sequence No" is planned, but its work order doesn't exist yet. `a` is the name of the asset,
   * `l` that of the location.
   */
  workorders: (Partial<WorkOrder> & { a?: string | null; l?: string | null })[]
}

export interface WorkOrderStatus {
  uuid: string
  Name: string
  /** The kind of status. If a work order gets a status of the kind "CLOSED", the person who closed it is recorded. */
  Type: string
  /** The names of the statuses that can follow this one. */
  Allowed?: StoredList<string>
}

export interface StatusCount {
  Status: string
  count: number
}

export interface WorkOrderEscalation {
  e: { Name: string }
  /** The levels that have been reached. `at` is the time in seconds since 1970. */
  el: { _ID: number; Name: string; at: number }[]
  /** All levels of the escalation, in their order. */
  al: { _ID: number; Name: string; level: number }[]
}
