import { charges } from '@/admin/books/charge'
import { parseTax } from '@/admin/books/tax'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { confirmDeletion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { parseNumber } from '@/common/ui/inputs/fields'
import * as custom from './customCharge'
import {
  NEW_CHARGE_TERM_DEFAULTS,
  NO_GST,
  type CustomChargeForm,
  type CustomCharge,
  type TaxRates,
} from './customCharge'

export class CustomChargeEditor extends Controller {
  chargeData: CustomChargeForm
  /** The charge's tax rates, from which the chosen kind of GST is calculated. Undefined until they are loaded. */
  getTaxIdBasedTax?: TaxRates
  /**
   * The calculation for the kind of GST that the person chose. It waits here while the charge's tax rates are missing.
   */
  private pendingConversion?: (rates: TaxRates) => TaxRates

  constructor(
    private readonly record: CustomCharge | undefined,
    private readonly onSaved: () => unknown,
    private readonly initialChoice: Pick<CustomChargeForm, 'flat_no' | 'charge_id'> = {},
  ) {
    super()
    this.chargeData = record ? custom.toChargeForm(record) : createEmptyForm()
  }

  /** Rate and tax can only be edited after a unit and a charge are chosen, and while the charge is not disabled. */
  get isLocked(): boolean {
    const { flat_no, charge_id, disabled } = this.chargeData
    return !flat_no || !charge_id || disabled
  }

  /** Values that are changed by buttons, not by fields. The dialog must compare them to notice unsaved changes. */
  get buttonChanges() {
    const { custom_config: config } = this.chargeData
    const initialRates = this.record ? custom.getChargeTax(this.record) : this.getTaxIdBasedTax
    const isTaxChanged =
      JSON.stringify(custom.toTaxRates(this.chargeData)) !== JSON.stringify(custom.toTaxRates(initialRates))
    return { isTaxChanged, terms: config?.advance_terms ? (config.terms ?? []) : undefined }
  }

  override start(): void {
    if (this.chargeData.id) return void this.getTax()
    this.chargeData.flat_no = this.initialChoice.flat_no
    if (this.initialChoice.charge_id) void this.chargeSelect(this.initialChoice.charge_id)
  }

  updateForm(form: CustomChargeForm): void {
    const isChargeChanged = form.charge_id !== this.chargeData.charge_id
    this.chargeData = form
    if (isChargeChanged) void this.chargeSelect(form.charge_id)
  }

  /** Chooses a charge, and fills in its usual rate and tax. */
  async chargeSelect(charge_id?: number): Promise<void> {
    Object.assign(this.chargeData, { charge_id, charge: parseNumber(charges.findById(charge_id)?.charge) }, NO_GST)
    this.getTaxIdBasedTax = undefined
    await this.applyTax((rates) => rates)
  }

  async cgstSgst(): Promise<void> {
    await this.applyTax(custom.cgstSgst)
  }

  async Igst(): Promise<void> {
    await this.applyTax(custom.Igst)
  }

  noGst(): void {
    this.cancelReadsAndTimers('tax')
    this.pendingConversion = undefined
    Object.assign(this.chargeData, NO_GST)
  }

  setAdvanceTerms(advance_terms: boolean): void {
    this.chargeData.custom_config = { ...this.chargeData.custom_config, advance_terms }
  }

  addTermObj(): void {
    const config = this.chargeData.custom_config
    if (config?.advance_terms) config.terms = [...(config.terms ?? []), { ...NEW_CHARGE_TERM_DEFAULTS }]
  }

  removeTermObj(): void {
    this.chargeData.custom_config?.terms?.pop()
  }

  resetCharge(): void {
    this.noGst()
    this.chargeData = createEmptyForm()
    this.getTaxIdBasedTax = undefined
  }

  /** Returns true if the dialog can close. */
  async addEditCharge(): Promise<boolean> {
    const form = this.chargeData
    const isComplete = validateForm([
      [!form.flat_no, LANG.ALL_FIELD_MANDATORY, 'flat_no'],
      [!form.charge_id, LANG.ALL_FIELD_MANDATORY, 'charge_id'],
    ])
    return isComplete && this.sendAndNotify(this.mergeAndSaveCharge, this.applyPendingTax)
  }

  async deleteCharge(): Promise<boolean> {
    const { flat_no, charge_id } = this.chargeData
    const description = [flat_no, charges.getName(charge_id)].filter(Boolean).join(', ')
    const lines = [`${LANG.ARE_YOU_SURE_WANTS_TO_DELETE_CUSTOM_CHARGE} ?`, description]
    if (!(await confirmDeletion(lines, LANG.DELETE_CUSTOM_CHARGE))) return false
    return this.sendAndNotify(() => DataService.deleteRequest(encodedPath`usercustomcharge/${this.chargeData.id!}`))
  }

  private async sendAndNotify(
    request: () => Promise<unknown>,
    beforeRequest?: () => Promise<boolean>,
  ): Promise<boolean> {
    if (!(await this.sendWrite('save', request, { beforeRequest }))) return false
    this.onSaved()
    return true
  }

  private async mergeAndSaveCharge(): Promise<unknown> {
    const { record, chargeData } = this
    const form = record
      ? custom.mergeChargeForm(await custom.findCurrentCharge(record), record, chargeData)
      : chargeData
    return DataService.postRequest('usercustomcharge', custom.createChargeBody(form, charges.findById(form.charge_id)))
  }

  /** Loads missing rates before a save, otherwise the charge would be saved without the tax that was chosen. */
  private async applyPendingTax(): Promise<boolean> {
    return !this.pendingConversion || this.applyTax(this.pendingConversion)
  }

  /** Calculates the tax from the charge's tax rates. If the rates can't be loaded, a stored record keeps its tax. */
  private async applyTax(convertRates: (rates: TaxRates) => TaxRates): Promise<boolean> {
    this.pendingConversion = convertRates
    const rates = this.getTaxIdBasedTax ?? (await this.getTax())
    if (rates && this.pendingConversion) Object.assign(this.chargeData, this.pendingConversion(rates))
    if (rates || (this.record && !this.isPending('tax'))) this.pendingConversion = undefined
    return Boolean(rates)
  }

  private async getTax(): Promise<TaxRates | undefined> {
    this.cancelReadsAndTimers('tax')
    const taxId = charges.findById(this.chargeData.charge_id)?.tax_id
    if (!taxId) return (this.getTaxIdBasedTax = NO_GST)
    const reply = await this.getAcceptedReply('tax', DataService.getRequest(encodedPath`getTax/${taxId}`), {
      isAccepted: containsList,
    })
    if (!reply) return undefined
    const tax = parseListReply<object>(reply).rows.at(-1)
    return (this.getTaxIdBasedTax = tax ? custom.toTaxRates(parseTax(tax).rules) : NO_GST)
  }
}

const createEmptyForm = (): CustomChargeForm => ({ disabled: false, ...NO_GST })
