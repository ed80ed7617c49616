// The items that a document's lines offer as choices. Their stock changes, so each form reloads its list.
import { ItemService } from '../api/ItemService'
import type { Item, StockItem } from '../records/item'
import { toNodeChoice, NodeLookUp } from './NodeLookUp'
import { defaultWarehouse } from './warehouses'

export const toStockItemChoice = ({ item }: StockItem) => toNodeChoice(item)

export const siteItems = new NodeLookUp<Item>('items', ItemService.getAllItemBySite, toNodeChoice)

/** The items of the site with their taxes, and their stock in every warehouse. */
export const siteStockItems = new NodeLookUp('entries', ItemService.getItemWithAllNodesBySite, toStockItemChoice)

/** The items of a warehouse with their taxes, and their stock in that warehouse. */
export const getWarehouseStockItems = (warehouse_id = defaultWarehouse()?.uuid ?? '') =>
  new NodeLookUp(`entries ${warehouse_id}`, () => ItemService.getAllItemWithNodes({ warehouse_id }), toStockItemChoice)
