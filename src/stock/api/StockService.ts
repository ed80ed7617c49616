import { get, createMaintenanceService, post, put } from '@/vantix/api/createService'
import type { Paging, Period } from '@/vantix/records/node'
import type { StockLevels, StockRecord } from '../records/item'
import type { Adjustment, Issue, Receipt, Return, StoredTransaction, Transfer } from '../records/transaction'

type ByReason = { reason_id: string }

const postMovement = <Body>(path: string) => post<StoredTransaction<Body>, Body>(path, 'created_by')
const getMovementPage = <Row, Filter = unknown>(path: string) =>
  get<StoredTransaction<Row>[], { warehouse_id: string } & Filter & Paging>(path)

export const StockService = createMaintenanceService({
  /**
   * Adds received goods to the stock. Also adds an item that was made from goods in stock, such as a kit. `line_items`
   * then has a single line with the item's whole record.
   */
  receiveStock: postMovement<Receipt<{ item_uuid: string; Quantity: number }>>('v3/stock/receive'),
  issueStock: postMovement<Issue>('v3/stock/issue'),
  transferStock: postMovement<Transfer>('v3/stock/transfer'),
  adjustStockAdd: postMovement<Adjustment>('v3/stock/adjust/add'),
  adjustStockReduce: postMovement<Adjustment>('v3/stock/adjust/reduce'),
  returnStock: postMovement<Return>('v3/stock/return'),

  updateStockByUuid: put<StockRecord, StockRecord>('v3/stock/uuid'),
  getStockbyItem: get<StockRecord[], { item_uuid: string }>('v3/item/stock'),
  createStock: post<StockRecord, StockLevels>('v3/stock'),

  // In a request with a `Period`, `to` is the day after the last day of the period.
  getReturnOrdersByWarehouse: getMovementPage<Return>('v3/stock/return/warehouse'),
  filterReturnOrderOnDate: getMovementPage<Return, Period>('v3/stock/return/filter/date'),
  filterReturnOrderOnReason: getMovementPage<Return, ByReason>('v3/stock/return/filter/reason'),
  getAdjustStockByWarehouse: getMovementPage<Adjustment>('v3/stock/adjust/warehouse'),
  filterAdjustOrderOnDate: getMovementPage<Adjustment, Period>('v3/stock/adjust/filter/date'),
  filterAdjustOrderOnReason: getMovementPage<Adjustment, ByReason>('v3/stock/adjust/filter/reason'),
})
