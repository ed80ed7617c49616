// The records that purchase requests and purchase orders share.
import { formatDate, toDate, type DateValue } from '@/common/format/dates'
import type { Amount } from '@/common/format/money'
import type { Vendor } from '@/vantix/records/asset'
import type { WithUuid } from '@/vantix/records/node'

export type Status = 'NEW' | 'APPROVED' | 'REJECTED' | 'RELEASED' | 'CANCELLED'

export interface PurchaseLine {
  /** `_ID`, `item_id` and `Name` belong to the item that is bought, not to this line. */
  _ID?: number
  item_id?: string
  Name?: string
  Quantity: Amount
  Price?: Amount
  Amount?: Amount
  Priority?: string
  Remarks?: string
  /**
   * The following are only on orders. `Tax` is the uuid of a tax, and `Discount` is in per cent. Stock receipts update
   * `Received` and `Pending`.
   */
  Tax?: string
  Discount?: Amount
  Received?: Amount
  Pending?: Amount
}

export type StoredLine = PurchaseLine & WithUuid

export interface HistoryEntry {
  created_at: string
  created_by: number
  type: 'CREATED' | 'UPDATED'
  property: string
  from?: Status
  to: Status | 'CREATED'
  comment?: string
  attachment?: string
}

export interface PurchaseComment {
  created_at: string
  commented_by: number
  Comment?: string
  /** The address of a file. It is sent as `Attachment`, but the service may return it under either name. */
  Attachment?: string
  attachment?: string
}

/** A request or an order without its lines. */
interface DocumentHead {
  'Sequence No'?: string
  Title?: string
  Date?: string
  /**
   * The expected day of delivery. A purchase request has a timestamp in "Expected Delivery" and "YYYY-MM-DD" in
   * "Expected Date". A purchase order has only "Expected Date", which is then a timestamp.
   */
  'Expected Delivery'?: string
  'Expected Date'?: string
  /** The vendor's uuid. */
  Vendor?: string
  'Requested By'?: string
  requested_user?: number | string
  'Related To'?: string
  Description?: string
  'Total Item'?: number
  'Total Quantity'?: number
  'Total Amount'?: string
  Status?: Status
  created_by?: number
  /** The number of the request that the order was made from. Only orders have this and `Billed`. */
  Reference?: string
  Billed?: string
}

export type StoredHead = DocumentHead & WithUuid

export type NewDocument = DocumentHead & { line_items: PurchaseLine[]; history: HistoryEntry[] }

/** A row of a list that is loaded page by page. `request` or `order` contains the document itself. */
export interface PagedListRow {
  request?: StoredHead
  order?: StoredHead
  vendor?: Vendor
  requested_user?: { user_id: number }
  status?: { Status: Status }
  items?: StoredLine[]
  /** In `history` and `comment`, the newest entry is the first. */
  history?: HistoryEntry[]
  comment?: PurchaseComment[]
}

/** A row of a list that the service has filtered by status. It has no lines, history or comments. */
export interface StatusListRow extends Pick<PagedListRow, 'request' | 'order'> {
  vendor?: Vendor[]
  employee?: { user_id: number }[]
}

export const formatIsoDay = (date: DateValue) => formatDate(date, 'YYYY-MM-DD')

export const localMidnightToIso = (day: string) => toDate(day)?.toISOString()
