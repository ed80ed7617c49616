import { containsList } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { Pages } from '@/common/ui/lists/Pages'
import { Table } from '@/common/ui/lists/Table'
import { openImport } from '@/vantix/frame/adminPages'
import { openAdjustmentDialog } from '../adjustments/openAdjustmentDialog'
import { ItemService } from '../api/ItemService'
import { PAGE_SIZES } from '../lists/MovementList'
import { getPageOfFullList } from '../lists/getPageOfFullList'
import { itemCategories } from '../lookups/lists'
import { defaultWarehouse, watchDefaultWarehouse } from '../lookups/warehouses'
import type { AvailabilityCounts, StockItem } from '../records/item'
import { viewItem } from './view/viewItem'

const REQUESTS_BY_AVAILABILITY = {
  all: ItemService.getItemWithNodesByWarehouse,
  available: ItemService.getAvailableItemByWarehouse,
  'above max': ItemService.getAboveMaxStockItemByWarehouse,
  'under threshold': ItemService.getUnderThresholdItemByWarehouse,
  'out of stock': ItemService.getOutOfStockItemByWarehouse,
}

/** The service accepts only one filter at a time. `allWarehousesText` is searched for in all warehouses. */
interface ItemFilter {
  Available?: keyof typeof REQUESTS_BY_AVAILABILITY
  category?: string
  allWarehousesText?: string
}

const SEARCH_DELAY_MS = 50

function requestItems(
  { Available = 'all', category, allWarehousesText }: ItemFilter,
  page_no: number,
  per_page: number,
) {
  const warehouse_id = defaultWarehouse()!.uuid
  const paging = { per_page, page_no }
  if (allWarehousesText)
    return getPageOfFullList(ItemService.getItemFromAllWarehouse({ str: allWarehousesText }), paging)
  if (category)
    return getPageOfFullList(ItemService.filterItemByCategory({ warehouse_id, category_id: category }), paging)
  return REQUESTS_BY_AVAILABILITY[Available]({ warehouse_id, ...paging })
}

/** The items of the default warehouse, or those that a search in all warehouses has found. */
export class ItemsController extends Controller {
  readonly permissions = getRights(getSignedInUser().permissions, 'INV_ITM')
  readonly pages = this.addController(new Pages<StockItem, ItemFilter>(requestItems, { size: PAGE_SIZES[0] }))
  /** Filters the rows of the current page by the search text. */
  readonly table: Table<StockItem> = new Table(() => this.pages.rows, { pageSize: Infinity })
  itemFilter: ItemFilter = { Available: 'all' }
  allWarehouse = false
  availabilityCount?: AvailabilityCounts

  override start(): void {
    this.onEnd(watchDefaultWarehouse(this.loadWarehouseItems))
    void itemCategories.loadIfNeeded()
  }

  get isPageFiltered(): boolean {
    return Boolean(this.table.filter) && !this.allWarehouse
  }

  filterItemByAvialability(Available: keyof typeof REQUESTS_BY_AVAILABILITY): Promise<void> {
    return this.filterDefaultWarehouseItems({ Available })
  }

  filterItem(category: string): Promise<void> {
    return this.filterDefaultWarehouseItems(category ? { category } : { Available: 'all' })
  }

  search(text: string): void {
    this.table.setFilter(text)
    if (this.allWarehouse) this.runLater('search', SEARCH_DELAY_MS, this.searchAllWarehouse)
  }

  setSearchInAllWarehouses(searchesAllWarehouses: boolean): void {
    this.allWarehouse = searchesAllWarehouses
    if (searchesAllWarehouses && !this.table.filter.trim()) return
    void this.searchAllWarehouse()
    if (!searchesAllWarehouses) void this.loadAvailabilityCount()
  }

  async reload(): Promise<void> {
    await Promise.all([this.pages.reload(), this.loadAvailabilityCount()])
  }

  viewItem(stockItem: StockItem): void {
    void viewItem(stockItem, this.reload)
  }

  async adjustItem(stockItem: StockItem): Promise<void> {
    if (await openAdjustmentDialog(stockItem)) await this.reload()
  }

  async openItemForm(cloneItem?: StockItem): Promise<void> {
    if (await openDialog(() => import('./form/ItemDialog.vue'), { cloneItem }, { size: 'lg' })) await this.reload()
  }

  async openImportForm(): Promise<void> {
    await openImport(LANG.IMPORT, 'Item Import')
    await this.reload()
  }

  async openExportForm(): Promise<void> {
    const { openExportDialog } = await import('./openExportDialog')
    await openExportDialog()
  }

  private loadWarehouseItems(): void {
    this.availabilityCount = undefined
    void this.applyFilter(this.itemFilter)
    void this.loadAvailabilityCount()
  }

  /** Without a search text or without `allWarehouse`, shows all items of the default warehouse. */
  private searchAllWarehouse(): Promise<void> {
    const searchText = this.allWarehouse && this.table.filter.trim()
    return this.applyFilter(searchText ? { allWarehousesText: searchText } : { Available: 'all' })
  }

  private filterDefaultWarehouseItems(filter: ItemFilter): Promise<void> {
    this.allWarehouse = false
    this.cancelReadsAndTimers('search')
    return this.applyFilter(filter)
  }

  private applyFilter(filter: ItemFilter): Promise<void> {
    this.itemFilter = filter
    return this.pages.search(filter)
  }

  private async loadAvailabilityCount(): Promise<void> {
    const request = ItemService.getItemsAvailailityCountByWarehouse({ warehouse_id: defaultWarehouse()!.uuid })
    const reply = await this.getAcceptedReply('counts', request, { isAccepted: containsList })
    if (reply) this.availabilityCount = reply.data?.[0]
  }
}
