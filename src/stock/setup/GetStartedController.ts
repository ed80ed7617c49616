import { briefly, quietly } from '@/common/http/quietly'
import { isList, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { signedInUser } from '@/common/session/session'
import { ask } from '@/common/ui/dialogs/ask'
import { followUp } from '@/common/ui/dialogs/followUp'
import { ownSiteRecord } from '@/vantix/api/AuthService'
import { CategoryService } from '@/vantix/api/CategoryService'
import { SiteService } from '@/vantix/api/SiteService'
import { isStored } from '@/vantix/frame/askAndStore'
import type { Category } from '@/vantix/records/node'
import { STOCK_SEQUENCES, type Warehouse } from '@/vantix/records/stock'
import { createSequence } from '@/vantix/sequences/sequenceSetup'
import { itemCategories } from '../lookups/lists'
import { setDefaultWarehouse, warehouses } from '../lookups/warehouses'
import { createOrUpdateWarehouse, warehouseFields, type WarehouseForm } from '../warehouses/addWarehouse'

const DEFAULT_CATEGORIES = ['Electrical', 'Mechanical']

const numbering = ([type, initial]: [type: string, initial?: string]) => ({
  name: initial ?? type,
  write: () => createSequence(type, initial),
})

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
    const add = async () => {
      // Only the answer to a first try may have been lost, and what belongs to the warehouse is still missing.
      const known = (await quietly(warehouses.renewed()))?.find(({ Name }) => Name === form.Name)
      return known ? { status: 'success' as const, data: known } : createOrUpdateWarehouse(form)
    }
    const after = ({ data }: ApiReply<Warehouse>) => this.equip(data)
    return Boolean(await this.send('warehouse', add, { accepted: isStored, repeatable: true, after }))
  }

  /** Adds what belongs to a first warehouse. */
  private async equip(warehouse?: Warehouse): Promise<void> {
    setDefaultWarehouse(warehouse)
    const added = new Set<string>()
    const categories = DEFAULT_CATEGORIES.map((Name) => {
      const write = async (present: readonly Category[]) => {
        if (present.some((category) => category.Name === Name)) return present
        added.add(Name)
        const reply = await CategoryService.addItemCategory({ Name, Description: 'Default Category' })
        if (!isStored(reply)) added.delete(Name)
        return reply
      }
      return { name: Name, write }
    })
    await followUp(Object.entries(STOCK_SEQUENCES).map(numbering), LANG.WAREHOUSE_WITHOUT_NUMBERS)
    await followUp(categories, LANG.WAREHOUSE_WITHOUT_NUMBERS, itemCategories.renewed)
    await followUp(
      [...added].map((name) => numbering([name])),
      LANG.WAREHOUSE_WITHOUT_NUMBERS,
    )
    await briefly(itemCategories.reload())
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
}
