import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { globalCons } from '@/common/society/globalCons'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import type { Account } from '@/admin/books/account'
import { getChangedFields, parseSettings, type Entries } from '../entries'
import { SettingsDocument } from '../SettingsDocument'
import { isBounceCharge, newReasonChecks, paymentBody, paymentForm, type PaymentForm } from './paymentForm'

const societyAccounts = () =>
  DataService.getPMTRequest(DataService.societyPath('getaccounts'), { type: 'SOCIETY', get_all: 1 })

const mayDelete = (name: string) =>
  askQuestion({
    heading: LANG.CONFIRMATION_FOR_ACTION,
    lines: [LANG.DO_YOU_WANT_TO_DELETE_CHARGE, name],
    isDangerous: true,
  })

const blankReason = () => ({ name: '', charge: '' })

/** How payments are taken. Bounce reasons and recharge options reach the service with the next save. */
export class PaymentSettingsController extends SettingsDocument<PaymentForm> {
  readonly accounts = this.addController(new LoadedRecord(societyAccounts, getRowsIfList<Account>))
  newReason = blankReason()
  /** The plan that is to get a recharge option. */
  newPlan?: number

  constructor() {
    super(() => DataService.getPMTRequest(DataService.societyPath('getsettings')), parseSettings, paymentForm)
  }

  override start(): void {
    super.start()
    void this.accounts.load()
  }

  /** A save takes in the new reason, so it counts before it is added, too. */
  override get isChanged(): boolean {
    return super.isChanged || Boolean(this.newReason.name || this.newReason.charge)
  }

  override discard(): void {
    super.discard()
    this.newReason = blankReason()
  }

  async savePmtSetting(): Promise<void> {
    if (!this.value || !this.addnewChequeBounceCharge() || !validateForm(this.editedChargeChecks())) return
    const post = (record: Entries) => DataService.postPMTRequest(DataService.societyPath('setsettings'), record)
    if (await this.store((stored, _, edits) => paymentBody(stored, edits), post)) await this.reload()
  }

  /** Adds the reason that is typed in the new row. False when a check fails; an empty row passes. */
  addnewChequeBounceCharge(): boolean {
    const { name, charge } = this.newReason
    if (!name && Number(charge) === 0) return true
    if (!validateForm(newReasonChecks(this.newReason))) return false
    this.form.bounce_debit_settings[name] = Number(charge)
    this.newReason = blankReason()
    return true
  }

  /** The row's own button, for which an empty row is a mistake. */
  setAddNewChequeReason(): void {
    if (validateForm([[!this.newReason.name, LANG.FILL_IN_THIS_FIELD, 'new reason']])) this.addnewChequeBounceCharge()
  }

  async openDelChequeChargeConfirm(reason: string): Promise<void> {
    if (await mayDelete(reason)) delete this.form.bounce_debit_settings[reason]
  }

  setAddNewCharge(): void {
    if (!validateForm([[!this.newPlan, LANG.SELECT_PLAN, 'plan']])) return
    this.form.meter_recharge_option[this.newPlan!] ??= ''
    this.newPlan = undefined
  }

  async openDelSelectionChargeConfirm(plan: string): Promise<void> {
    if (await mayDelete(globalCons.billTypeById?.[plan] ?? plan)) delete this.form.meter_recharge_option[plan]
  }

  private editedChargeChecks(): Check[] {
    const edited = getChangedFields(paymentForm(this.value!).bounce_debit_settings, this.form.bounce_debit_settings)
    return Object.entries(edited).map(([reason, charge]) => [
      !isBounceCharge(charge),
      LANG.PLEASE_ENTER_VALID_CHARGE_AMOUNT_1,
      `bounce ${reason}`,
    ])
  }
}
