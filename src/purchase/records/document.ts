// What requests and orders have in common.
import { formatDate, toDate, type DateValue } from '@/common/format/dates'
import type { Amount } from '@/common/format/money'
import type { Vendor } from '@/vantix/records/asset'
import type { ByUuid } from '@/vantix/records/node'

export type Status = 'NEW' | 'APPROVED' | 'REJECTED' | 'RELEASED' | 'CANCELLED'

export interface PurchaseLine {
  /** This, `item_id` and `Name` are the item's. */
  _ID?: number
  item_id?: string
  Name?: string
  Quantity: Amount
  Price?: Amount
  Amount?: Amount
  Priority?: string
  Remarks?: string
  /** Only on orders: the uuid of a tax, a discount in per cent, and what the receipts against the order wrote. */
  Tax?: string
  Discount?: Amount
  Received?: Amount
  Pending?: Amount
}

export type StoredLine = PurchaseLine & ByUuid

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
  /** Sent under the first name, and read back under either. */
  Attachment?: string
  attachment?: string
}

/** A request or an order without its lines. */
interface DocumentHead {
  'Sequence No'?: string
  Title?: string
  Date?: string
  /** A request has the day twice: here as a moment, and plain in "Expected Date". An order has the moment there. */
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
  /** Only on orders. The reference is the number of the request that it was made from. */
  Reference?: string
  Billed?: string
}

export type StoredHead = DocumentHead & ByUuid

export type NewDocument = DocumentHead & { line_items: PurchaseLine[]; history: HistoryEntry[] }

/** A row of a paged list. The head stands under `request` or `order`. */
export interface PagedListRow {
  request?: StoredHead
  order?: StoredHead
  vendor?: Vendor
  requested_user?: { user_id: number }
  status?: { Status: Status }
  items?: StoredLine[]
  /** Both newest first. */
  history?: HistoryEntry[]
  comment?: PurchaseComment[]
}

/** A row of a list by status, which brings no lines, history or comments. */
export interface StatusListRow extends Pick<PagedListRow, 'request' | 'order'> {
  vendor?: Vendor[]
  employee?: { user_id: number }[]
}

export const formatIsoDay = (date: DateValue) => formatDate(date, 'YYYY-MM-DD')

/** The local midnight that begins a day, in UTC. */
export const localMidnightToIso = (day: string) => toDate(day)?.toISOString()
