import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { globalCons } from '@/common/society/globalCons'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import type { Account } from '@/admin/books/account'
import { getChangedFields, parseSettings, type SettingValues } from '../settingsEntries'
import { SettingsDocument } from '../SettingsDocument'
import {
  isValidCharge,
  createReasonChecks,
  createPaymentSettingsBody,
  toPaymentForm,
  type PaymentForm,
} from './paymentForm'

const loadSocietyAccounts = () =>
  DataService.getPMTRequest(DataService.societyPath('getaccounts'), { type: 'SOCIETY', get_all: 1 })

const confirmChargeDeletion = (name: string) =>
  openPrompt({
    heading: LANG.CONFIRMATION_FOR_ACTION,
    lines: [LANG.DO_YOU_WANT_TO_DELETE_CHARGE, name],
    isDangerous: true,
  })

const createBlankBounceReason = () => ({ name: '', charge: '' })

/** The payment settings. The buttons that add or delete a charge change only the form and save nothing. */
export class PaymentSettingsController extends SettingsDocument<PaymentForm> {
  readonly accounts = this.addController(new LoadedRecord(loadSocietyAccounts, getRowsIfList<Account>))
  newReason = createBlankBounceReason()
  /** The plan that the person has chosen for a new recharge option. */
  newPlanId?: number

  constructor() {
    super(() => DataService.getPMTRequest(DataService.societyPath('getsettings')), parseSettings, toPaymentForm)
  }

  override start(): void {
    super.start()
    void this.accounts.load()
  }

  /** Text in the row for a new bounce reason is an unsaved change too, because a save also adds this reason. */
  override get isChanged(): boolean {
    return super.isChanged || Boolean(this.newReason.name || this.newReason.charge)
  }

  override discardEdits(): void {
    super.discardEdits()
    this.newReason = createBlankBounceReason()
  }

  async savePmtSetting(): Promise<void> {
    if (!this.value || !this.addnewChequeBounceCharge() || !validateForm(this.createBounceChargeChecks())) return
    const post = (record: SettingValues) => DataService.postPMTRequest(DataService.societyPath('setsettings'), record)
    if (await this.saveEdits((stored, _, edits) => createPaymentSettingsBody(stored, edits), post)) await this.reload()
  }

  /** Adds the bounce reason in the new row to the form. Returns false if it is invalid. An empty row is valid. */
  addnewChequeBounceCharge(): boolean {
    const { name, charge } = this.newReason
    if (!name && Number(charge) === 0) return true
    if (!validateForm(createReasonChecks(this.newReason))) return false
    this.form.bounce_debit_settings[name] = Number(charge)
    this.newReason = createBlankBounceReason()
    return true
  }

  /** Called by the Add button. Unlike in a save, an empty row is an error here. */
  setAddNewChequeReason(): void {
    if (validateForm([[!this.newReason.name, LANG.FILL_IN_THIS_FIELD, 'new reason']])) this.addnewChequeBounceCharge()
  }

  async openDelChequeChargeConfirm(reason: string): Promise<void> {
    if (await confirmChargeDeletion(reason)) delete this.form.bounce_debit_settings[reason]
  }

  setAddNewCharge(): void {
    if (!validateForm([[!this.newPlanId, LANG.SELECT_PLAN, 'plan']])) return
    this.form.meter_recharge_option[this.newPlanId!] ??= ''
    this.newPlanId = undefined
  }

  async openDelSelectionChargeConfirm(planId: string): Promise<void> {
    if (await confirmChargeDeletion(globalCons.billTypeById?.[planId] ?? planId))
      delete this.form.meter_recharge_option[planId]
  }

  private createBounceChargeChecks(): Check[] {
    const editedCharges = getChangedFields(
      toPaymentForm(this.value!).bounce_debit_settings,
      this.form.bounce_debit_settings,
    )
    return Object.entries(editedCharges).map(([reason, charge]) => [
      !isValidCharge(charge),
      LANG.PLEASE_ENTER_VALID_CHARGE_AMOUNT_1,
      `bounce ${reason}`,
    ])
  }
}
