import { createServerObj } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { undefinedToNull } from '@/common/society/jsonFields'
import { openPrompt, confirmDeletion } from '@/common/ui/dialogs/ask'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { flatCategories } from '@/admin/services/flatCategories'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { ViewStack } from '@/admin/shell/ViewStack'
import type { BillingItem, PriceUnit } from './billingItem'
import { NewItemsController } from './NewItemsController'

/**
 * The billing items, grouped by section. Each item has a price for every unit category. The service's addresses for
 * deletions really contain "delate".
 */
export class ConfigurationController extends AdminScreen {
  readonly page = this.addController(
    new ViewStack(this.shell, {
      read: LANG.CONFIGURATION,
      create: LANG.CONFIGURE_BILLING,
      update: LANG.UPDATE_BILLING_CONFIGURATION,
    }),
  )
  readonly list = this.addController(new LoadedList<BillingItem>(() => DataService.getRequest('billingItemList')))
  readonly prices = this.addController(
    new LoadedList<PriceUnit, number>((id) => DataService.getRequest(encodedPath`priceUnit/${id}`)),
  )
  readonly newItemsForm = this.addController(new NewItemsController())
  /** The open item with the changes that were made in the form. `originalItem` is the same item without them. */
  selected?: BillingItem
  private originalItem?: BillingItem

  override start(): void {
    this.list.table.groupBy = 'section'
    void this.list.load()
  }

  openNewItemsForm(): void {
    this.page.show('create')
    void this.newItemsForm.loadDropDown()
  }

  async saveNewItems(): Promise<void> {
    if (await this.page.closeAfterSave(this.newItemsForm.addBillConfig())) await this.list.reload()
  }

  async loadItem(item: BillingItem): Promise<void> {
    this.selected = { ...item }
    this.originalItem = item
    this.page.show('update')
    await Promise.all([this.prices.load(item.id), this.getResultIfLatest('categories', flatCategories.load())])
  }

  async updatebillingItem(): Promise<void> {
    const { originalItem, selected } = this
    const mergeAndSaveItem = async () => {
      const item = mergeChanges(await this.list.loadCurrentVersion(originalItem!), originalItem, { ...selected! })
      const body = createServerObj(['id', 'name', 'section', 'column_name', 'tax'], item)
      return DataService.putRequest('updatebillingItem', undefinedToNull(body))
    }
    if (!(await this.sendWrite(`save ${selected!.id}`, mergeAndSaveItem))) return
    if (originalItem === this.originalItem) this.originalItem = selected
    await this.list.reload()
  }

  async updateChildItem(row: PriceUnit): Promise<void> {
    const { id, flat_category_id } = row
    const billing_item_id = this.selected!.id
    await openPrompt({
      heading: flatCategories.getName(flat_category_id) || LANG.PRICE,
      fields: createPriceFields(row),
      okLabel: LANG.SAVE,
      onSave: (form) =>
        this.sendPriceChange(id, async () => {
          const currentForm = createForm(createPriceFields(await this.prices.loadCurrentVersion(row)))
          const { unit, price } = mergeChanges(currentForm, createForm(createPriceFields(row)), form)
          const body = { id, unit, price, billing_item_id, flat_category_id }
          return DataService.putRequest('updatepriceUnit', undefinedToNull(body))
        }),
    })
  }

  async deleteChildItem({ id, flat_category_id }: PriceUnit): Promise<void> {
    if (!(await confirmDeletionOf(flatCategories.getName(flat_category_id)))) return
    await this.sendPriceChange(id, () => DataService.deleteRequest(encodedPath`delatePriceUnit/${id}`))
  }

  async deletebillingItem({ id, name }: BillingItem): Promise<void> {
    if (!(await confirmDeletionOf(name))) return
    if (await this.sendWrite(`delete ${id}`, () => DataService.deleteRequest(encodedPath`delateBillingItem/${id}`)))
      await this.list.reload()
  }

  private async sendPriceChange(id: number, request: () => Promise<unknown>): Promise<boolean> {
    if (!(await this.sendWrite(`price ${id}`, request))) return false
    void this.prices.reload()
    return true
  }
}

const createPriceFields = ({ unit, price }: PriceUnit) =>
  ({
    unit: { type: 'text', label: LANG.UNIT_OF_PRICE, initialValue: unit ?? '' },
    price: { type: 'amount', label: LANG.PRICE, initialValue: price ?? undefined },
  }) as const satisfies Fields

const confirmDeletionOf = (name: string) => confirmDeletion([`${LANG.DELETE}: ${name}`])
