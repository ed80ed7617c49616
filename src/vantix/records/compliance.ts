import type { Asset } from './asset'
import type { Category, PPMNode } from './node'
import type { Schedule } from './pm'

/** A certificate, licence or statutory check that falls due. */
export interface Compliance extends PPMNode {
  Status: string
  'Start Date'?: string
  'Due Date'?: string
  _auto_status_open?: number | string
  /** The master compliance that it was issued from. */
  master_compliance_uuid?: string
  category_uuid?: string
  asset_uuid?: string
}

export interface ComplianceAttribute extends PPMNode {
  cmp_uuid: string
}

export interface ComplianceRow {
  compliance: Compliance
  as?: Asset | null
  category?: Category | null
}

export interface ComplianceBundle {
  compliance: Compliance
  asset?: Asset | null
  category?: Category | null
  schedules?: Schedule[]
  attribute?: ComplianceAttribute[]
}

/** Issues compliance items, of which one is current. */
export interface MasterCompliance extends PPMNode {
  category_uuid?: string
  asset_uuid?: string
}
