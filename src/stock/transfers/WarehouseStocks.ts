import { watch } from 'vue'
import { parseAmount } from '@/common/format/money'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { isSuccess } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { ItemService } from '../api/ItemService'

/** The stock of a transfer's items in one of its two warehouses. Loaded again if another warehouse is chosen. */
export class WarehouseStocks extends Controller {
  private stocks: Record<string, number | undefined> = {}
  private readonly requests = new Map<string, Promise<void>>()

  constructor(
    private readonly getWarehouseUuid: () => string | undefined,
    private readonly getItemUuids: () => string[],
  ) {
    super()
  }

  override start(): void {
    const watchOptions = { flush: 'sync' } as const
    this.onEnd(watch(this.getWarehouseUuid, this.reloadShownData, watchOptions))
    this.onEnd(watch(this.getItemUuids, this.loadMissingStocks, watchOptions))
  }

  /** Undefined until the stock is loaded; 0 if the request failed. */
  getStockQuantity(item: string): number | undefined {
    return this.stocks[item]
  }

  async reloadAndWait(): Promise<void> {
    this.reloadShownData()
    await Promise.all(this.requests.values())
  }

  override reloadShownData(): void {
    this.cancelReadsAndTimers(...this.requests.keys())
    this.requests.clear()
    this.stocks = {}
    this.loadMissingStocks()
  }

  private loadMissingStocks(): void {
    const warehouse = this.getWarehouseUuid()
    const items = this.getItemUuids()
    // Forgets the items that are no longer on a line. If the person chooses such an item again, its stock is loaded
    // again.
    for (const item of this.requests.keys()) if (!items.includes(item)) this.requests.delete(item)
    for (const item of items)
      if (warehouse && !this.requests.has(item)) this.requests.set(item, this.loadStock(warehouse, item))
  }

  private async loadStock(warehouse_id: string, item_id: string): Promise<void> {
    const request = ignoreFailure(ItemService.getItemStockAtWarehouse({ warehouse_id, item_id }))
    const parsedStock = request.then((reply) => (isSuccess(reply) ? parseAmount(reply?.data?.[0]?.Stock) : 0))
    const stock = await this.getResultIfLatest(item_id, parsedStock)
    if (stock !== undefined) this.stocks[item_id] = stock
  }
}
