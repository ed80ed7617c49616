import type { Amount } from '@/common/format/money'
import type { WithUuid, PPMNode, StoredList } from './node'

/** A stock item of the site. */
export type Part = PPMNode & { price?: Amount; 'Bar Code'?: string }

/** A part that is used on a work order. The uuid identifies this use, not the stock item. */
export type WorkOrderPart = WithUuid & { Name?: string; qty?: number }

/** An order that exists only within one work order. It has no status, and the purchase app doesn't show it. */
export interface PurchaseOrder extends WithUuid {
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

export type PurchaseOrderItem = WorkOrderPart & { _ID: number; name?: string; price?: Amount; total?: Amount }

/** An invoice also contains the values of the site's custom fields, by field name. */
export interface Invoice extends WithUuid {
  _ID?: number
  'Invoice No'?: string
  Date?: string
  Remarks?: string
  Amount?: Amount
  /** The amount of the tax, not its rate. */
  Tax?: Amount
  'Other Charges'?: Amount
  Total?: Amount
  /** The uuids of the vendor and of the purchase order. An empty text removes the link. */
  Vendor?: string | null
  po_uuid?: string | null
  attachments?: StoredList<string>
  [field: string]: unknown
}

export type ReleasedPo = WithUuid & { name?: string; Title?: string }

export interface InvoiceWithLinks {
  invoice: Invoice
  v?: PPMNode | null
  po?: ReleasedPo | null
  /** The id of the user who created the invoice. */
  cby?: number
}
