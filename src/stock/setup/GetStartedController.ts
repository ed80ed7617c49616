import { waitBriefly, ignoreFailure } from '@/common/http/ignoreFailure'
import { containsList, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { sendFollowUpWrites } from '@/common/ui/dialogs/followUpWrites'
import { storedOwnSocietySite } from '@/vantix/api/AuthService'
import { CategoryService } from '@/vantix/api/CategoryService'
import { SiteService } from '@/vantix/api/SiteService'
import { isSavedReply } from '@/vantix/frame/askAndSave'
import type { Category } from '@/vantix/records/node'
import { STOCK_NUMBER_PREFIXES, type Warehouse } from '@/vantix/records/stock'
import { createSequence } from '@/vantix/sequences/numberSequences'
import { itemCategories } from '../lookups/lists'
import { setDefaultWarehouse, warehouses } from '../lookups/warehouses'
import { createOrUpdateWarehouse, createWarehouseFields, type WarehouseForm } from '../warehouses/openWarehouseDialog'

const DEFAULT_CATEGORIES = ['Electrical', 'Mechanical']

const createSequenceWrite = ([type, initial]: [type: string, initial?: string]) => ({
  name: initial ?? type,
  write: () => createSequence(type, initial),
})

/** Creates the first warehouse of a site, its number sequences and two item categories. */
export class GetStartedController extends Controller {
  /** `onFinished` must call `loadSite`, because this call makes the service create the forms of a new site. */
  constructor(private readonly onFinished: () => unknown) {
    super()
  }

  async getStarted(): Promise<void> {
    const fields = createWarehouseFields({ Name: getSignedInUser().society_name })
    const question = { heading: LANG.NEW_WAREHOUSE, fields, okLabel: LANG.SAVE, cancelLabel: LANG.CLOSE }
    if (await openPrompt({ ...question, onSave: this.createWarehouse })) this.onFinished()
  }

  private async createWarehouse(form: WarehouseForm): Promise<boolean> {
    if (!storedOwnSocietySite.get() && !(await this.findOrCreateSite())) return false
    const addUnlessStored = async () => {
      // If the response to an earlier attempt was lost, the warehouse may already be stored. Then only its sequences
      // and categories are missing, so the stored warehouse is used.
      const existingWarehouse = (await ignoreFailure(warehouses.loadLatest()))?.find(({ Name }) => Name === form.Name)
      return existingWarehouse ? { status: 'success' as const, data: existingWarehouse } : createOrUpdateWarehouse(form)
    }
    const addDefaults = ({ data }: ApiReply<Warehouse>) => this.addSequencesAndCategories(data)
    return Boolean(
      await this.sendWrite('warehouse', addUnlessStored, {
        isAccepted: isSavedReply,
        isRepeatable: true,
        afterAccepted: addDefaults,
      }),
    )
  }

  private async addSequencesAndCategories(warehouse?: Warehouse): Promise<void> {
    setDefaultWarehouse(warehouse)
    const addedCategories = new Set<string>()
    const categories = DEFAULT_CATEGORIES.map((Name) => {
      const write = async (existingCategories: readonly Category[]) => {
        if (existingCategories.some((category) => category.Name === Name)) return existingCategories
        addedCategories.add(Name)
        const reply = await CategoryService.addItemCategory({ Name, Description: 'Default Category' })
        if (!isSavedReply(reply)) addedCategories.delete(Name)
        return reply
      }
      return { name: Name, write }
    })
    await sendFollowUpWrites(
      Object.entries(STOCK_NUMBER_PREFIXES).map(createSequenceWrite),
      LANG.WAREHOUSE_WITHOUT_NUMBERS,
    )
    await sendFollowUpWrites(categories, LANG.WAREHOUSE_WITHOUT_NUMBERS, itemCategories.loadLatest)
    await sendFollowUpWrites(
      [...addedCategories].map((name) => createSequenceWrite([name])),
      LANG.WAREHOUSE_WITHOUT_NUMBERS,
    )
    await waitBriefly(itemCategories.reload())
  }

  /** Looks for the site record again before creating it, because the request at the start may have failed. */
  private async findOrCreateSite(): Promise<boolean> {
    const site_id = getSignedInUser().societyId
    const existingSite = await this.getAcceptedReply('site', SiteService.getSiteBySiteId({ site_id }), {
      isAccepted: containsList,
    })
    if (!existingSite) return false
    const addSite = () => SiteService.addSite({ site_id, active: true })
    const record = existingSite.data?.[0] ?? (await this.sendWrite('site', addSite, { isAccepted: isSavedReply }))?.data
    if (record) storedOwnSocietySite.set(record)
    return Boolean(record)
  }
}
