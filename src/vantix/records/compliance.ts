import type { Asset } from './asset'
import type { Category, PPMNode } from './node'
import type { Schedule } from './pm'

/** A certificate, licence or statutory check that falls due. */
export interface Compliance extends PPMNode {
  Status: string
  'Start Date'?: string
  from_date?: string
  'Due Date'?: string
  _auto_status_open?: number | string
  master_compliance_uuid?: string
  category_uuid?: string
  asset_uuid?: string
}

/** The complete checklist of one compliance item. */
export interface ComplianceAttribute {
  uuid: string
  cmp_uuid: string
  /** `attribute` is the checklist as JSON text. `score` is JSON text too: the number of entries with each answer. */
  attribute?: string
  score?: string
  total?: number
}

export interface ComplianceRow {
  compliance: Compliance
  as?: Asset | null
  category?: Category | null
}

export interface ComplianceWithLinks {
  compliance: Compliance
  asset?: Asset | null
  category?: Category | null
  schedules?: Schedule[]
  attribute?: ComplianceAttribute | null
}

/** A series of compliance items. Each renewal adds an item, and only one item is current. */
export interface MasterCompliance extends PPMNode {
  active?: boolean
  _auto_status_open?: number | string
  category_uuid?: string
  asset_uuid?: string
}

export interface MasterRow {
  uuid: string
  Name: string
  asset_name?: string | null
  category?: string | null
}
