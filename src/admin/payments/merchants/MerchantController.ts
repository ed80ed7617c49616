import { decodedList } from '@/common/format/decoded'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { laidOver } from '@/common/screen/laidOver'
import { ask } from '@/common/ui/dialogs/ask'
import { choose } from '@/common/ui/dialogs/choose'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { PaymentService } from '@/admin/services/PaymentService'
import { Screen } from '@/admin/shell/Screen'
import { fromMaster, merchantBody, merchantFields, merchantForm, type Merchant, type MerchantForm } from './merchant'

const getCallMasterMerchants = () => DataService.getPMTRequest(DataService.own('mastermerchants'))

/** These replies have their list where others have their message. */
async function listOf(work: Promise<{ message?: unknown }>) {
  const reply = await work
  return reply?.message instanceof Object ? decodedList<Merchant>(reply.message) : reply
}

/** The society's accounts with payment gateways. */
export class MerchantController extends Screen {
  readonly merchants = this.has(new LoadedList<Merchant>(() => listOf(PaymentService.getCallMerchants())))

  override start(): void {
    void this.merchants.load()
  }

  async getMasterMerchant(): Promise<void> {
    const list = await this.read('masters', listOf(getCallMasterMerchants()), { accepted: Array.isArray })
    if (!Array.isArray(list)) return
    const master = await choose<Merchant>({
      heading: LANG.ADD_MERCHANT,
      list,
      label: ({ name }) => name,
      detail: ({ info }) => info ?? undefined,
      pick: 'one',
    })
    if (master) await this.selectSaveMasterMercants(fromMaster(master))
  }

  async selectSaveMasterMercants(merchant: Merchant): Promise<void> {
    await ask({
      heading: merchant.name,
      lines: merchant.info ? [merchant.info] : [],
      fields: merchantFields(merchant),
      ok: LANG.SAVE,
      save: (form) => this.saveMerchantsData(merchant, form),
    })
  }

  private async saveMerchantsData(merchant: Merchant, form: MerchantForm): Promise<boolean> {
    const post = async () => {
      const now = merchant.id ? await this.merchants.current(merchant) : merchant
      const body = merchantBody(now, laidOver(merchantForm(now), merchantForm(merchant), form))
      return DataService.postPMTRequest(DataService.own('merchant'), body)
    }
    if (!(await this.send(`save ${merchant.id ?? merchant.name}`, post))) return false
    void this.merchants.reload()
    return true
  }
}
