import { parseAmount, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'
import type { Adjustment, Listed, Return } from '../records/transaction'

/** "Hard broom × 2, Alum × 1". The lines of an order on which nothing came are left out. */
export const formatItemNames = (lines: readonly { Name: string; Quantity: Amount }[]) =>
  lines
    .filter(({ Quantity }) => parseAmount(Quantity))
    .map(({ Name, Quantity }) => `${Name} × ${Quantity}`)
    .join(', ')

/** Where the service sends no lines along, it says how many there are. */
export const ITEMS: Column<Listed<Adjustment | Return>> = {
  key: 'items',
  label: LANG.ITEMS,
  text: (row) => (row.line_items ? formatItemNames(row.line_items) : String(row['Total Item'] ?? '')),
  wide: true,
}
