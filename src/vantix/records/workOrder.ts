import type { Asset } from './asset'
import type { PPMComment } from './comment'
import type { Category, PPMNode, StoredList } from './node'
import type { EmployeeNode } from './people'
import type { PM, PMRow, WorkTerms } from './pm'

/** A job to be done. A breakdown is one too, with its flag set. */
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
  /** This and `approved_at` are in the writer's local time. */
  completed_at?: string
  closed_by?: number
  /** Approved only when both are set. */
  approved_by?: number | null
  approved_at?: string | null
  instruction_remark?: string
  flag_delay?: boolean
  flag_delay_reason?: string
  _escalatables?: unknown
  /** By form id, the outcome of each log book's submission. Stored as JSON text. */
  _log_forms_response?: object | string
  /** JSON text of a list of `HistoryEntry`, oldest first. */
  _uh?: string
  'Log Hour'?: number
  'Log Minute'?: number
  'Log Description'?: string
  _business_cost?: number
  _labour_cost?: number
}

export interface HistoryEntry {
  /** The writer's local time. */
  t: string
  /** The new status, or "Approved" or "Unapproved". */
  s: string
  u: number
}

export interface WorkOrderRow {
  wo: WorkOrder
  as?: Asset | null
  /** Escalations: the name of each, and how many of its levels are reached. */
  el?: { n: string; c: number }[]
}

export interface WorkOrderBundle {
  wo: WorkOrder
  status?: WorkOrderStatus | null
  pm?: PM | null
  asset?: Asset | null
  assigned?: EmployeeNode[]
  parts?: PPMNode[]
  comments?: PPMComment[]
  category?: Category | null
}

/** The work orders that fall due from one PM. */
export interface CalendarRow {
  pm?: PMRow | null
  /** One without a "Sequence No" is due but not yet created. `a` and `l` name its asset and location. */
  workorders: (Partial<WorkOrder> & { a?: string | null; l?: string | null })[]
}

export interface WorkOrderStatus {
  uuid: string
  Name: string
  /** A move to a status of type "CLOSED" records who closed the work order. */
  Type: string
  /** The statuses that may follow this one. */
  Allowed?: StoredList<string>
}

export interface StatusCount {
  Status: string
  count: number
}

export interface WorkOrderEscalation {
  e: { Name: string }
  /** The levels reached, `at` in seconds since 1970. */
  el: { _ID: number; Name: string; at: number }[]
  /** All levels of the matrix, in order. */
  al: { _ID: number; Name: string; level: number }[]
}
