import type { PPMNode } from './node'

export interface Warehouse extends PPMNode {
  Address?: string
  Active?: boolean
}

export interface ItemDisplay {
  _ID: number
  /** The item's name. */
  n: string
}
