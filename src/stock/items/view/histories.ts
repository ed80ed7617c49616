// The four lists of one item's movements in the default warehouse.
import { formatDate } from '@/common/format/dates'
import { sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import { ADJUSTMENT_COLUMNS } from '@/stock/adjustments/adjustmentColumns'
import { ItemService } from '@/stock/api/ItemService'
import type { MovementRequests } from '@/stock/lists/MovementList'
import { reasons, resolveEmployee } from '@/stock/lookups/lists'
import { warehouses } from '@/stock/lookups/warehouses'
import type {
  HistoryRow,
  IssueWithLines,
  ListedTransaction,
  ReceiptWithLines,
  Transfer,
} from '@/stock/records/transaction'

type Lines = readonly { item_uuid: string; Quantity: Amount; Amount?: Amount }[]

export interface HistoryTab {
  label: string
  requests: MovementRequests
  columns: Column<HistoryRow>[]
}

const PAGE_SIZES = [10, 15, 20, 25]

const createTextColumn = <Row>(label: string, getText: (row: Row) => string | undefined): Column<Row> => ({
  key: label,
  label,
  text: (row) => getText(row) ?? '',
})

const ISSUE_COLUMNS = [
  createTextColumn<IssueWithLines>(LANG.SEQUENCE_NO, ({ issue }) => issue?.['Issue Code']),
  createTextColumn<IssueWithLines>(LANG.DATE, ({ issue }) => formatDate(issue?.Date)),
  createTextColumn<IssueWithLines>(LANG.EMPLOYEE, ({ issue, employee }) =>
    resolveEmployee(employee?.[0]?.user_id ?? issue?.user_id),
  ),
]

const RECEIPT_COLUMNS = [
  createTextColumn<ReceiptWithLines>(LANG.SEQUENCE_NO, ({ receive }) => receive?.['Receive Code']),
  createTextColumn<ReceiptWithLines>(LANG.DATE, ({ receive }) => formatDate(receive?.Date)),
  createTextColumn<ReceiptWithLines>(LANG.VENDOR, ({ vendor }) => vendor?.[0]?.Name),
]

const TRANSFER_COLUMNS = [
  createTextColumn<ListedTransaction<Transfer>>(LANG.SEQUENCE_NO, (row) => row['Sequence No']),
  createTextColumn<ListedTransaction<Transfer>>(LANG.DATE, (row) => formatDate(row.Date)),
  createTextColumn<ListedTransaction<Transfer>>(LANG.FROM, (row) => warehouses.getName(row.source)),
  createTextColumn<ListedTransaction<Transfer>>(LANG.TO, (row) => warehouses.getName(row.destination)),
  createTextColumn<ListedTransaction<Transfer>>(LANG.REASON, (row) => reasons.getName(row.Reason)),
]

/** Adds up only the lines of this item, because a document can contain other items too. */
function sumItemLines(row: HistoryRow, item_id: string, key: 'Quantity' | 'Amount'): number | undefined {
  const { item, line_items } = row as { item?: Lines; line_items?: Lines }
  const itemLines = [item ?? line_items ?? []].flat().filter(({ item_uuid }) => item_uuid === item_id)
  return itemLines.length ? sumAmounts(itemLines.map((line) => line[key])) : undefined
}

export function createHistories(item_id: string) {
  const withItemId =
    <Given>(call: (given: Given) => Promise<unknown>) =>
    (given: Omit<Given, 'item_id'>) =>
      call({ item_id, ...given } as Given)
  const quantityColumn = {
    ...createTextColumn<HistoryRow>(LANG.QUANTITY, (row) => sumItemLines(row, item_id, 'Quantity')?.toString()),
    numeric: true,
  }
  const amount = amountColumn<HistoryRow>('Amount', LANG.AMOUNT, (row) => sumItemLines(row, item_id, 'Amount'))
  const createHistory = <Row>(
    label: string,
    requests: MovementRequests,
    columns: Column<Row>[],
    ...extraColumns: Column<HistoryRow>[]
  ): HistoryTab => ({
    label,
    requests: { ...requests, pageSizes: PAGE_SIZES },
    columns: [...(columns as Column<HistoryRow>[]), quantityColumn, ...extraColumns],
  })
  const issueRequests = {
    getPage: withItemId(ItemService.getItemIssue),
    getAllByPeriod: withItemId(ItemService.getItemIssueBetweenDates),
  }
  const receiptRequests = {
    getPage: withItemId(ItemService.getItemReceive),
    getAllByPeriod: withItemId(ItemService.getItemReceiveBetweenDates),
  }
  const adjustmentRequests = {
    getPage: withItemId(ItemService.getItemAdjustments),
    getPageByPeriod: withItemId(ItemService.filterItemAdjustmentsOnDate),
  }
  const transferRequests = {
    getPage: withItemId(ItemService.getItemTransfer),
    getAllByPeriod: withItemId(ItemService.getItemTransferBetweenDates),
  }
  return {
    Issue: createHistory(LANG.ISSUE_STOCK, issueRequests, ISSUE_COLUMNS, amount),
    Receive: createHistory(LANG.RECEIVE_STOCK, receiptRequests, RECEIPT_COLUMNS, amount),
    Adjustments: createHistory(LANG.ADJUSTMENTS, adjustmentRequests, ADJUSTMENT_COLUMNS),
    Transfers: createHistory(LANG.TRANSFERS, transferRequests, TRANSFER_COLUMNS),
  }
}
