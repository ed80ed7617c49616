// The records of stock movements: receipts, issues, transfers, returns and adjustments.
import type { Amount } from '@/common/format/money'
import type { Vendor } from '@/vantix/records/asset'
import type { WithUuid } from '@/vantix/records/node'
import type { EmployeeNode } from '@/vantix/records/people'

interface Transaction<Line> {
  /** "YYYY-MM-DD" */
  Date: string
  line_items: Line[]
}

interface WarehouseTransaction<Line> extends Transaction<Line> {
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
  /** The quantity that the order still lacks after this receipt. Null if the line belongs to no order. */
  Pending: number | null
  'Actual Quantity'?: number
  /** The quantity that earlier receipts contained. */
  Received?: number
}

export type Receipt<Line = ReceiptLine> = WarehouseTransaction<Line> & PricedTotals & { Vendor?: string }

export interface Issue extends WarehouseTransaction<PricedLine>, PricedTotals {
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

export interface Return extends WarehouseTransaction<CountedLine & { Returnable: number; Amount: number }> {
  /** The uuid of the issue. */
  Issue: string
  Reason?: string
  'Total Amount': number
}

export type AdjustedLine = CountedLine & { Available: number; Value: number; 'Updated Quantity': number }

export interface Adjustment extends WarehouseTransaction<AdjustedLine> {
  type: 'add' | 'reduce'
  Reason?: string
  'Total Value': number
}

export type StoredTransaction<T> = Omit<T, 'line_items'> &
  WithUuid & { created_at?: string; created_by?: number; 'Sequence No'?: string }

export type StoredLine<Line> = Line & WithUuid & { _ID: number }

export interface ReceiptWithLines {
  receive: StoredTransaction<Receipt> & { 'Receive Code'?: string }
  vendor?: Vendor[]
  item?: StoredLine<ReceiptLine>[]
}

export interface IssueWithLines {
  issue: StoredTransaction<Issue> & { 'Issue Code'?: string }
  employee?: EmployeeNode[]
  item?: StoredLine<PricedLine>[]
}

export type ListedTransaction<T> = StoredTransaction<T> & { line_items?: CountedLine[] }

/** A row of one item's history. */
export type HistoryRow = ReceiptWithLines | IssueWithLines | ListedTransaction<Transfer> | ListedTransaction<Adjustment>

/**
 * A receipt updates `Received` and `Pending` in the line of the purchase order. A return updates `Return` in the line
 * with which the goods were issued.
 */
export type LineItemChange = WithUuid & Partial<Record<'Received' | 'Pending' | 'Return', Amount>>
