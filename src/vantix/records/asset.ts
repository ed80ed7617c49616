import type { Amount } from '@/common/format/money'
import type { Location } from './location'
import type { Category, PPMNode, QrAccess } from './node'
import type { PPMField } from './form'

export interface Asset extends PPMNode, QrAccess {
  'Sequence No': string
  'Display Image'?: string
  /** `Category`, `location` and `asset_uuid` are the uuids of the asset's category, location and parent asset. */
  Category?: string
  location?: string
  asset_uuid?: string
  _track_uptime?: boolean
  _track_uptime_hrs?: number
  /** The ids of the asset's log books. */
  _log_forms?: number[] | null
  /** Only sent with an update: the form fields that were changed. */
  _fields?: PPMField[]
  flag_deleted?: boolean
}

export interface AssetRow {
  asset: Asset
  location?: Location | null
  category?: Category | null
  _children?: Asset[]
}

/** An asset with few fields, for choices and labels. */
export interface AssetSummary {
  _ID?: number
  uuid: string
  Name: string
  /** The number of the asset. Lists contain it as `seq`, the results of a text search as "Sequence No". */
  seq?: string
  'Sequence No'?: string
  /** The names of the location (`loc`) and of the category (`cat`). */
  loc?: string
  cat?: string
  log?: unknown
  d_logs?: unknown
}

/** Returns the name and the number, as in "Lift A [14]", because several assets may have the same name. */
export function getAssetLabel({ Name, seq, 'Sequence No': number = seq }: AssetSummary): string {
  return number ? `${Name} [${number}]` : Name
}

/**
 * Calculated from the periods in which a machine was running: `consumed` fuel in litres, `produced` meter units and
 * `duration` in hours.
 */
export type Efficiency = Partial<Record<'efficiency' | 'consumed' | 'produced' | 'duration', number | string | null>>

export interface LifeCycle {
  uuid: string
  asset_uuid: string
  /** JSON text. */
  depreciation: string
}

/** The number and hours of work orders and breakdowns. `bc` and `lc`: business and labour costs of the breakdowns. */
export type WorkAnalysis = Partial<
  Record<'total_wos' | 'total_log_time' | 'total_brks' | 'brks_total_log_time' | 'bc' | 'lc', Amount>
>

export interface Vendor extends PPMNode {
  Email?: string
  'Display Image'?: string
}
