import { parseJsonList } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { chooseFromList } from '@/common/ui/dialogs/choose'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { PaymentService } from '@/admin/services/PaymentService'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import {
  createMerchantFromMaster,
  createMerchantBody,
  createMerchantFields,
  toMerchantForm,
  type Merchant,
  type MerchantForm,
} from './merchant'

const getCallMasterMerchants = () => DataService.getPMTRequest(DataService.societyPath('mastermerchants'))

/** The replies with merchants contain their list in the field `message`, and not in `data`. */
async function getMerchantsOrReply(request: Promise<{ message?: unknown }>) {
  const reply = await request
  return reply?.message instanceof Object ? parseJsonList<Merchant>(reply.message) : reply
}

/** The society's accounts with payment gateways. */
export class MerchantController extends AdminScreen {
  readonly merchants = this.addController(
    new LoadedList<Merchant>(() => getMerchantsOrReply(PaymentService.getCallMerchants())),
  )

  override start(): void {
    void this.merchants.load()
  }

  async getMasterMerchant(): Promise<void> {
    const masters = await this.getAcceptedReply('masters', getMerchantsOrReply(getCallMasterMerchants()), {
      isAccepted: Array.isArray,
    })
    if (!Array.isArray(masters)) return
    const master = await chooseFromList<Merchant>({
      heading: LANG.ADD_MERCHANT,
      list: masters,
      label: ({ name }) => name,
      detail: ({ info }) => info ?? undefined,
      pick: 'one',
    })
    if (master) await this.selectSaveMasterMercants(createMerchantFromMaster(master))
  }

  async selectSaveMasterMercants(merchant: Merchant): Promise<void> {
    await openPrompt({
      heading: merchant.name,
      lines: merchant.info ? [merchant.info] : [],
      fields: createMerchantFields(merchant),
      okLabel: LANG.SAVE,
      onSave: (form) => this.saveMerchantsData(merchant, form),
    })
  }

  private async saveMerchantsData(merchant: Merchant, form: MerchantForm): Promise<boolean> {
    const mergeAndSaveMerchant = async () => {
      const currentMerchant = merchant.id ? await this.merchants.loadCurrentVersion(merchant) : merchant
      const body = createMerchantBody(
        currentMerchant,
        mergeChanges(toMerchantForm(currentMerchant), toMerchantForm(merchant), form),
      )
      return DataService.postPMTRequest(DataService.societyPath('merchant'), body)
    }
    if (!(await this.sendWrite(`save ${merchant.id ?? merchant.name}`, mergeAndSaveMerchant))) return false
    void this.merchants.reload()
    return true
  }
}
