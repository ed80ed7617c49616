import { parseAmount, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'
import type { Adjustment, ListedTransaction, Return } from '../records/transaction'

/**
 * For example "Hard broom × 2, Alum × 1". Items without a quantity, such as those that did not arrive, are left out.
 */
export const formatItemQuantities = (lines: readonly { Name: string; Quantity: Amount }[]) =>
  lines
    .filter(({ Quantity }) => parseAmount(Quantity))
    .map(({ Name, Quantity }) => `${Name} × ${Quantity}`)
    .join(', ')

export const ITEMS_COLUMN: Column<ListedTransaction<Adjustment | Return>> = {
  key: 'items',
  label: LANG.ITEMS,
  text: (row) => (row.line_items ? formatItemQuantities(row.line_items) : String(row['Total Item'] ?? '')),
  wide: true,
}
