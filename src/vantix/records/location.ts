import type { PPMNode, QrAccess } from './node'

export interface Location extends PPMNode, QrAccess {
  Address?: string
  /** The uuid of the surrounding location. */
  parent?: string
}

export interface LocationRow {
  location: Location
  assets_count?: number
}
