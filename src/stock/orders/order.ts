// Converts receipts (goods that arrived) and issues (goods handed out) to one type, because the same views show them.
import { formatDate } from '@/common/format/dates'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'
import { formatItemQuantities } from '../lists/itemNames'
import { resolveEmployee } from '../lookups/lists'
import type {
  IssueWithLines,
  PricedLine,
  PricedTotals,
  ReceiptWithLines,
  StoredTransaction,
  StoredLine,
} from '../records/transaction'

export interface Order {
  head: StoredTransaction<PricedTotals & { Date: string }>
  code?: string
  vendorOrEmployeeName: string
  lines: StoredLine<PricedLine>[]
}

export const toReceiptOrder = ({ receive, vendor, item }: ReceiptWithLines): Order => ({
  head: receive,
  code: receive['Receive Code'],
  vendorOrEmployeeName: vendor?.[0]?.Name ?? LANG.NOT_AVAILABLE_SHORT,
  lines: item ?? [],
})

export const toIssueOrder = ({ issue, employee, item }: IssueWithLines): Order => ({
  head: issue,
  code: issue['Issue Code'],
  vendorOrEmployeeName: resolveEmployee(employee?.[0]?.user_id),
  lines: item ?? [],
})

/** A stored line contains only the uuid of its tax, so the rate that was charged is computed from the amounts. */
export function calculateTaxPercent({ Tax, Amount, 'Total Price': price }: PricedLine): number {
  if (!Tax || !parseAmount(price)) return 0
  return Math.round(sumAmounts([(sumAmounts([Amount, -parseAmount(price)]) / parseAmount(price)) * 100]))
}

export const createOrderColumns = <Row>(
  toOrder: (row: Row) => Order,
  vendorOrEmployeeLabel: string,
  ...extraColumns: Column<Row>[]
): Column<Row>[] => [
  { key: 'code', label: LANG.SEQUENCE_NO, text: (row) => toOrder(row).code ?? '–', sort: false },
  { key: 'date', label: LANG.DATE, text: (row) => formatDate(toOrder(row).head.Date), sort: false },
  { key: 'party', label: vendorOrEmployeeLabel, text: (row) => toOrder(row).vendorOrEmployeeName, sort: false },
  ...extraColumns,
  { key: 'items', label: LANG.ITEMS, text: (row) => formatItemQuantities(toOrder(row).lines), wide: true, sort: false },
]
