import { get, maintenanceService, post, put } from '@/vantix/api/maintenanceService'
import type { Paging, Period } from '@/vantix/records/node'
import type { StockLevels, StockRecord } from '../records/item'
import type { Adjustment, Issue, Receipt, Return, Stored, Transfer } from '../records/transaction'

type OnReason = { reason_id: string }

const write = <Body>(path: string) => post<Stored<Body>, Body>(path, 'created_by')
const page = <Row, Filter = unknown>(path: string) =>
  get<Stored<Row>[], { warehouse_id: string } & Filter & Paging>(path)

export const StockService = maintenanceService({
  /** What is issued into an item comes back as a line that is that item's whole record. */
  receiveStock: write<Receipt<{ item_uuid: string; Quantity: number }>>('v3/stock/receive'),
  issueStock: write<Issue>('v3/stock/issue'),
  transferStock: write<Transfer>('v3/stock/transfer'),
  adjustStockAdd: write<Adjustment>('v3/stock/adjust/add'),
  adjustStockReduce: write<Adjustment>('v3/stock/adjust/reduce'),
  returnStock: write<Return>('v3/stock/return'),

  updateStockByUuid: put<StockRecord, StockRecord>('v3/stock/uuid'),
  getStockbyItem: get<StockRecord[], { item_uuid: string }>('v3/item/stock'),
  createStock: post<StockRecord, StockLevels>('v3/stock'),

  // A period's `to` is the day after its last.
  getReturnOrdersByWarehouse: page<Return>('v3/stock/return/warehouse'),
  filterReturnOrderOnDate: page<Return, Period>('v3/stock/return/filter/date'),
  filterReturnOrderOnReason: page<Return, OnReason>('v3/stock/return/filter/reason'),
  getAdjustStockByWarehouse: page<Adjustment>('v3/stock/adjust/warehouse'),
  filterAdjustOrderOnDate: page<Adjustment, Period>('v3/stock/adjust/filter/date'),
  filterAdjustOrderOnReason: page<Adjustment, OnReason>('v3/stock/adjust/filter/reason'),
})
