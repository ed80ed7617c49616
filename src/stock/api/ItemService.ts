import { currentTimestamp } from '@/common/format/dates'
import { InventoryService } from '@/vantix/api/InventoryService'
import { deleteCall, get, maintenanceService, post, put } from '@/vantix/api/maintenanceService'
import type { ByUuid, Category, Change, Paging, Period } from '@/vantix/records/node'
import type { Availability, Item, ItemEntry, StockRecord } from '../records/item'
import type { HistoryRow, LineChange } from '../records/transaction'

type At = { warehouse_id: string }
type ItemAt = At & { item_id: string }
type OfItem = { item_uuid: string }

const ofWarehouse = (path: string) => get<ItemEntry[], At & Paging>(path)
const ofSociety = (path: string) => get<ItemEntry[], Paging>(path, 'society_id')
const history = <Filter>(path: string) => get<HistoryRow[], ItemAt & Filter>(path)

const { getAllItemDisp, addItem, addItemNoBatch, getItemGroupBySite, addItemGroupBySite } = InventoryService

export const ItemService = {
  getAllItemDisp,
  addItem,
  addItemNoBatch,
  getItemGroupBySite,
  addItemGroupBySite,
  ...maintenanceService({
    updateItem: put<Item, Change<Item>>(
      'v3/item',
      (item) => ({ ...item, updated_at: currentTimestamp() }),
      'updated_by',
    ),
    deleteItem: deleteCall<unknown, Item>('v3/item'),
    /** Not empty for an item that has transactions. */
    getItemNodeCount: get<unknown[], OfItem>('v3/item/node/count', 'site_uuid'),

    getAllItemBySite: get<Item[]>('v3/item', 'uuid_as_site_id'),
    getItemWithAllNodesBySite: get<ItemEntry[]>('v3/item/nodes/all/site', 'uuid_as_site_id'),
    getItemWithNodesBySite: get<ItemEntry[], Paging>('v3/item/nodes/site', 'uuid_as_site_id'),
    getItemFromAllWarehouse: get<ItemEntry[], { str: string }>('v3/item/all/warehouse', 'site_uuid'),
    itemFilter: get<ItemEntry[], { category: string }>('v3/item/filter', 'uuid_as_site_id'),
    getAvailableItem: ofSociety('v3/items/available'),
    getAboveMaxStockItem: ofSociety('v3/items/above/stock'),
    getUnderThresholdItem: ofSociety('v3/items/under/threshold'),
    getOutOfStockItem: ofSociety('v3/items/out/stock'),
    getItemsAvailailityCount: get<Availability[]>('v3/item/availability/count', 'society_id'),

    getAllItemByWarehouse: get<ItemEntry[], At>('v3/item/warehouse'),
    getAllItemWithNodes: get<ItemEntry[], At>('v3/all/item/nodes/warehouse', 'site_uuid'),
    getItemWithNodesByWarehouse: get<ItemEntry[], At & Paging>('v3/item/nodes/warehouse', 'site_uuid'),
    filterItemByCategory: get<ItemEntry[], At & { category_id: string }>('v3/item/filter/category'),
    getAvailableItemByWarehouse: ofWarehouse('v3/items/available/warehouse'),
    getAboveMaxStockItemByWarehouse: ofWarehouse('v3/items/above/stock/warehouse'),
    getUnderThresholdItemByWarehouse: ofWarehouse('v3/items/under/threshold/warehouse'),
    getOutOfStockItemByWarehouse: ofWarehouse('v3/items/out/stock/warehouse'),
    getItemsAvailailityCountByWarehouse: get<Availability[], At>('v3/item/availability/count/warehouse', 'society_id'),

    getItemByUuid: get<Item[], ByUuid>('v3/item/uuid'),
    getItemDetailByUuid: get<ItemEntry[], ByUuid>('v3/item/detail/uuid'),
    getItemCategory: get<Category[], OfItem>('v3/item/category'),
    getWarehouseItem: get<ItemEntry[], At & OfItem>('v3/warehouse/item/uuid'),
    getItemStockAtWarehouse: get<StockRecord[], ItemAt>('v3/item/stock/warehouse'),

    // A period's `to` is the day after its last.
    getItemIssue: history<Paging>('v3/item/issue'),
    getItemIssueBetweenDates: history<Period>('v3/item/issue/dates'),
    getItemReceive: history<Paging>('v3/item/receive'),
    getItemReceiveBetweenDates: history<Period>('v3/item/receive/dates'),
    getItemTransfer: history<Paging>('v3/item/transfer'),
    getItemTransferBetweenDates: history<Period>('v3/item/transfer/dates'),
    getItemAdjustments: history<Paging>('v3/item/adjustments'),
    filterItemAdjustmentsOnDate: history<Period & Paging>('v3/item/filter/adjustments/date'),
    filterItemAdjustmentsOnReason: history<{ reason: string } & Paging>('v3/item/filter/adjustments/reason'),

    updateLineItem: put<unknown, LineChange>('v3/lineitem'),
    resetInventory: post<unknown, { all?: true; sequences?: true }>('v3/resetinventory'),
  }),
}
