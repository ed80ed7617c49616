import { parseAmount, type Amount } from '@/common/format/money'
import type { WithUuid, Category, PPMNode, StoredList } from '@/vantix/records/node'
import type { Batch, Tax, Unit } from '@/vantix/records/stock'

/** An item also has the custom fields of the site's item form. */
export interface Item extends PPMNode {
  /** `Category`, `Unit` and `Tax` contain uuids. */
  Category?: string
  Unit?: string
  Tax?: string
  'HSN Code'?: number | string
  'Location/Bin'?: string
  'Bar Code'?: string
  'Qr Code'?: string
  'Sales Price'?: Amount
  'Purchase Price'?: Amount
  /** The addresses of the pictures. The first one is shown. */
  'Item Image'?: StoredList<string>
}

/** The stock of one item in one warehouse, and its limits. */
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

export type StockRecord = StockLevels & WithUuid

/** `inv` contains the initial stock, with one element for each active warehouse. */
export type NewItem = Partial<Item> & { inv?: StockLevels[]; batch?: Batch[] }

/**
 * An item with its linked records. Only the first element of `category`, `unit` and `tax` is used. In a list of one
 * warehouse, `stock` has only the record of that warehouse.
 */
export interface StockItem {
  item: Item
  stock?: StockRecord[] | null
  category?: Category[]
  unit?: Unit[]
  tax?: Tax[]
}

export type AvailabilityCounts = Record<'available' | 'max_stock' | 'under_threshold' | 'out_of_stock', Amount>

export const findStockRecord = ({ stock }: StockItem, warehouse?: string) =>
  stock?.find((one) => !warehouse || !one.warehouse || one.warehouse === warehouse)

/**
 * Returns undefined without a stock record. For an item from a list of the whole site, pass `warehouse`, because the
 * item has one record for each warehouse.
 */
export function getStockQuantity(stockItem: StockItem, warehouse?: string): number | undefined {
  const record = findStockRecord(stockItem, warehouse)
  return record && parseAmount(record.Stock)
}
