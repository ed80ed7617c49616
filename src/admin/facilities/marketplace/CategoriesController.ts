import { loadOrThrow } from '@/common/http/currentVersion'
import { containsList, parseListReply, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { popupMsg } from '@/common/ui/messages'
import { MarketService } from '@/admin/services/MarketService'
import { DEFAULT_MARKET, type Category, type Market } from './market'

export class CategoriesController extends Controller {
  market?: Market
  /** The categories in their new order, until that order is saved or discarded. */
  categoryArrayOrder?: Category[]
  readonly categoryList = this.addController(new LoadedList<Category>(this.requestMarketAndCategories))

  constructor(private readonly onSelect: (category?: Category) => unknown) {
    super()
  }

  get categoryArray(): Category[] {
    return this.categoryArrayOrder ?? this.categoryList.rows
  }

  async getCategories(): Promise<void> {
    if (!(await (this.categoryList.lastRequest ? this.categoryList.reload() : this.categoryList.load()))) return
    const { rows } = this.categoryList
    // Keeps an unsaved order when the list is loaded again, for example after a category was renamed.
    this.categoryArrayOrder = this.categoryArrayOrder && sortInOrderOf(this.categoryArrayOrder, rows)
    this.onSelect(rows[0])
  }

  async editCategory(category?: Category): Promise<void> {
    const requiredMessage = LANG.PLEASE_FILL_THE_CATEGORY_FORM
    await openPrompt({
      heading: category ? LANG.RENAME_CATEGORY : LANG.ADD_CATEGORY,
      fields: { name: { type: 'text', label: LANG.NAME, required: requiredMessage, initialValue: category?.name } },
      okLabel: LANG.SAVE,
      onSave: ({ name }) =>
        category
          ? this.updateAllCategory(`rename ${category.uuid}`, async () => [{ name, uuid: category.uuid }])
          : this.addNewCategory(name),
    })
  }

  moveCategory(from: number, to: number): void {
    const movedCategory = this.categoryArray[from]
    if (movedCategory && this.categoryArray[to])
      this.categoryArrayOrder = this.categoryArray.toSpliced(from, 1).toSpliced(to, 0, movedCategory)
  }

  async onClickUpdateCategory(): Promise<void> {
    const { categoryArray, categoryArrayOrder } = this
    const loadCategoriesInNewOrder = async () => {
      const currentRows = getRowsOrThrow<Category>(await loadOrThrow(this.requestMarketAndCategories()))
      return sortInOrderOf(categoryArray, currentRows).map((category, order) => ({ ...category, order }))
    }
    const isSaved = await this.updateAllCategory('order', loadCategoriesInNewOrder)
    // If the person has changed the order again during the save, keep the newer order.
    if (!isSaved || categoryArrayOrder !== this.categoryArrayOrder) return
    this.categoryList.rows = categoryArray
    this.discardOrder()
  }

  discardOrder(): void {
    this.categoryArrayOrder = undefined
  }

  private async requestMarketAndCategories(): Promise<unknown> {
    if (!this.market) {
      const reply = await this.getMarketPlaceOfSociety()
      this.market = parseListReply<Market>(reply).rows[0]
      if (!this.market) return reply
    }
    return MarketService.getCategories(this.market.uuid)
  }

  /**
   * Creates a market if the society has none. If the service refuses the list of markets, none is created, because the
   * society may already have one.
   */
  private async getMarketPlaceOfSociety(): Promise<unknown> {
    const reply = await MarketService.getMarketPlace()
    if (!containsList(reply) || parseListReply(reply).rows.length) return reply
    await MarketService.addMarketPlaceForSociety({ param: DEFAULT_MARKET })
    return MarketService.getMarketPlace()
  }

  private async addNewCategory(name: string): Promise<boolean> {
    const { market } = this
    if (!market) {
      popupMsg({ warning: LANG.MARKET_NOT_INITIALISED })
      return false
    }
    const body = { param: { name }, societyUUID: market.society_uuid }
    const reply = await this.sendWrite('add', () => MarketService.addCategory<Category>(market.uuid, body))
    if (reply?.data) {
      this.categoryList.rows.push(reply.data)
      this.categoryArrayOrder?.push(reply.data)
      if (this.categoryList.rows.length === 1) this.onSelect(reply.data)
    }
    return Boolean(reply)
  }

  private async updateAllCategory(name: string, createChangedCategories: () => Promise<Category[]>): Promise<boolean> {
    const request = async (): Promise<ApiReply> =>
      MarketService.updateCategory(this.market!.uuid, { params: await createChangedCategories() })
    if (!(await this.sendWrite(name, request))) return false
    void this.getCategories()
    return true
  }
}

/** Sorts `rows` in the order of `orderedCategories`. New categories that a colleague has added come last. */
function sortInOrderOf(orderedCategories: readonly Category[], rows: readonly Category[]): Category[] {
  const positions = new Map(orderedCategories.map(({ uuid }, at) => [uuid, at]))
  const getPosition = ({ uuid }: Category) => positions.get(uuid) ?? orderedCategories.length
  return rows.toSorted((one, other) => getPosition(one) - getPosition(other))
}
