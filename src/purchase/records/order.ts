import type { Amount } from '@/common/format/money'
import type { Vendor } from '@/vantix/records/asset'
import type { ByUuid } from '@/vantix/records/node'

export interface PurchaseOrder extends ByUuid {
  Title?: string
  'Sequence No'?: string
}

export interface OrderLine extends ByUuid {
  /** The item's uuid, under either name. */
  item_id?: string
  item_uuid?: string
  Name?: string
  Quantity: Amount
  Price?: Amount
  /** Written by the receipts against the order. */
  Received?: Amount
  Pending?: Amount
}

export interface ReleasedOrder {
  order?: PurchaseOrder
  vendor?: Vendor[]
  items?: OrderLine[]
}
