import { readBeforeWrite } from '@/common/http/current'
import { containsList, parseListReply, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { popupMsg } from '@/common/ui/messages'
import { MarketService } from '@/admin/services/MarketService'
import { DEFAULT_MARKET, type Category, type Market } from './market'

/** The society's market and its categories. */
export class CategoriesController extends Controller {
  market?: Market
  /** The order that was dragged and is not saved yet. */
  categoryArrayOrder?: Category[]
  readonly list = this.addController(new LoadedList<Category>(this.requestCategories))

  constructor(private readonly select: (category?: Category) => unknown) {
    super()
  }

  get categoryArray(): Category[] {
    return this.categoryArrayOrder ?? this.list.rows
  }

  async getCategories(): Promise<void> {
    if (!(await (this.list.lastRequest ? this.list.reload() : this.list.load()))) return
    const { rows } = this.list
    // An order that is not saved yet outlasts a new name.
    this.categoryArrayOrder = this.categoryArrayOrder && inOrderOf(this.categoryArrayOrder, rows)
    this.select(rows[0])
  }

  /** Without a category, a new one. */
  async editCategory(category?: Category): Promise<void> {
    const needed = LANG.PLEASE_FILL_THE_CATEGORY_FORM
    await askQuestion({
      heading: category ? LANG.RENAME_CATEGORY : LANG.ADD_CATEGORY,
      fields: { name: { type: 'text', label: LANG.NAME, required: needed, initialValue: category?.name } },
      okLabel: LANG.SAVE,
      onSave: ({ name }) =>
        category
          ? this.updateAllCategory(`rename ${category.uuid}`, async () => [{ name, uuid: category.uuid }])
          : this.addNewCategory(name),
    })
  }

  move(from: number, to: number): void {
    const moved = this.categoryArray[from]
    if (moved && this.categoryArray[to])
      this.categoryArrayOrder = this.categoryArray.toSpliced(from, 1).toSpliced(to, 0, moved)
  }

  async onClickUpdateCategory(): Promise<void> {
    const { categoryArray, categoryArrayOrder } = this
    const ordered = async () => {
      const now = getRowsOrThrow<Category>(await readBeforeWrite(this.requestCategories()))
      return inOrderOf(categoryArray, now).map((category, order) => ({ ...category, order }))
    }
    const isSaved = await this.updateAllCategory('order', ordered)
    // They may have been dragged on meanwhile.
    if (!isSaved || categoryArrayOrder !== this.categoryArrayOrder) return
    this.list.rows = categoryArray
    this.dropOrder()
  }

  dropOrder(): void {
    this.categoryArrayOrder = undefined
  }

  private async requestCategories(): Promise<unknown> {
    if (!this.market) {
      const reply = await this.getMarketPlaceOfSociety()
      this.market = parseListReply<Market>(reply).rows[0]
      if (!this.market) return reply
    }
    return MarketService.getCategories(this.market.uuid)
  }

  /** A society that has no market gets one. A refused list is not an empty one, and must not lead to a second. */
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
      this.list.rows.push(reply.data)
      this.categoryArrayOrder?.push(reply.data)
      if (this.list.rows.length === 1) this.select(reply.data)
    }
    return Boolean(reply)
  }

  private async updateAllCategory(name: string, changed: () => Promise<Category[]>): Promise<boolean> {
    const request = async (): Promise<ApiReply> =>
      MarketService.updateCategory(this.market!.uuid, { params: await changed() })
    if (!(await this.sendWrite(name, request))) return false
    void this.getCategories()
    return true
  }
}

/** As `order` has them. What a colleague has added since comes last. */
function inOrderOf(order: readonly Category[], rows: readonly Category[]): Category[] {
  const places = new Map(order.map(({ uuid }, at) => [uuid, at]))
  const placeOf = ({ uuid }: Category) => places.get(uuid) ?? order.length
  return rows.toSorted((one, other) => placeOf(one) - placeOf(other))
}
