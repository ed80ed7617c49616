import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { MarketService } from '@/admin/services/MarketService'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { ViewStack } from '@/admin/shell/ViewStack'
import { CategoriesController } from './CategoriesController'
import { getPathUuids, type Category, type Figures, type Offer, type MarketCategory } from './market'
import { AppUsersController } from './moderation/AppUsersController'
import { ModerationController } from './moderation/ModerationController'
import { OfferFormController } from './offers/OfferFormController'
import { OffersController } from './offers/OffersController'

export type Tab = 'dashboard' | 'category' | 'user'

export class MarketplaceController extends AdminScreen {
  showtab: Tab = 'dashboard'
  categoryName?: Category

  readonly page = this.addController(
    new ViewStack(this.shell, { read: LANG.MARKETPLACE, form: LANG.OFFER, offer: LANG.OFFER }),
  )
  readonly categories: CategoriesController = this.addController(new CategoriesController(this.selectedCategory))
  readonly offers: OffersController = this.addController(new OffersController(this.getMarketCategory))
  readonly offerForm: OfferFormController = this.addController(new OfferFormController(this.getMarketCategory))
  readonly moderation: ModerationController = this.addController(
    new ModerationController(this.getMarketCategory, this.reloadAndShowOfferList),
  )
  readonly appUsers: AppUsersController = this.addController(new AppUsersController(() => this.categories.market!))
  readonly figures = this.addController(
    new LoadedRecord(
      () => MarketService.getAdminDashboardData(...getPathUuids(this.getMarketCategory())),
      ({ data }: ApiReply) => data as Figures | undefined,
    ),
  )
  readonly trendingItemsOfCategory = this.addController(
    new LoadedRecord(
      () => MarketService.getTrendingItemOfCategory(...getPathUuids(this.getMarketCategory())),
      getRowsIfList<Offer>,
    ),
  )

  override start(): void {
    const hasUnsavedOrder = () => Boolean(this.categories.categoryArrayOrder)
    const isOrderHidden = () => this.showtab !== 'dashboard'
    this.onEnd(askBeforeDiscarding(hasUnsavedOrder, this.categories.discardOrder, isOrderHidden))
    void this.appUsers.getUsersList()
    void this.categories.getCategories()
  }

  async openTab(tab: Tab): Promise<void> {
    this.showtab = tab
    if (tab === 'user' && this.categories.market) await this.appUsers.getAllAppUsers(0)
  }

  async selectedCategory(category?: Category): Promise<void> {
    this.categoryName = category
    if (category) await Promise.all([this.offers.getAllItemsOfCategory(), this.loadCategoryFigures()])
  }

  editItem(offer?: Offer): void {
    this.offerForm.resetForm(offer)
    this.page.showSubview('form')
  }

  async saveOffer(): Promise<void> {
    const categoryBefore = this.categoryName
    const isViewStillOpen = this.page.createStillOpenCheck()
    const reply = await this.offerForm.saveOffer()
    // If the person has chosen another category during the save, its offers stay on screen.
    if (!reply || categoryBefore !== this.categoryName) return
    if (reply.data) this.offers.showAllWithSavedOffer(reply.data)
    else void this.offers.getAllItemsOfCategory()
    if (isViewStillOpen()) this.returnToOfferList()
  }

  async selectedItemShow(offer: Offer): Promise<void> {
    this.page.show('offer')
    await this.moderation.showOfferWithReactions(offer)
  }

  private getMarketCategory(): MarketCategory {
    return { market: this.categories.market!, category: this.categoryName! }
  }

  private async loadCategoryFigures(): Promise<void> {
    await Promise.all([this.figures.load(), this.trendingItemsOfCategory.load()])
  }

  private reloadAndShowOfferList(): void {
    void this.offers.getAllItemsOfCategory()
    this.returnToOfferList()
  }

  private returnToOfferList(): void {
    this.showtab = 'category'
    this.page.show('read')
    void this.loadCategoryFigures()
  }
}
