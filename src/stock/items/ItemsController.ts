import { containsList } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { Pages } from '@/common/ui/lists/Pages'
import { Table } from '@/common/ui/lists/Table'
import { openImport } from '@/vantix/frame/adminPages'
import { addAdjustment } from '../adjustments/addAdjustment'
import { ItemService } from '../api/ItemService'
import { PAGE_SIZES } from '../lists/MovementList'
import { cutIntoPage } from '../lists/pageOfWhole'
import { itemCategories } from '../lookups/lists'
import { defaultWarehouse, onWarehouseChange } from '../lookups/warehouses'
import type { Availability, ItemEntry } from '../records/item'
import { viewItem } from './view/viewItem'

const LISTS = {
  all: ItemService.getItemWithNodesByWarehouse,
  available: ItemService.getAvailableItemByWarehouse,
  'above max': ItemService.getAboveMaxStockItemByWarehouse,
  'under threshold': ItemService.getUnderThresholdItemByWarehouse,
  'out of stock': ItemService.getOutOfStockItemByWarehouse,
}

/** The service filters by one thing at a time. `everywhere` is a text to find in all warehouses. */
interface ItemFilter {
  Available?: keyof typeof LISTS
  category?: string
  everywhere?: string
}

const TYPING_PAUSE = 50

function load({ Available = 'all', category, everywhere }: ItemFilter, page_no: number, per_page: number) {
  const warehouse_id = defaultWarehouse()!.uuid
  const paging = { per_page, page_no }
  if (everywhere) return cutIntoPage(ItemService.getItemFromAllWarehouse({ str: everywhere }), paging)
  if (category) return cutIntoPage(ItemService.filterItemByCategory({ warehouse_id, category_id: category }), paging)
  return LISTS[Available]({ warehouse_id, ...paging })
}

/** The items of the default warehouse. */
export class ItemsController extends Controller {
  readonly permissions = getRights(getSignedInUser().permissions, 'INV_ITM')
  readonly pages = this.addController(new Pages<ItemEntry, ItemFilter>(load, { size: PAGE_SIZES[0] }))
  /** Narrows the shown page by the search text. */
  readonly table: Table<ItemEntry> = new Table(() => this.pages.rows, { count: Infinity })
  itemFilter: ItemFilter = { Available: 'all' }
  allWarehouse = false
  availabilityCount?: Availability

  override start(): void {
    this.onEnd(onWarehouseChange(this.begin))
    void itemCategories.loadIfNeeded()
  }

  get isNarrowed(): boolean {
    return Boolean(this.table.filter) && !this.allWarehouse
  }

  filterItemByAvialability(Available: keyof typeof LISTS): Promise<void> {
    return this.filterHere({ Available })
  }

  filterItem(category: string): Promise<void> {
    return this.filterHere(category ? { category } : { Available: 'all' })
  }

  search(text: string): void {
    this.table.setFilter(text)
    if (this.allWarehouse) this.runLater('search', TYPING_PAUSE, this.searchAllWarehouse)
  }

  setAllWarehouse(isOn: boolean): void {
    this.allWarehouse = isOn
    if (isOn && !this.table.filter.trim()) return
    void this.searchAllWarehouse()
    if (!isOn) void this.loadCounts()
  }

  async reload(): Promise<void> {
    await Promise.all([this.pages.reload(), this.loadCounts()])
  }

  viewItem(entry: ItemEntry): void {
    void viewItem(entry, this.reload)
  }

  async adjustItem(entry: ItemEntry): Promise<void> {
    if (await addAdjustment(entry)) await this.reload()
  }

  /** Blank, or filled from the given entry. */
  async openItemForm(cloneItem?: ItemEntry): Promise<void> {
    if (await openDialog(() => import('./form/ItemDialog.vue'), { cloneItem }, { size: 'lg' })) await this.reload()
  }

  async openImportForm(): Promise<void> {
    await openImport(LANG.IMPORT, 'Item Import')
    await this.reload()
  }

  async openExportForm(): Promise<void> {
    const { exportItems } = await import('./exportItems')
    await exportItems()
  }

  private begin(): void {
    this.availabilityCount = undefined
    void this.show(this.itemFilter)
    void this.loadCounts()
  }

  private searchAllWarehouse(): Promise<void> {
    const everywhere = this.allWarehouse && this.table.filter.trim()
    return this.show(everywhere ? { everywhere } : { Available: 'all' })
  }

  private filterHere(filter: ItemFilter): Promise<void> {
    this.allWarehouse = false
    this.cancelPending('search')
    return this.show(filter)
  }

  private show(filter: ItemFilter): Promise<void> {
    this.itemFilter = filter
    return this.pages.search(filter)
  }

  private async loadCounts(): Promise<void> {
    const request = ItemService.getItemsAvailailityCountByWarehouse({ warehouse_id: defaultWarehouse()!.uuid })
    const reply = await this.acceptedReply('counts', request, { isAccepted: containsList })
    if (reply) this.availabilityCount = reply.data?.[0]
  }
}
