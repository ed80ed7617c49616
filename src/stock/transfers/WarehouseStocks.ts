import { watch } from 'vue'
import { parseAmount } from '@/common/format/money'
import { ignoreFailure } from '@/common/http/quietly'
import { isSuccess } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { ItemService } from '../api/ItemService'

/** What one side of a transfer holds of the items on its lines. It follows the warehouse and the items. */
export class WarehouseStocks extends Controller {
  private held: Record<string, number | undefined> = {}
  private readonly asked = new Map<string, Promise<void>>()

  constructor(
    private readonly warehouse: () => string | undefined,
    private readonly items: () => string[],
  ) {
    super()
  }

  override start(): void {
    const now = { flush: 'sync' } as const
    this.onEnd(watch(this.warehouse, this.reloadShownData, now))
    this.onEnd(watch(this.items, this.readMissing, now))
  }

  /** Undefined until it is read; 0 where that failed. */
  of(item: string): number | undefined {
    return this.held[item]
  }

  async renewed(): Promise<void> {
    this.reloadShownData()
    await Promise.all(this.asked.values())
  }

  override reloadShownData(): void {
    this.cancelPending(...this.asked.keys())
    this.asked.clear()
    this.held = {}
    this.readMissing()
  }

  private readMissing(): void {
    const warehouse = this.warehouse()
    const items = this.items()
    // An item that is chosen again is read again, which is the way out of a read that failed.
    for (const item of this.asked.keys()) if (!items.includes(item)) this.asked.delete(item)
    for (const item of items)
      if (warehouse && !this.asked.has(item)) this.asked.set(item, this.readOne(warehouse, item))
  }

  private async readOne(warehouse_id: string, item_id: string): Promise<void> {
    const request = ignoreFailure(ItemService.getItemStockAtWarehouse({ warehouse_id, item_id }))
    const counted = request.then((reply) => (isSuccess(reply) ? parseAmount(reply?.data?.[0]?.Stock) : 0))
    const stock = await this.latestResult(item_id, counted)
    if (stock !== undefined) this.held[item_id] = stock
  }
}
