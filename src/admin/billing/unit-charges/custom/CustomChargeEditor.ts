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
import { NEW_TERM, NO_GST, type ChargeForm, type CustomCharge, type Rates } from './customCharge'

/** The dialog of one custom charge. */
export class CustomChargeEditor extends Controller {
  chargeData: ChargeForm
  /** The rates of the tariff charge's own tax, from which each form of tax is worked out. Missing until they are known. */
  getTaxIdBasedTax?: Rates
  /** The form of tax that was chosen and waits for those rates. */
  private awaited?: (rates: Rates) => Rates

  constructor(
    private readonly record: CustomCharge | undefined,
    private readonly changed: () => unknown,
    private readonly wanted: Pick<ChargeForm, 'flat_no' | 'charge_id'> = {},
  ) {
    super()
    this.chargeData = record ? custom.formOf(record) : blank()
  }

  /** Rate and tax wait for a unit and a charge. */
  get isLocked(): boolean {
    const { flat_no, charge_id, disabled } = this.chargeData
    return !flat_no || !charge_id || disabled
  }

  /** What buttons have changed, which no field tells. */
  get chosen() {
    const { custom_config: config } = this.chargeData
    const own = this.record ? custom.getChargeTax(this.record) : this.getTaxIdBasedTax
    const isOtherTax = JSON.stringify(custom.ratesOf(this.chargeData)) !== JSON.stringify(custom.ratesOf(own))
    return { isOtherTax, terms: config?.advance_terms ? (config.terms ?? []) : undefined }
  }

  override start(): void {
    if (this.chargeData.id) return void this.getTax()
    this.chargeData.flat_no = this.wanted.flat_no
    if (this.wanted.charge_id) void this.chargeSelect(this.wanted.charge_id)
  }

  change(form: ChargeForm): void {
    const isOtherCharge = form.charge_id !== this.chargeData.charge_id
    this.chargeData = form
    if (isOtherCharge) void this.chargeSelect(form.charge_id)
  }

  /** A new record starts with the tariff's rate and tax. */
  async chargeSelect(charge_id?: number): Promise<void> {
    Object.assign(this.chargeData, { charge_id, charge: parseNumber(charges.findById(charge_id)?.charge) }, NO_GST)
    this.getTaxIdBasedTax = undefined
    await this.takeTax((rates) => rates)
  }

  async cgstSgst(): Promise<void> {
    await this.takeTax(custom.cgstSgst)
  }

  async Igst(): Promise<void> {
    await this.takeTax(custom.Igst)
  }

  noGst(): void {
    this.cancelPending('tax')
    this.awaited = undefined
    Object.assign(this.chargeData, NO_GST)
  }

  switchTerms(advance_terms: boolean): void {
    this.chargeData.custom_config = { ...this.chargeData.custom_config, advance_terms }
  }

  addTermObj(): void {
    const config = this.chargeData.custom_config
    if (config?.advance_terms) config.terms = [...(config.terms ?? []), { ...NEW_TERM }]
  }

  removeTermObj(): void {
    this.chargeData.custom_config?.terms?.pop()
  }

  resetCharge(): void {
    this.noGst()
    this.chargeData = blank()
    this.getTaxIdBasedTax = undefined
  }

  /** True closes the dialog. */
  async addEditCharge(): Promise<boolean> {
    const form = this.chargeData
    const isWhole = validateForm([
      [!form.flat_no, LANG.ALL_FIELD_MANDATORY, 'flat_no'],
      [!form.charge_id, LANG.ALL_FIELD_MANDATORY, 'charge_id'],
    ])
    return isWhole && this.write(this.postCharge, this.hasTax)
  }

  async deleteCharge(): Promise<boolean> {
    const { flat_no, charge_id } = this.chargeData
    const which = [flat_no, charges.getName(charge_id)].filter(Boolean).join(', ')
    const lines = [`${LANG.ARE_YOU_SURE_WANTS_TO_DELETE_CUSTOM_CHARGE} ?`, which]
    if (!(await confirmDeletion(lines, LANG.DELETE_CUSTOM_CHARGE))) return false
    return this.write(() => DataService.deleteRequest(encodedPath`usercustomcharge/${this.chargeData.id!}`))
  }

  private async write(request: () => Promise<unknown>, first?: () => Promise<boolean>): Promise<boolean> {
    if (!(await this.sendWrite('save', request, { beforeRequest: first }))) return false
    this.changed()
    return true
  }

  private async postCharge(): Promise<unknown> {
    const { record, chargeData } = this
    const form = record ? custom.formOver(await custom.currentCharge(record), record, chargeData) : chargeData
    return DataService.postRequest('usercustomcharge', custom.customChargeBody(form, charges.findById(form.charge_id)))
  }

  /** A charge whose tax could not be read would be billed without one, or with another than was chosen. */
  private async hasTax(): Promise<boolean> {
    return !this.awaited || this.takeTax(this.awaited)
  }

  /** Works the rates out of the tariff's, once those are known. A stored charge keeps its own if they can't be read. */
  private async takeTax(worked: (rates: Rates) => Rates): Promise<boolean> {
    this.awaited = worked
    const rates = this.getTaxIdBasedTax ?? (await this.getTax())
    if (rates && this.awaited) Object.assign(this.chargeData, this.awaited(rates))
    if (rates || (this.record && !this.isPending('tax'))) this.awaited = undefined
    return Boolean(rates)
  }

  private async getTax(): Promise<Rates | undefined> {
    this.cancelPending('tax')
    const taxId = charges.findById(this.chargeData.charge_id)?.tax_id
    if (!taxId) return (this.getTaxIdBasedTax = NO_GST)
    const reply = await this.acceptedReply('tax', DataService.getRequest(encodedPath`getTax/${taxId}`), {
      isAccepted: containsList,
    })
    if (!reply) return undefined
    const tax = parseListReply<object>(reply).rows.at(-1)
    return (this.getTaxIdBasedTax = tax ? custom.ratesOf(parseTax(tax).rules) : NO_GST)
  }
}

const blank = (): ChargeForm => ({ disabled: false, ...NO_GST })
