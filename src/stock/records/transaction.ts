// The movements of stock, as they are sent and read back.
import type { Amount } from '@/common/format/money'
import type { Vendor } from '@/vantix/records/asset'
import type { ByUuid } from '@/vantix/records/node'
import type { EmployeeNode } from '@/vantix/records/people'

interface Transaction<Line> {
  /** "YYYY-MM-DD" */
  Date: string
  line_items: Line[]
}

interface AtWarehouse<Line> extends Transaction<Line> {
  warehouse_id: string
  'Total Item': number
  'Total Quantity': number
}

/** A line of a receipt or an issue. */
export interface PricedLine {
  item_uuid: string
  /** The same as `item_uuid`. On a receipt it is only set for a line of a purchase order. */
  item_id?: string
  Name: string
  Quantity: number
  Price: number
  /** A tax's uuid, or 0 for none. */
  Tax: string | 0
  /** Before tax. */
  'Total Price': number
  /** With tax. */
  Amount: number
  Return: number
}

export interface PricedTotals {
  'Total Item': number
  'Total Quantity': number
  'Total Price': number
  'Total Tax': string
  'Total Amount': number
}

export interface ReceiptLine extends PricedLine {
  /** What the order still waits for after this receipt; null on a line that is not an order's. */
  Pending: number | null
  'Actual Quantity'?: number
  /** By earlier receipts. */
  Received?: number
}

export type Receipt<Line = ReceiptLine> = AtWarehouse<Line> & PricedTotals & { Vendor?: string }

export interface Issue extends AtWarehouse<PricedLine>, PricedTotals {
  user_id?: number
  _issue_to_item?: boolean
  _issue_to_item_uuid?: string
}

interface CountedLine {
  _ID: number
  item_id: string
  item_uuid: string
  Name: string
  Quantity: number
}

export interface Transfer extends Transaction<CountedLine & { sourceStock?: number; destinationStock?: number }> {
  source: string
  destination: string
  Reason?: string
}

export interface Return extends AtWarehouse<CountedLine & { Returnable: number; Amount: number }> {
  /** The uuid of the issue. */
  Issue: string
  Reason?: string
  'Total Amount': number
}

export type AdjustedLine = CountedLine & { Available: number; Value: number; 'Updated Quantity': number }

export interface Adjustment extends AtWarehouse<AdjustedLine> {
  type: 'add' | 'reduce'
  Reason?: string
  'Total Value': number
}

/** The head of a transaction once the service has it. */
export type Stored<T> = Omit<T, 'line_items'> &
  ByUuid & { created_at?: string; created_by?: number; 'Sequence No'?: string }

export type StoredLine<Line> = Line & ByUuid & { _ID: number }

export interface ReceiptBundle {
  receive: Stored<Receipt> & { 'Receive Code'?: string }
  vendor?: Vendor[]
  item?: StoredLine<ReceiptLine>[]
}

export interface IssueBundle {
  issue: Stored<Issue> & { 'Issue Code'?: string }
  employee?: EmployeeNode[]
  item?: StoredLine<PricedLine>[]
}

/** A listed transaction, which may bring its lines. */
export type Listed<T> = Stored<T> & { line_items?: CountedLine[] }

/** A row of one item's history. */
export type HistoryRow = ReceiptBundle | IssueBundle | Listed<Transfer> | Listed<Adjustment>

/** What receipts change on the line of an order, and returns on that of an issue. */
export type LineChange = ByUuid & Partial<Record<'Received' | 'Pending' | 'Return', Amount>>
