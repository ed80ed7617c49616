import type { Amount } from '@/common/format/money'
import { getRights } from '@/common/rights/hasRight'
import { getSignedInUser } from '@/common/session/session'
import { getNameFromAddress } from '@/common/ui/files/storedFiles'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import { Table } from '@/common/ui/lists/Table'
import { ChosenColumns } from '@/vantix/viewer/ChosenColumns'
import { siteItems } from '../lookups/itemLists'
import { itemCategories, measuringUnits, taxes } from '../lookups/lists'
import type { Item } from '../records/item'
import { DeleteItemController } from './DeleteItemController'
import { viewItem } from './view/viewItem'

const NAMED_BY = new Map(Object.entries({ Category: itemCategories, Unit: measuringUnits, Tax: taxes }))

/** The two default columns are keys of imported items. An item made with the form has the values under these keys. */
const FIRST_COLUMNS = new Map([
  ['item code', 'Bar Code'],
  ['name', 'Name'],
])

function textOf(item: Item, key: string): string {
  const value = item[key] ?? item[FIRST_COLUMNS.get(key) ?? key] ?? ''
  if (Array.isArray(value)) return value.map(String).map(getNameFromAddress).join(', ')
  return NAMED_BY.get(key)?.getName(value) ?? String(value)
}

function columnOf(key: string): Column<Item> {
  if (key.endsWith(' Price')) return amountColumn<Item>(key, key, (item) => item[key] as Amount)
  const text = (item: Item) => textOf(item, key)
  return { key, label: key, text, sort: text }
}

/** All items of the site, in columns of the person's choice. */
export class ItemsMultiViewController extends DeleteItemController {
  readonly permissions = getRights(getSignedInUser().permissions, 'INV_ITM')
  readonly table = new Table(() => siteItems.rows, { count: 20 })
  readonly chosen = new ChosenColumns('asset_table', () => siteItems.rows, [...FIRST_COLUMNS.keys()])

  override start(): void {
    void siteItems.reload()
    for (const list of NAMED_BY.values()) void list.loadIfNeeded()
  }

  get columns(): Column<Item>[] {
    return this.chosen.shown.map(columnOf)
  }

  onOpenObject(item: Item): void {
    void viewItem({ item }, siteItems.reload)
  }

  async deleteConfirmation(item: Item): Promise<void> {
    if (await this.deleteItem(item)) await siteItems.reload()
  }
}
