import { MarketService } from '@/admin/services/MarketService'
import { Controller } from '@/common/screen/Controller'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import type { Sort } from '@/common/ui/lists/Table'
import { uuidsOf, type Offer, type Shelf } from '../market'

export type OfferFilter = 'all' | 'publish' | 'block'

const ORDERS: Record<string, Sort> = {
  'high-price': { key: 'price', descending: true },
  'low-price': { key: 'price' },
  newest: { key: 'created_at', descending: true },
}

/** The offers of the selected category. The service says which are published; the blocked ones are among all. */
export class OffersController extends Controller {
  filterType: OfferFilter = 'all'

  private readonly storeAllItems: LoadedList<Offer> = this.addController(
    new LoadedList<Offer>(
      () => MarketService.getAllItem(...uuidsOf(this.shelf())),
      (offer) => this.filterType !== 'block' || Boolean(offer.block_by),
    ),
  )
  private readonly published = this.addController(
    new LoadedList<Offer>(() => MarketService.getPublishItemsOfCategory(...uuidsOf(this.shelf()))),
  )

  constructor(private readonly shelf: () => Shelf) {
    super()
  }

  get categoriesItem(): LoadedList<Offer> {
    return this.filterType === 'publish' ? this.published : this.storeAllItems
  }

  /** Empty while the list is as it came, or sorted by another column. */
  get orderMe(): string {
    const { key, descending } = this.categoriesItem.table.sort ?? {}
    return Object.entries(ORDERS).find(([, order]) => order.key === key && !order.descending === !descending)?.[0] ?? ''
  }

  async getAllItemsOfCategory(): Promise<void> {
    this.filterType = 'all'
    await this.storeAllItems.load()
  }

  async filterItem(type: OfferFilter): Promise<void> {
    this.filterType = type
    if (type === 'publish') await this.published.load()
  }

  orderItem(name: string): void {
    for (const { table } of [this.storeAllItems, this.published]) table.sort = ORDERS[name] ?? table.sort
  }

  /** A new or changed offer goes to the end. */
  keep(offer: Offer): void {
    this.filterType = 'all'
    this.storeAllItems.rows = [...this.storeAllItems.rows.filter(({ uuid }) => uuid !== offer.uuid), offer]
  }
}
