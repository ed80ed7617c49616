import { parseAmount, roundAmount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Tone } from '@/common/toast'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import { warehouses } from '../lookups/warehouses'
import { getStock, findStockRecord, type ItemEntry, type StockRecord } from '../records/item'

/** At its sales price. None without a price, or without stock. */
const valueOf = (entry: ItemEntry) =>
  roundAmount(parseAmount(entry.item['Sales Price']) * (getStock(entry) ?? 0)) || undefined

export function stockTone(record?: StockRecord): Tone {
  const held = parseAmount(record?.Stock)
  if (held <= 0) return 'error'
  if (held < parseAmount(record?.['Min Stock'])) return 'warning'
  return held > (parseAmount(record?.['Max Stock']) || Infinity) ? 'info' : 'success'
}

const ABOUT: Column<ItemEntry>[] = [
  { key: 'Name', label: LANG.NAME, text: ({ item }) => item.Name ?? '' },
  { key: 'Category', label: LANG.CATEGORY, text: ({ category }) => category?.[0]?.Name ?? '' },
  { key: 'Location/Bin', label: LANG.LOCATION_BIN, text: ({ item }) => item['Location/Bin'] ?? '' },
  { key: 'Unit', label: LANG.MEASURING_UNIT, text: ({ unit }) => unit?.[0]?.Unit ?? '' },
]

const PRICE = amountColumn<ItemEntry>('Sales Price', LANG.SALES_PRICE, ({ item }) => item['Sales Price'])

export const WAREHOUSE_COLUMNS: Column<ItemEntry>[] = [
  ...ABOUT,
  {
    key: 'Stock',
    label: LANG.STOCK,
    numeric: true,
    text: (entry) => String(getStock(entry) ?? 0),
    tone: (entry) => stockTone(findStockRecord(entry)),
  },
  PRICE,
  amountColumn('value', LANG.VALUE, valueOf),
]

const heldAt = ({ warehouse, Stock }: StockRecord) => `${warehouses.getName(warehouse)}: ${parseAmount(Stock)}`

export const EVERYWHERE_COLUMNS: Column<ItemEntry>[] = [
  ...ABOUT,
  { key: 'Stock', label: LANG.STOCK, wide: true, text: ({ stock }) => stock?.map(heldAt).join(' · ') ?? '' },
  PRICE,
]
