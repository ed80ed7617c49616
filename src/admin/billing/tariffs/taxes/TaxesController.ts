import { charges } from '@/admin/books/charge'
import { taxes, type Tax } from '@/admin/books/tax'
import { getChargeTax, Igst, toTaxRates, type CustomCharge } from '@/admin/billing/unit-charges/custom/customCharge'
import { isSameId } from '@/common/format/lookupMaps'
import { parseAmount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { waitBriefly } from '@/common/http/ignoreFailure'
import { hasNoError, parseListReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { isFlagSet } from '@/common/society/records'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import { Table } from '@/common/ui/lists/Table'
import { popupMsg } from '@/common/ui/messages'
import { MISSING_INPUTS_TEXT, createTaxBody, createTaxFields, type TaxForm } from './taxForm'

/** The society's taxes. Each charge can refer to one of them. */
export class TaxesController extends Controller {
  readonly table = new Table(() => taxes.rows)

  override start(): void {
    void this.getTax()
  }

  async getTax(): Promise<void> {
    await this.getResultIfLatest('taxes', taxes.load())
  }

  async addTax(id?: number): Promise<void> {
    const tax = taxes.findById(id)
    if (id && !tax) return popupMsg({ error: LANG.TAX_RECORD_NOT_FOUND })
    await openPrompt({
      heading: LANG.ADD_TAX_CONFIGURATIONS,
      fields: createTaxFields(tax),
      okLabel: LANG.SAVE,
      onSave: (form) => this.saveTax(form, tax),
    })
  }

  private async saveTax(form: TaxForm, tax?: Tax): Promise<boolean> {
    if (!validateForm([[!form.tax_rate, MISSING_INPUTS_TEXT, 'tax_rate']])) return false
    const mergeAndSaveTax = async () => {
      const path = DataService.addSociety('tax')
      if (!tax) return DataService.postRequest(path, createTaxBody(form))
      const currentTax = await taxes.loadCurrentVersion(tax)
      const mergedForm = mergeChanges(createForm(createTaxFields(currentTax)), createForm(createTaxFields(tax)), form)
      return DataService.putRequest(path, createTaxBody(mergedForm, tax.id))
    }
    if (!(await this.sendWrite(`save ${tax?.id}`, mergeAndSaveTax, { isAccepted: hasNoError }))) return false
    void taxes.reload()
    const rate = parseAmount(form.tax_rate)
    if (tax && rate !== parseAmount(tax.tax_rate)) void this.warnAboutUnitsWithOldRate(tax, rate)
    return true
  }

  /** A new tax rate doesn't change the units' custom charges, so a message lists the units that keep the old rate. */
  private async warnAboutUnitsWithOldRate(tax: Tax, rate: number): Promise<void> {
    const requests = Promise.all([DataService.getRequest('usercustomcharges'), charges.load()])
    const [reply] = (await this.getResultIfLatest('own rates', waitBriefly(requests))) ?? []
    const getCustomRate = (customCharge: CustomCharge) => Igst(toTaxRates(getChargeTax(customCharge))).IGST
    const keepsOldRate = (customCharge: CustomCharge) =>
      !isFlagSet(customCharge.disabled) &&
      isSameId(charges.findById(customCharge.charge_id)?.tax_id, tax.id) &&
      ![0, rate].includes(getCustomRate(customCharge))
    const { rows } = parseListReply<CustomCharge>(reply)
    const units = [...new Set(rows.filter(keepsOldRate).map(({ flat_no }) => flat_no))]
    if (units.length) popupMsg({ warning: insertValues(LANG.UNITS_KEEP_OLD_TAX, { units: units.join(', ') }) })
  }
}
