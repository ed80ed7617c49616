import { waitBriefly, ignoreFailure } from '@/common/http/quietly'
import { containsList, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { sendFollowUpWrites } from '@/common/ui/dialogs/followUp'
import { storedOwnSite } from '@/vantix/api/AuthService'
import { CategoryService } from '@/vantix/api/CategoryService'
import { SiteService } from '@/vantix/api/SiteService'
import { isSavedReply } from '@/vantix/frame/askAndStore'
import type { Category } from '@/vantix/records/node'
import { STOCK_SEQUENCES, type Warehouse } from '@/vantix/records/stock'
import { createSequence } from '@/vantix/sequences/sequenceSetup'
import { itemCategories } from '../lookups/lists'
import { setDefaultWarehouse, warehouses } from '../lookups/warehouses'
import { createOrUpdateWarehouse, createWarehouseFields, type WarehouseForm } from '../warehouses/addWarehouse'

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
    const fields = createWarehouseFields({ Name: getSignedInUser().society_name })
    const question = { heading: LANG.NEW_WAREHOUSE, fields, okLabel: LANG.SAVE, cancelLabel: LANG.CLOSE }
    if (await askQuestion({ ...question, onSave: this.createWarehouse })) this.done()
  }

  private async createWarehouse(form: WarehouseForm): Promise<boolean> {
    if (!storedOwnSite.get() && !(await this.createSite())) return false
    const add = async () => {
      // Only the answer to a first try may have been lost, and what belongs to the warehouse is still missing.
      const known = (await ignoreFailure(warehouses.loadLatest()))?.find(({ Name }) => Name === form.Name)
      return known ? { status: 'success' as const, data: known } : createOrUpdateWarehouse(form)
    }
    const after = ({ data }: ApiReply<Warehouse>) => this.equip(data)
    return Boolean(
      await this.sendWrite('warehouse', add, { isAccepted: isSavedReply, isRepeatable: true, afterAccepted: after }),
    )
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
        if (!isSavedReply(reply)) added.delete(Name)
        return reply
      }
      return { name: Name, write }
    })
    await sendFollowUpWrites(Object.entries(STOCK_SEQUENCES).map(numbering), LANG.WAREHOUSE_WITHOUT_NUMBERS)
    await sendFollowUpWrites(categories, LANG.WAREHOUSE_WITHOUT_NUMBERS, itemCategories.loadLatest)
    await sendFollowUpWrites(
      [...added].map((name) => numbering([name])),
      LANG.WAREHOUSE_WITHOUT_NUMBERS,
    )
    await waitBriefly(itemCategories.reload())
  }

  /** Looks for the record first: the frame may only have failed to read it, and a site must not get a second one. */
  private async createSite(): Promise<boolean> {
    const site_id = getSignedInUser().societyId
    const known = await this.acceptedReply('site', SiteService.getSiteBySiteId({ site_id }), {
      isAccepted: containsList,
    })
    if (!known) return false
    const add = () => SiteService.addSite({ site_id, active: true })
    const record = known.data?.[0] ?? (await this.sendWrite('site', add, { isAccepted: isSavedReply }))?.data
    if (record) storedOwnSite.set(record)
    return Boolean(record)
  }
}
