// The four lists of what happened to one item in the default warehouse.
import { formatDate } from '@/common/format/dates'
import { sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import { ADJUSTMENT_COLUMNS } from '@/stock/adjustments/adjustmentColumns'
import { ItemService } from '@/stock/api/ItemService'
import type { MovementCalls } from '@/stock/lists/MovementList'
import { reasons, resolveEmployee } from '@/stock/lookups/lists'
import { warehouses } from '@/stock/lookups/warehouses'
import type { HistoryRow, IssueBundle, Listed, ReceiptBundle, Transfer } from '@/stock/records/transaction'

type Lines = readonly { item_uuid: string; Quantity: Amount; Amount?: Amount }[]

export interface History {
  label: string
  calls: MovementCalls
  columns: Column<HistoryRow>[]
}

const sizes = [10, 15, 20, 25]

const text = <Row>(label: string, of: (row: Row) => string | undefined): Column<Row> => ({
  key: label,
  label,
  text: (row) => of(row) ?? '',
})

const ISSUE_COLUMNS = [
  text<IssueBundle>(LANG.SEQUENCE_NO, ({ issue }) => issue?.['Issue Code']),
  text<IssueBundle>(LANG.DATE, ({ issue }) => formatDate(issue?.Date)),
  text<IssueBundle>(LANG.EMPLOYEE, ({ issue, employee }) => resolveEmployee(employee?.[0]?.user_id ?? issue?.user_id)),
]

const RECEIPT_COLUMNS = [
  text<ReceiptBundle>(LANG.SEQUENCE_NO, ({ receive }) => receive?.['Receive Code']),
  text<ReceiptBundle>(LANG.DATE, ({ receive }) => formatDate(receive?.Date)),
  text<ReceiptBundle>(LANG.VENDOR, ({ vendor }) => vendor?.[0]?.Name),
]

const TRANSFER_COLUMNS = [
  text<Listed<Transfer>>(LANG.SEQUENCE_NO, (row) => row['Sequence No']),
  text<Listed<Transfer>>(LANG.DATE, (row) => formatDate(row.Date)),
  text<Listed<Transfer>>(LANG.FROM, (row) => warehouses.getName(row.source)),
  text<Listed<Transfer>>(LANG.TO, (row) => warehouses.getName(row.destination)),
  text<Listed<Transfer>>(LANG.REASON, (row) => reasons.getName(row.Reason)),
]

/** A document's lines may name other items too. */
function ownTotal(row: HistoryRow, item_id: string, key: 'Quantity' | 'Amount'): number | undefined {
  const { item, line_items } = row as { item?: Lines; line_items?: Lines }
  const own = [item ?? line_items ?? []].flat().filter(({ item_uuid }) => item_uuid === item_id)
  return own.length ? sumAmounts(own.map((line) => line[key])) : undefined
}

export function historiesOf(item_id: string) {
  const of =
    <Given>(call: (given: Given) => Promise<unknown>) =>
    (given: Omit<Given, 'item_id'>) =>
      call({ item_id, ...given } as Given)
  const quantity = {
    ...text<HistoryRow>(LANG.QUANTITY, (row) => ownTotal(row, item_id, 'Quantity')?.toString()),
    numeric: true,
  }
  const amount = amountColumn<HistoryRow>('Amount', LANG.AMOUNT, (row) => ownTotal(row, item_id, 'Amount'))
  const history = <Row>(
    label: string,
    calls: MovementCalls,
    columns: Column<Row>[],
    ...more: Column<HistoryRow>[]
  ): History => ({
    label,
    calls: { ...calls, sizes },
    columns: [...(columns as Column<HistoryRow>[]), quantity, ...more],
  })
  const issues = { page: of(ItemService.getItemIssue), wholePeriod: of(ItemService.getItemIssueBetweenDates) }
  const receipts = { page: of(ItemService.getItemReceive), wholePeriod: of(ItemService.getItemReceiveBetweenDates) }
  const adjustments = {
    page: of(ItemService.getItemAdjustments),
    ofPeriod: of(ItemService.filterItemAdjustmentsOnDate),
  }
  const transfers = { page: of(ItemService.getItemTransfer), wholePeriod: of(ItemService.getItemTransferBetweenDates) }
  return {
    Issue: history(LANG.ISSUE_STOCK, issues, ISSUE_COLUMNS, amount),
    Receive: history(LANG.RECEIVE_STOCK, receipts, RECEIPT_COLUMNS, amount),
    Adjustments: history(LANG.ADJUSTMENTS, adjustments, ADJUSTMENT_COLUMNS),
    Transfers: history(LANG.TRANSFERS, transfers, TRANSFER_COLUMNS),
  }
}
