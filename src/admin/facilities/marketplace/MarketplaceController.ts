import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { MarketService } from '@/admin/services/MarketService'
import { AdminScreen } from '@/admin/shell/Screen'
import { ViewStack } from '@/admin/shell/Views'
import { CategoriesController } from './CategoriesController'
import { uuidsOf, type Category, type Figures, type Offer, type Shelf } from './market'
import { AppUsersController } from './moderation/AppUsersController'
import { ModerationController } from './moderation/ModerationController'
import { OfferFormController } from './offers/OfferFormController'
import { OffersController } from './offers/OffersController'

export type Tab = 'dashboard' | 'category' | 'user'

/** The society's marketplace: its categories, the offers of the selected one, and the people who use it. */
export class MarketplaceController extends AdminScreen {
  showtab: Tab = 'dashboard'
  categoryName?: Category

  readonly page = this.addController(
    new ViewStack(this.shell, { read: LANG.MARKETPLACE, form: LANG.OFFER, offer: LANG.OFFER }),
  )
  readonly categories: CategoriesController = this.addController(new CategoriesController(this.selectedCategory))
  readonly offers: OffersController = this.addController(new OffersController(this.shelf))
  readonly form: OfferFormController = this.addController(new OfferFormController(this.shelf))
  readonly moderation: ModerationController = this.addController(new ModerationController(this.shelf, this.showChanged))
  readonly users: AppUsersController = this.addController(new AppUsersController(() => this.categories.market!))
  readonly figures = this.addController(
    new LoadedRecord(
      () => MarketService.getAdminDashboardData(...uuidsOf(this.shelf())),
      ({ data }: ApiReply) => data as Figures | undefined,
    ),
  )
  readonly trendingItemsOfCategory = this.addController(
    new LoadedRecord(() => MarketService.getTrendingItemOfCategory(...uuidsOf(this.shelf())), getRowsIfList<Offer>),
  )

  override start(): void {
    const changed = () => Boolean(this.categories.categoryArrayOrder)
    const behind = () => this.showtab !== 'dashboard'
    this.onEnd(askBeforeDiscarding(changed, this.categories.dropOrder, behind))
    void this.users.getUsersList()
    void this.categories.getCategories()
  }

  async show(tab: Tab): Promise<void> {
    this.showtab = tab
    if (tab === 'user' && this.categories.market) await this.users.getAllAppUsers(0)
  }

  async selectedCategory(category?: Category): Promise<void> {
    this.categoryName = category
    if (category) await Promise.all([this.offers.getAllItemsOfCategory(), this.loadDashboard()])
  }

  /** Without an offer, a new one. */
  editItem(offer?: Offer): void {
    this.form.open(offer)
    this.page.showOnTop('form')
  }

  async saveOffer(): Promise<void> {
    const { categoryName } = this
    const isHere = this.page.createStayCheck()
    const reply = await this.form.save()
    // The person may have gone on meanwhile.
    if (!reply || categoryName !== this.categoryName) return
    if (reply.data) this.offers.keep(reply.data)
    else void this.offers.getAllItemsOfCategory()
    if (isHere()) this.showOffers()
  }

  async selectedItemShow(offer: Offer): Promise<void> {
    this.page.show('offer')
    await this.moderation.open(offer)
  }

  private shelf(): Shelf {
    return { market: this.categories.market!, category: this.categoryName! }
  }

  private async loadDashboard(): Promise<void> {
    await Promise.all([this.figures.load(), this.trendingItemsOfCategory.load()])
  }

  private showChanged(): void {
    void this.offers.getAllItemsOfCategory()
    this.showOffers()
  }

  private showOffers(): void {
    this.showtab = 'category'
    this.page.show('read')
    void this.loadDashboard()
  }
}
