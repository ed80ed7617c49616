import { MarketService } from '@/admin/services/MarketService'
import { Controller } from '@/common/screen/Controller'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import type { Sort } from '@/common/ui/lists/Table'
import { getPathUuids, type Offer, type MarketCategory } from '../market'

export type OfferFilter = 'all' | 'publish' | 'block'

const SORT_ORDERS: Record<string, Sort> = {
  'high-price': { key: 'price', descending: true },
  'low-price': { key: 'price' },
  newest: { key: 'created_at', descending: true },
}

/** The offers of a category. Published offers have their own request. Blocked offers are selected from all offers. */
export class OffersController extends Controller {
  filterType: OfferFilter = 'all'

  private readonly storeAllItems: LoadedList<Offer> = this.addController(
    new LoadedList<Offer>(
      () => MarketService.getAllItem(...getPathUuids(this.getMarketCategory())),
      (offer) => this.filterType !== 'block' || Boolean(offer.block_by),
    ),
  )
  private readonly publishedOffers = this.addController(
    new LoadedList<Offer>(() => MarketService.getPublishItemsOfCategory(...getPathUuids(this.getMarketCategory()))),
  )

  constructor(private readonly getMarketCategory: () => MarketCategory) {
    super()
  }

  get categoriesItem(): LoadedList<Offer> {
    return this.filterType === 'publish' ? this.publishedOffers : this.storeAllItems
  }

  /** The key of the current sort order in `SORT_ORDERS`, or an empty text if it isn't one of them. */
  get orderMe(): string {
    const { key, descending } = this.categoriesItem.table.sort ?? {}
    return (
      Object.entries(SORT_ORDERS).find(([, order]) => order.key === key && !order.descending === !descending)?.[0] ?? ''
    )
  }

  async getAllItemsOfCategory(): Promise<void> {
    this.filterType = 'all'
    await this.storeAllItems.load()
  }

  async filterItem(type: OfferFilter): Promise<void> {
    this.filterType = type
    if (type === 'publish') await this.publishedOffers.load()
  }

  orderItem(name: string): void {
    for (const { table } of [this.storeAllItems, this.publishedOffers]) table.sort = SORT_ORDERS[name] ?? table.sort
  }

  showAllWithSavedOffer(offer: Offer): void {
    this.filterType = 'all'
    this.storeAllItems.rows = [...this.storeAllItems.rows.filter(({ uuid }) => uuid !== offer.uuid), offer]
  }
}
