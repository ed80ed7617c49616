import { parseAmount, type Amount } from '@/common/format/money'
import type { ByUuid, Category, PPMNode, StoredList } from '@/vantix/records/node'
import type { Batch, Tax, Unit } from '@/vantix/records/stock'

/** Besides these keys an item holds the custom fields of the site's item form. */
export interface Item extends PPMNode {
  /** The uuids of a category, a measuring unit and a tax. */
  Category?: string
  Unit?: string
  Tax?: string
  'HSN Code'?: number | string
  'Location/Bin'?: string
  'Bar Code'?: string
  'Qr Code'?: string
  'Sales Price'?: Amount
  'Purchase Price'?: Amount
  /** Addresses; the first is the one shown. */
  'Item Image'?: StoredList<string>
}

/** What a warehouse holds of an item, and should hold. */
export interface StockLevels {
  /** The warehouse's uuid. */
  warehouse: string
  Stock: Amount
  'Initial Stock'?: Amount
  'Initial Cost'?: Amount
  'Min Stock'?: Amount
  'Max Stock'?: Amount
  'Reorder Level'?: Amount
}

export type StockRecord = StockLevels & ByUuid

/** With one `inv` for each active warehouse. */
export type NewItem = Partial<Item> & { inv?: StockLevels[]; batch?: Batch[] }

/** An item as the lists have it. Only the first of each array counts; in a warehouse's list, `stock` is its own. */
export interface ItemEntry {
  item: Item
  stock?: StockRecord[] | null
  category?: Category[]
  unit?: Unit[]
  tax?: Tax[]
}

/** How many items are in each state. */
export type Availability = Record<'available' | 'max_stock' | 'under_threshold' | 'out_of_stock', Amount>

export const findStockRecord = ({ stock }: ItemEntry, warehouse?: string) =>
  stock?.find((one) => !warehouse || !one.warehouse || one.warehouse === warehouse)

/** Undefined without a stock record. An entry of the whole site has several, so name the warehouse there. */
export function getStock(entry: ItemEntry, warehouse?: string): number | undefined {
  const record = findStockRecord(entry, warehouse)
  return record && parseAmount(record.Stock)
}
