import type { Asset } from './asset'
import type { Category, PPMNode, StoredList } from './node'

/** What a PM hands down to each work order that is made from it. */
export interface WorkTerms {
  /** User ids. */
  Assigned?: StoredList<number>
  /** The `_ID`s of teams. */
  AssignedTeam?: StoredList<number>
  asset_uuid?: string
  wo_restriction?: boolean
  /** Hours after the work order's creation from which its instructions are locked. */
  wo_restriction_time?: number
  /** Ids of the log books to fill before completion. */
  _log_forms?: number[] | null
}

/** A planned-maintenance template, from which its schedules make work orders. */
export interface PM extends PPMNode, WorkTerms {
  category_uuid?: string
  enable_alert?: boolean
  /** Hours before (negative) or after the due time, as text. */
  alert_prepost?: string
  /** Separated by commas. */
  alert_emails?: string
}

export interface PMRow {
  pm: PM
  asset?: Asset | null
  category?: Category | null
  schedules?: Schedule[]
  count_ins?: number
  count_wos?: number
}

/** With the names of its asset, of that asset's location and of its category. */
export interface PMDisplay extends PM {
  ass?: string
  loc?: string
  cat?: string
}

export interface Schedule {
  uuid: string
  /** The owner: a PM or a compliance item. */
  pm_uuid: string
  cron: string
  active: boolean
  name?: string
  /** The label that a person gave it. */
  Name?: string
  created_by?: number
  created_at?: string
  updated_at?: string
}
