import type { Amount } from '@/common/format/money'
import type { FlatCategory } from '@/admin/services/flatCategories'

export interface BillingItem {
  id: number
  name: string
  section: string
  /** The column of the meter readings that it is read from. */
  column_name?: string | null
  tax?: Amount
}

/** An item's price for one category of units. */
export interface PriceUnit {
  id: number
  unit?: string | null
  price: Amount
  billing_item_id: number
  flat_category_id: number
}

type CategoryPrice = FlatCategory & { unit?: string; price?: number }

export interface NewItem {
  section: string
  name: string
  /** 1: read from the meter readings, in `columnName`. */
  itemType: 0 | 1
  columnName?: string
  priceUnit: CategoryPrice[]
}

export function copyToAll<Row>(rows: readonly Row[], field: keyof Row): void {
  for (const row of rows) row[field] = rows[0]![field]
}
