import { parseAmount, roundAmount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Tone } from '@/common/toast'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import { warehouses } from '../lookups/warehouses'
import { getStockQuantity, findStockRecord, type StockItem, type StockRecord } from '../records/item'

const getStockValue = (stockItem: StockItem) =>
  roundAmount(parseAmount(stockItem.item['Sales Price']) * (getStockQuantity(stockItem) ?? 0)) || undefined

export function getStockTone(record?: StockRecord): Tone {
  const stock = parseAmount(record?.Stock)
  if (stock <= 0) return 'error'
  if (stock < parseAmount(record?.['Min Stock'])) return 'warning'
  return stock > (parseAmount(record?.['Max Stock']) || Infinity) ? 'info' : 'success'
}

const ITEM_COLUMNS: Column<StockItem>[] = [
  { key: 'Name', label: LANG.NAME, text: ({ item }) => item.Name ?? '' },
  { key: 'Category', label: LANG.CATEGORY, text: ({ category }) => category?.[0]?.Name ?? '' },
  { key: 'Location/Bin', label: LANG.LOCATION_BIN, text: ({ item }) => item['Location/Bin'] ?? '' },
  { key: 'Unit', label: LANG.MEASURING_UNIT, text: ({ unit }) => unit?.[0]?.Unit ?? '' },
]

const PRICE_COLUMN = amountColumn<StockItem>('Sales Price', LANG.SALES_PRICE, ({ item }) => item['Sales Price'])

export const WAREHOUSE_COLUMNS: Column<StockItem>[] = [
  ...ITEM_COLUMNS,
  {
    key: 'Stock',
    label: LANG.STOCK,
    numeric: true,
    text: (stockItem) => String(getStockQuantity(stockItem) ?? 0),
    tone: (stockItem) => getStockTone(findStockRecord(stockItem)),
  },
  PRICE_COLUMN,
  amountColumn('value', LANG.VALUE, getStockValue),
]

const formatWarehouseStock = ({ warehouse, Stock }: StockRecord) =>
  `${warehouses.getName(warehouse)}: ${parseAmount(Stock)}`

export const ALL_WAREHOUSES_COLUMNS: Column<StockItem>[] = [
  ...ITEM_COLUMNS,
  {
    key: 'Stock',
    label: LANG.STOCK,
    wide: true,
    text: ({ stock }) => stock?.map(formatWarehouseStock).join(' · ') ?? '',
  },
  PRICE_COLUMN,
]
