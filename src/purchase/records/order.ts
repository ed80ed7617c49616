import type { Vendor } from '@/vantix/records/asset'
import type { NewDocument, StoredHead, StoredLine } from './document'

export interface NewOrder extends NewDocument {
  /** In per cent, and the uuid of a tax. Both are only recorded: the lines have their own. */
  Discount?: number
  Tax?: string
  /** Why the order is dated back. */
  'Stock Correction'?: string
  _stock_correction?: true
}

export interface OrderLine extends StoredLine {
  /** Some lines have this in place of `item_id`. */
  item_uuid?: string
}

export interface ReleasedOrder {
  order?: StoredHead
  vendor?: Vendor[]
  items?: OrderLine[]
}
