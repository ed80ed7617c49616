// Stored receipts and issues, which are listed and shown alike.
import { formatDate } from '@/common/format/dates'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'
import { formatItemNames } from '../lists/itemNames'
import { resolveEmployee } from '../lookups/lists'
import type { IssueBundle, PricedLine, PricedTotals, ReceiptBundle, Stored, StoredLine } from '../records/transaction'

export interface Order {
  head: Stored<PricedTotals & { Date: string }>
  code?: string
  /** The vendor, or the employee. */
  party: string
  lines: StoredLine<PricedLine>[]
}

export const toReceiptOrder = ({ receive, vendor, item }: ReceiptBundle): Order => ({
  head: receive,
  code: receive['Receive Code'],
  party: vendor?.[0]?.Name ?? LANG.NOT_AVAILABLE_SHORT,
  lines: item ?? [],
})

export const toIssueOrder = ({ issue, employee, item }: IssueBundle): Order => ({
  head: issue,
  code: issue['Issue Code'],
  party: resolveEmployee(employee?.[0]?.user_id),
  lines: item ?? [],
})

/** A stored line names its tax only by uuid, so the rate that was charged is read from its amounts. */
export function taxPercent({ Tax, Amount, 'Total Price': price }: PricedLine): number {
  if (!Tax || !parseAmount(price)) return 0
  return Math.round(sumAmounts([(sumAmounts([Amount, -parseAmount(price)]) / parseAmount(price)) * 100]))
}

/** A list's own columns stand before the items. */
export const createOrderColumns = <Row>(
  orderOf: (row: Row) => Order,
  party: string,
  ...own: Column<Row>[]
): Column<Row>[] => [
  { key: 'code', label: LANG.SEQUENCE_NO, text: (row) => orderOf(row).code ?? '–', sort: false },
  { key: 'date', label: LANG.DATE, text: (row) => formatDate(orderOf(row).head.Date), sort: false },
  { key: 'party', label: party, text: (row) => orderOf(row).party, sort: false },
  ...own,
  { key: 'items', label: LANG.ITEMS, text: (row) => formatItemNames(orderOf(row).lines), wide: true, sort: false },
]
