import { charges } from '@/admin/books/charge'
import { taxes, type Tax } from '@/admin/books/tax'
import { getChargeTax, Igst, ratesOf, type CustomCharge } from '@/admin/billing/unit-charges/custom/customCharge'
import { isSameId } from '@/common/format/lookupMaps'
import { amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { briefly } from '@/common/http/quietly'
import { isNoError, rowsOf } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { laidOver } from '@/common/screen/laidOver'
import { isSet } from '@/common/society/records'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { blankForm } from '@/common/ui/inputs/fields'
import { Table } from '@/common/ui/lists/Table'
import { popupMsg } from '@/common/ui/messages'
import { TAX_INPUTS_NEEDED, taxBody, taxFields, type TaxForm } from './taxForm'

/** The society's taxes, to which charges point. */
export class TaxesController extends Controller {
  readonly table = new Table(() => taxes.rows)

  override start(): void {
    void this.getTax()
  }

  async getTax(): Promise<void> {
    await this.newest('taxes', taxes.load())
  }

  /** The dialog of a new tax, or of the one with this id. */
  async addTax(id?: number): Promise<void> {
    const tax = taxes.find(id)
    if (id && !tax) return popupMsg({ error: LANG.TAX_RECORD_NOT_FOUND })
    await ask({
      heading: LANG.ADD_TAX_CONFIGURATIONS,
      fields: taxFields(tax),
      ok: LANG.SAVE,
      save: (form) => this.save(form, tax),
    })
  }

  private async save(form: TaxForm, tax?: Tax): Promise<boolean> {
    if (!passes([[!form.tax_rate, TAX_INPUTS_NEEDED, 'tax_rate']])) return false
    const request = async () => {
      const path = DataService.addSociety('tax')
      if (!tax) return DataService.postRequest(path, taxBody(form))
      const now = await taxes.current(tax)
      const changed = laidOver(blankForm(taxFields(now)), blankForm(taxFields(tax)), form)
      return DataService.putRequest(path, taxBody(changed, tax.id))
    }
    if (!(await this.send(`save ${tax?.id}`, request, { accepted: isNoError }))) return false
    void taxes.reload()
    const rate = amount(form.tax_rate)
    if (tax && rate !== amount(tax.tax_rate)) void this.nameUnitsWithOwnRates(tax, rate)
    return true
  }

  /** Those are stored with the tax rates of their day. */
  private async nameUnitsWithOwnRates(tax: Tax, rate: number): Promise<void> {
    const asked = Promise.all([DataService.getRequest('usercustomcharges'), charges.load()])
    const [reply] = (await this.newest('own rates', briefly(asked))) ?? []
    const ownRate = (own: CustomCharge) => Igst(ratesOf(getChargeTax(own))).IGST
    const keepsTax = (own: CustomCharge) =>
      !isSet(own.disabled) && isSameId(charges.find(own.charge_id)?.tax_id, tax.id) && ![0, rate].includes(ownRate(own))
    const { rows } = rowsOf<CustomCharge>(reply)
    const units = [...new Set(rows.filter(keepsTax).map(({ flat_no }) => flat_no))]
    if (units.length) popupMsg({ warning: fill(LANG.UNITS_KEEP_OLD_TAX, { units: units.join(', ') }) })
  }
}
