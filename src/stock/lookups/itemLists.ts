// The items that a document's lines choose from. Stock moves, so a form reads its list anew: `changed()`.
import { ItemService } from '../api/ItemService'
import type { Item, ItemEntry } from '../records/item'
import { byName, NodeList } from './NodeList'
import { defaultWarehouse } from './warehouses'

export const entryChoice = ({ item }: ItemEntry) => byName(item)

export const siteItems = new NodeList<Item>('items', ItemService.getAllItemBySite, byName)

/** With their taxes, and their stock in every warehouse. */
export const siteEntries = new NodeList('entries', ItemService.getItemWithAllNodesBySite, entryChoice)

/** With their taxes, and their stock in that warehouse. */
export const warehouseEntries = (warehouse_id = defaultWarehouse()?.uuid ?? '') =>
  new NodeList(`entries ${warehouse_id}`, () => ItemService.getAllItemWithNodes({ warehouse_id }), entryChoice)
