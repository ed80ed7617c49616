import { createServerObj } from '@/common/format/lookupMaps'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { withEmptied } from '@/common/society/jsonFields'
import { ask, confirmDeletion } from '@/common/ui/dialogs/ask'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { flatCategories } from '@/admin/services/flatCategories'
import { Screen } from '@/admin/shell/Screen'
import { Views } from '@/admin/shell/Views'
import type { BillingItem, PriceUnit } from './billingItem'
import { NewItemsController } from './NewItemsController'

/** Billing items by section, each priced by category of units. The service spells its deletions "delate". */
export class ConfigurationController extends Screen {
  readonly page = this.has(
    new Views(this.shell, {
      read: LANG.CONFIGURATION,
      create: LANG.CONFIGURE_BILLING,
      update: LANG.UPDATE_BILLING_CONFIGURATION,
    }),
  )
  readonly list = this.has(new LoadedList<BillingItem>(() => DataService.getRequest('billingItemList')))
  readonly prices = this.has(new LoadedList<PriceUnit, number>((id) => DataService.getRequest(at`priceUnit/${id}`)))
  readonly entry = this.has(new NewItemsController(() => this.returnToList()))
  /** A copy of the item that is open. */
  selected?: BillingItem

  override start(): void {
    this.list.table.groupBy = 'section'
    void this.list.load()
  }

  addItems(): void {
    this.page.show('create')
    void this.entry.loadDropDown()
  }

  async loadItem(item: BillingItem): Promise<void> {
    this.selected = { ...item }
    this.page.show('update')
    await Promise.all([this.prices.load(item.id), this.newest('categories', flatCategories.load())])
  }

  async updatebillingItem(): Promise<void> {
    const body = createServerObj(['id', 'name', 'section', 'column_name', 'tax'], this.selected!)
    if (await this.send('save', () => DataService.putRequest('updatebillingItem', withEmptied(body))))
      await this.list.reload()
  }

  async updateChildItem({ id, flat_category_id, ...row }: PriceUnit): Promise<void> {
    await ask({
      heading: flatCategories.nameOf(flat_category_id) || LANG.PRICE,
      fields: {
        unit: { type: 'text', label: LANG.UNIT_OF_PRICE, value: row.unit ?? '' },
        price: { type: 'amount', label: LANG.PRICE, value: row.price ?? undefined },
      },
      ok: LANG.SAVE,
      save: ({ unit, price }) => {
        const body = { id, unit, price, billing_item_id: this.selected!.id, flat_category_id }
        return this.changePrice(() => DataService.putRequest('updatepriceUnit', withEmptied(body)))
      },
    })
  }

  async deleteChildItem({ id, flat_category_id }: PriceUnit): Promise<void> {
    if (!(await mayDelete(flatCategories.nameOf(flat_category_id)))) return
    await this.changePrice(() => DataService.deleteRequest(at`delatePriceUnit/${id}`))
  }

  async deletebillingItem({ id, name }: BillingItem): Promise<void> {
    if (!(await mayDelete(name))) return
    if (await this.send('delete', () => DataService.deleteRequest(at`delateBillingItem/${id}`)))
      await this.list.reload()
  }

  private async changePrice(request: () => Promise<unknown>): Promise<boolean> {
    if (!(await this.send('price', request))) return false
    void this.prices.reload()
    return true
  }

  private returnToList(): void {
    this.page.close()
    void this.list.reload()
  }
}

const mayDelete = (name: string) => confirmDeletion([`${LANG.DELETE}: ${name}`])
