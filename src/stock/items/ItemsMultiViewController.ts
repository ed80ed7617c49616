import type { Amount } from '@/common/format/money'
import { getRights } from '@/common/rights/hasRight'
import { getSignedInUser } from '@/common/session/session'
import { getFileNameFromAddress } from '@/common/ui/files/storedFiles'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import { Table } from '@/common/ui/lists/Table'
import { ChosenColumns } from '@/vantix/viewer/ChosenColumns'
import { siteItems } from '../lookups/itemLists'
import { itemCategories, measuringUnits, taxes } from '../lookups/lists'
import type { Item } from '../records/item'
import { DeleteItemController } from './DeleteItemController'
import { viewItem } from './view/viewItem'

const LOOK_UPS_BY_KEY = new Map(Object.entries({ Category: itemCategories, Unit: measuringUnits, Tax: taxes }))

/** Imported items have the keys on the left. Items from the form have the same values under the keys on the right. */
const FORM_KEY_BY_IMPORT_KEY = new Map([
  ['item code', 'Bar Code'],
  ['name', 'Name'],
])

function getCellText(item: Item, key: string): string {
  const value = item[key] ?? item[FORM_KEY_BY_IMPORT_KEY.get(key) ?? key] ?? ''
  if (Array.isArray(value)) return value.map(String).map(getFileNameFromAddress).join(', ')
  return LOOK_UPS_BY_KEY.get(key)?.getName(value) ?? String(value)
}

function createColumn(key: string): Column<Item> {
  if (key.endsWith(' Price')) return amountColumn<Item>(key, key, (item) => item[key] as Amount)
  const text = (item: Item) => getCellText(item, key)
  return { key, label: key, text, sort: text }
}

export class ItemsMultiViewController extends DeleteItemController {
  readonly permissions = getRights(getSignedInUser().permissions, 'INV_ITM')
  readonly table = new Table(() => siteItems.rows, { pageSize: 20 })
  readonly chosenColumns = new ChosenColumns('asset_table', () => siteItems.rows, [...FORM_KEY_BY_IMPORT_KEY.keys()])

  override start(): void {
    void siteItems.reload()
    for (const list of LOOK_UPS_BY_KEY.values()) void list.loadIfNeeded()
  }

  get columns(): Column<Item>[] {
    return this.chosenColumns.shownColumns.map(createColumn)
  }

  onOpenObject(item: Item): void {
    void viewItem({ item }, siteItems.reload)
  }

  async deleteConfirmation(item: Item): Promise<void> {
    if (await this.deleteItem(item)) await siteItems.reload()
  }
}
