import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { createStoredValue } from '@/common/session/storedValue'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { sendFollowUpWrites } from '@/common/ui/dialogs/followUpWrites'
import type { LinkedSite } from '../api/AuthService'
import { CategoryService } from '../api/CategoryService'
import { FormService } from '../api/FormService'
import { STOCK_CONSTANT } from '../records/constants'
import type { Draft } from '../records/node'
import { STOCK_NUMBER_PREFIXES, type Warehouse } from '../records/stock'
import { createSequence } from '../sequences/numberSequences'

export type AddWarehouse = (warehouse: Draft<Warehouse, 'Name'>) => Promise<ApiReply<Warehouse>>

/** Creates what a site needs to keep stock: a warehouse, forms, number sequences and two item categories. */
export class StockSetUp extends Controller {
  constructor(
    private readonly site: LinkedSite,
    private readonly addWarehouse?: AddWarehouse,
  ) {
    super()
  }

  async openNewWarehouseDialog(): Promise<void> {
    const isCreated = await openPrompt({
      heading: LANG.NEW_WAREHOUSE,
      fields: {
        Name: { type: 'text', label: LANG.NAME, initialValue: this.site.name },
        Address: { type: 'lines', label: LANG.ADDRESS },
        Description: { type: 'lines', label: LANG.DESCRIPTION },
      },
      okLabel: LANG.SAVE,
      cancelLabel: LANG.CLOSE,
      onSave: this.createWarehouse,
    })
    if (isCreated) location.hash = '#!/setup/warehouse'
  }

  async createDefaultCategories(): Promise<void> {
    const createCategoryAndSequence = async (Name: string) => {
      const addCategory = () => CategoryService.addItemCategory({ Name, Description: 'Default Category' })
      const category = (await this.sendWrite(`category ${Name}`, addCategory))?.data
      if (!category) return
      await sendFollowUpWrites(
        [{ name: Name, write: () => createSequence(category.Name) }],
        LANG.CATEGORY_WITHOUT_NUMBERS,
      )
    }
    await Promise.all(['Electrical', 'Mechanical'].map(createCategoryAndSequence))
  }

  private async createWarehouse(form: Draft<Warehouse, 'Name'>): Promise<boolean> {
    const { addWarehouse, site } = this
    const body = { ...form, created_by: getSignedInUser().id, site_id: site.ppm_site?.uuid, Active: true }
    const warehouse = addWarehouse && (await this.sendWrite('warehouse', () => addWarehouse(body)))?.data
    if (!warehouse) return false

    createStoredValue<Warehouse>('warehouse').set(warehouse)
    const types = Object.values(STOCK_CONSTANT.FORM_TYPE)
    const writes = [
      () => FormService.cloneAllForms({ types }),
      ...Object.entries(STOCK_NUMBER_PREFIXES).map((sequence) => () => createSequence(...sequence)),
    ].map((write) => ({ write }))
    await sendFollowUpWrites(writes, LANG.WAREHOUSE_WITHOUT_NUMBERS)
    return true
  }
}
