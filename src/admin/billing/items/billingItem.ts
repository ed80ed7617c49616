import type { Amount } from '@/common/format/money'
import type { FlatCategory } from '@/admin/services/flatCategories'

export interface BillingItem {
  id: number
  name: string
  section: string
  /** The column of the meter readings that contains the item's consumption. */
  column_name?: string | null
  tax?: Amount
}

/** An item's price for one unit category. */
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
  /** 1 if the item's consumption comes from the meter readings, in the column `columnName`. Otherwise 0. */
  itemType: 0 | 1
  columnName?: string
  priceUnit: CategoryPrice[]
}

export function copyToAll<Row>(rows: readonly Row[], field: keyof Row): void {
  for (const row of rows) row[field] = rows[0]![field]
}
