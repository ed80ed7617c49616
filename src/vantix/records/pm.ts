import type { Asset } from './asset'
import type { Location } from './location'
import type { Category, PPMNode } from './node'
import type { WorkOrder, WorkTerms } from './workOrder'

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

export interface CalendarRow {
  pm?: PMRow | null
  /** One without a "Sequence No" is due but not yet created. */
  workorders: (Partial<WorkOrder> & { a?: Asset | null; l?: Location | null })[]
}
