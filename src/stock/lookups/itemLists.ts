// The items that a document's lines choose from. Stock moves, so a form reads its list anew: `changed()`.
import { ItemService } from '../api/ItemService'
import type { Item, ItemEntry } from '../records/item'
import { toNodeChoice, NodeLookUp } from './NodeList'
import { defaultWarehouse } from './warehouses'

export const toEntryChoice = ({ item }: ItemEntry) => toNodeChoice(item)

export const siteItems = new NodeLookUp<Item>('items', ItemService.getAllItemBySite, toNodeChoice)

/** With their taxes, and their stock in every warehouse. */
export const siteEntries = new NodeLookUp('entries', ItemService.getItemWithAllNodesBySite, toEntryChoice)

/** With their taxes, and their stock in that warehouse. */
export const getWarehouseEntries = (warehouse_id = defaultWarehouse()?.uuid ?? '') =>
  new NodeLookUp(`entries ${warehouse_id}`, () => ItemService.getAllItemWithNodes({ warehouse_id }), toEntryChoice)
