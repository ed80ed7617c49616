import type { Vendor } from '@/vantix/records/asset'
import type { NewDocument, StoredHead, StoredLine } from './document'

export interface NewOrder extends NewDocument {
  /** `Discount` (in per cent) and `Tax` (a uuid) are for information only. The amounts use the values of each line. */
  Discount?: number
  Tax?: string
  /** The reason for a date in the past. Such an order counts as a stock correction. */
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
