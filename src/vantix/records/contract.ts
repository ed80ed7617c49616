import type { Asset, Vendor } from './asset'
import type { Category, PPMNode } from './node'

/** An annual maintenance contract, which the service calls an AMC. */
export interface Contract extends PPMNode {
  Status: string
  Type?: string
  /** The vendor's name. */
  Vendor?: string
  /** The asset's name. */
  Asset?: string
  From?: string
  /** The last day of the contract. */
  To?: string
  /**
   * If true, the service sets the status: "OPEN" some time before the last day (see `LEAD_TIMES`), and "EXPIRED" on the
   * last day.
   */
  _auto_status?: boolean
  _auto_status_open?: number | string
  asset_uuid?: string
  vendor_uuid?: string
}

export interface ContractRow {
  amc: Contract
  as?: Asset | null
}

export interface ContractWithLinks {
  amc: Contract
  asset?: Asset | null
  category?: Category | null
  vendor?: Vendor | null
}
