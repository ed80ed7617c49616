import { currentTimestamp } from '@/common/format/dates'
import { InventoryService } from '@/vantix/api/InventoryService'
import { deleteCall, get, createMaintenanceService, post, put } from '@/vantix/api/createService'
import type { WithUuid, Category, Change, Paging, Period } from '@/vantix/records/node'
import type { AvailabilityCounts, Item, StockItem, StockRecord } from '../records/item'
import type { HistoryRow, LineItemChange } from '../records/transaction'

type AtWarehouse = { warehouse_id: string }
type ItemAtWarehouse = AtWarehouse & { item_id: string }
type ByItem = { item_uuid: string }

const getWarehousePage = (path: string) => get<StockItem[], AtWarehouse & Paging>(path)
const getSocietyPage = (path: string) => get<StockItem[], Paging>(path, 'society_id')
const getHistory = <Filter>(path: string) => get<HistoryRow[], ItemAtWarehouse & Filter>(path)

const { getAllItemDisp, addItem, addItemNoBatch, getItemGroupBySite, addItemGroupBySite } = InventoryService

export const ItemService = {
  getAllItemDisp,
  addItem,
  addItemNoBatch,
  getItemGroupBySite,
  addItemGroupBySite,
  ...createMaintenanceService({
    updateItem: put<Item, Change<Item>>(
      'v3/item',
      (item) => ({ ...item, updated_at: currentTimestamp() }),
      'updated_by',
    ),
    deleteItem: deleteCall<unknown, Item>('v3/item'),
    /** Returns a list, not a number. The list is empty if the item has no transactions. */
    getItemNodeCount: get<unknown[], ByItem>('v3/item/node/count', 'site_uuid'),

    getAllItemBySite: get<Item[]>('v3/item', 'uuid_as_site_id'),
    getItemWithAllNodesBySite: get<StockItem[]>('v3/item/nodes/all/site', 'uuid_as_site_id'),
    getItemWithNodesBySite: get<StockItem[], Paging>('v3/item/nodes/site', 'uuid_as_site_id'),
    getItemFromAllWarehouse: get<StockItem[], { str: string }>('v3/item/all/warehouse', 'site_uuid'),
    itemFilter: get<StockItem[], { category: string }>('v3/item/filter', 'uuid_as_site_id'),
    getAvailableItem: getSocietyPage('v3/items/available'),
    getAboveMaxStockItem: getSocietyPage('v3/items/above/stock'),
    getUnderThresholdItem: getSocietyPage('v3/items/under/threshold'),
    getOutOfStockItem: getSocietyPage('v3/items/out/stock'),
    getItemsAvailailityCount: get<AvailabilityCounts[]>('v3/item/availability/count', 'society_id'),

    getAllItemByWarehouse: get<StockItem[], AtWarehouse>('v3/item/warehouse'),
    getAllItemWithNodes: get<StockItem[], AtWarehouse>('v3/all/item/nodes/warehouse', 'site_uuid'),
    getItemWithNodesByWarehouse: get<StockItem[], AtWarehouse & Paging>('v3/item/nodes/warehouse', 'site_uuid'),
    filterItemByCategory: get<StockItem[], AtWarehouse & { category_id: string }>('v3/item/filter/category'),
    getAvailableItemByWarehouse: getWarehousePage('v3/items/available/warehouse'),
    getAboveMaxStockItemByWarehouse: getWarehousePage('v3/items/above/stock/warehouse'),
    getUnderThresholdItemByWarehouse: getWarehousePage('v3/items/under/threshold/warehouse'),
    getOutOfStockItemByWarehouse: getWarehousePage('v3/items/out/stock/warehouse'),
    getItemsAvailailityCountByWarehouse: get<AvailabilityCounts[], AtWarehouse>(
      'v3/item/availability/count/warehouse',
      'society_id',
    ),

    getItemByUuid: get<Item[], WithUuid>('v3/item/uuid'),
    getItemDetailByUuid: get<StockItem[], WithUuid>('v3/item/detail/uuid'),
    getItemCategory: get<Category[], ByItem>('v3/item/category'),
    getWarehouseItem: get<StockItem[], AtWarehouse & ByItem>('v3/warehouse/item/uuid'),
    getItemStockAtWarehouse: get<StockRecord[], ItemAtWarehouse>('v3/item/stock/warehouse'),

    // In the requests for a period, `to` is the day after its last day.
    getItemIssue: getHistory<Paging>('v3/item/issue'),
    getItemIssueBetweenDates: getHistory<Period>('v3/item/issue/dates'),
    getItemReceive: getHistory<Paging>('v3/item/receive'),
    getItemReceiveBetweenDates: getHistory<Period>('v3/item/receive/dates'),
    getItemTransfer: getHistory<Paging>('v3/item/transfer'),
    getItemTransferBetweenDates: getHistory<Period>('v3/item/transfer/dates'),
    getItemAdjustments: getHistory<Paging>('v3/item/adjustments'),
    filterItemAdjustmentsOnDate: getHistory<Period & Paging>('v3/item/filter/adjustments/date'),
    filterItemAdjustmentsOnReason: getHistory<{ reason: string } & Paging>('v3/item/filter/adjustments/reason'),

    updateLineItem: put<unknown, LineItemChange>('v3/lineitem'),
    resetInventory: post<unknown, { all?: true; sequences?: true }>('v3/resetinventory'),
  }),
}
