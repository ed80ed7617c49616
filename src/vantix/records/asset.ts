import type { Amount } from '@/common/format/money'
import type { Location } from './location'
import type { Category, PPMNode, QrAccess } from './node'
import type { PPMField } from './form'

export interface Asset extends PPMNode, QrAccess {
  'Sequence No': string
  'Display Image'?: string
  /** The uuids of its category, its location and its parent asset. */
  Category?: string
  location?: string
  asset_uuid?: string
  _track_uptime?: boolean
  _track_uptime_hrs?: number
  /** Ids of its log books. */
  _log_forms?: number[] | null
  /** Sent with an update: the fields that it changes. */
  _fields?: PPMField[]
  flag_deleted?: boolean
}

export interface AssetRow {
  asset: Asset
  location?: Location | null
  category?: Category | null
  _children?: Asset[]
}

/** The short form of an asset or a service, for pickers and labels. */
export interface AssetDisplay {
  _ID?: number
  uuid: string
  Name: string
  /** Its number. Lists call it `seq`, the search by a text "Sequence No". */
  seq?: string
  'Sequence No'?: string
  /** The names of its location and its category. */
  loc?: string
  cat?: string
  log?: unknown
  d_logs?: unknown
}

/** "Lift A [14]", since several assets may share a name. */
export function getAssetLabel({ Name, seq, 'Sequence No': number = seq }: AssetDisplay): string {
  return number ? `${Name} [${number}]` : Name
}

/** What the service makes of an asset's run-time readings: a ratio, litres, units and hours. */
export type Efficiency = Partial<Record<'efficiency' | 'consumed' | 'produced' | 'duration', number | string | null>>

export interface LifeCycle {
  uuid: string
  asset_uuid: string
  /** JSON text. */
  depreciation: string
}

/** The work orders and breakdowns of an asset: their counts and hours, and the breakdowns' business and labour costs. */
export type WorkAnalysis = Partial<
  Record<'total_wos' | 'total_log_time' | 'total_brks' | 'brks_total_log_time' | 'bc' | 'lc', Amount>
>

export interface Vendor extends PPMNode {
  Email?: string
  'Display Image'?: string
}
