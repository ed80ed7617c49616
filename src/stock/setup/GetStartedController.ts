import { isList } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { signedInUser } from '@/common/session/session'
import { ask } from '@/common/ui/dialogs/ask'
import { ownSiteRecord } from '@/vantix/api/AuthService'
import { CategoryService } from '@/vantix/api/CategoryService'
import { SiteService } from '@/vantix/api/SiteService'
import { isStored } from '@/vantix/frame/askAndStore'
import { STOCK_SEQUENCES } from '@/vantix/records/stock'
import { createSequence } from '@/vantix/sequences/sequenceSetup'
import { itemCategories } from '../lookups/lists'
import { setDefaultWarehouse } from '../lookups/warehouses'
import { createOrUpdateWarehouse, warehouseFields, type WarehouseForm } from '../warehouses/addWarehouse'

const DEFAULT_CATEGORIES = ['Electrical', 'Mechanical']

/** Gives a site its first warehouse, its number sequences and two item categories. */
export class GetStartedController extends Controller {
  /** `done` has the frame read the site anew, which also copies the stock forms into it. */
  constructor(private readonly done: () => unknown) {
    super()
  }

  async getStarted(): Promise<void> {
    const fields = warehouseFields({ Name: signedInUser().society_name })
    const question = { heading: LANG.NEW_WAREHOUSE, fields, ok: LANG.SAVE, cancel: LANG.CLOSE }
    if (await ask({ ...question, save: this.createWarehouse })) this.done()
  }

  private async createWarehouse(form: WarehouseForm): Promise<boolean> {
    if (!ownSiteRecord.get() && !(await this.createSite())) return false
    const reply = await this.send('warehouse', () => createOrUpdateWarehouse(form), { accepted: isStored })
    if (!reply) return false
    setDefaultWarehouse(reply.data)
    const numberings = Object.entries(STOCK_SEQUENCES).map(([type, initial]) => this.number(type, initial))
    await Promise.all([...numberings, this.createCategories()])
    return true
  }

  /** Looks for the record first: the frame may only have failed to read it, and a site must not get a second one. */
  private async createSite(): Promise<boolean> {
    const site_id = signedInUser().societyId
    const known = await this.read('site', SiteService.getSiteBySiteId({ site_id }), { accepted: isList })
    if (!known) return false
    const add = () => SiteService.addSite({ site_id, active: true })
    const record = known.data?.[0] ?? (await this.send('site', add, { accepted: isStored }))?.data
    if (record) ownSiteRecord.set(record)
    return Boolean(record)
  }

  private async createCategories(): Promise<void> {
    const present = await this.newest('categories', itemCategories.load())
    if (!present) return
    for (const Name of DEFAULT_CATEGORIES.filter((name) => !present.some((category) => category.Name === name))) {
      const add = () => CategoryService.addItemCategory({ Name, Description: 'Default Category' })
      if (await this.send(Name, add, { accepted: isStored })) await this.number(Name)
    }
    await itemCategories.reload()
  }

  private number(type: string, initial?: string) {
    return this.send(type, () => createSequence(type, initial))
  }
}
