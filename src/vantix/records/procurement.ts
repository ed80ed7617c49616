// What work orders use and order, and what vendors bill.
import type { Amount } from '@/common/format/money'
import type { ByUuid, PPMNode, StoredList } from './node'

/** A stock item of the site. */
export type Part = PPMNode & { price?: Amount }

/** A part on a work order. The uuid is that of the link, not of the item. */
export type WoPart = ByUuid & { Name?: string; qty?: number }

/** A working document of one work order: it has no status, and the purchase app does not know it. */
export interface WoOrder extends ByUuid {
  _ID: number
  po_date?: string
  exp_del_date?: string
  contact_no?: number
  email?: string
  note_to_vendor?: string
  bill_to?: string
  ship_to?: string
  comment?: string
}

export type WoOrderItem = WoPart & { _ID: number; name?: string; price?: Amount; total?: Amount }

/** Besides these keys it holds the fields of the invoice form. */
export interface Invoice extends ByUuid {
  _ID?: number
  'Invoice No'?: string
  Date?: string
  Remarks?: string
  Amount?: Amount
  /** An amount, not a rate. */
  Tax?: Amount
  'Other Charges'?: Amount
  Total?: Amount
  /** Uuids; the empty text unlinks. The order is one of the purchase app's. */
  Vendor?: string | null
  po_uuid?: string | null
  attachments?: StoredList<string>
  [field: string]: unknown
}

export type ReleasedPo = ByUuid & { name?: string; Title?: string }

export interface InvoiceBundle {
  invoice: Invoice
  v?: PPMNode | null
  po?: ReleasedPo | null
  /** The creator's id. */
  cby?: number
}
