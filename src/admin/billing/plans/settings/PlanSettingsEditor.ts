import { loadCurrentPlanVersion, PLAN_WRITE_OPTIONS } from '@/admin/books/planRequests'
import { DataService } from '@/common/http/DataService'
import { getReplyMessage } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/deepCopy'
import { mergeChanges } from '@/common/screen/mergeChanges'
import type { EInvoiceSettings, Plan, PlanSettings } from '@/common/society/plan'
import { isFlagSet, type Flag } from '@/common/society/records'
import { validateForm } from '@/common/ui/inputs/checks'
import { checkValidIrnConf } from './eInvoiceForm'
import { toPaymentRules, toRuleRows, type RuleRow } from './paymentRules'

const SWITCH_ON_VALUES = { type: 'manual', provisional: 1, is_advance_bill: true }

export type SwitchName = keyof typeof SWITCH_ON_VALUES

/** A plan's switches, payment rules and e-invoice settings. A save replaces all three. */
export class PlanSettingsEditor extends Controller {
  selectedBillType?: Plan
  billTypeSettings: PlanSettings = {}
  pmtValidation: RuleRow[] = []
  irn_config: EInvoiceSettings = { enable: false }
  private savedBody = deepCopy(this.body)

  /** Stored settings for which the form has no switch. */
  get otherSettings(): [name: string, value: unknown][] {
    return Object.entries(this.billTypeSettings).filter(([name]) => !(name in SWITCH_ON_VALUES))
  }

  get isChanged(): boolean {
    return JSON.stringify(this.body) !== JSON.stringify(this.savedBody)
  }

  setConfig(plan: Plan): void {
    const { settings, pmt_validations, irn_config } = plan.custom_bill_config ?? {}
    this.selectedBillType = plan
    this.billTypeSettings = { ...settings }
    this.pmtValidation = toRuleRows({ ...pmt_validations })
    this.irn_config = { enable: false, ...irn_config }
    this.savedBody = deepCopy(this.body)
  }

  isSwitchOn(name: SwitchName): boolean {
    const value = this.billTypeSettings[name]
    return name === 'type' ? value === SWITCH_ON_VALUES.type : isFlagSet(value as Flag)
  }

  toggle(name: SwitchName): void {
    if (this.isSwitchOn(name)) this.removeProperty(name)
    else Object.assign(this.billTypeSettings, { [name]: SWITCH_ON_VALUES[name] })
  }

  removeProperty(name: string): void {
    delete this.billTypeSettings[name]
  }

  async updateBillType(): Promise<boolean> {
    if (!validateForm(checkValidIrnConf(this.irn_config), 'all')) return false
    const { selectedBillType: plan, savedBody } = this
    const body = deepCopy(this.body)
    const mergeAndSaveSettings = async () => {
      const currentEditor = new PlanSettingsEditor()
      currentEditor.setConfig(await loadCurrentPlanVersion(plan!))
      const mergedBody = mergeChanges(currentEditor.body, savedBody, body)
      return DataService.postRequest(DataService.societyIdPath('updatebilltypeconfig'), mergedBody)
    }
    const reply = await this.sendWrite('save', mergeAndSaveSettings, {
      ...PLAN_WRITE_OPTIONS,
      successText: (reply) => getReplyMessage(reply) ?? LANG.UPDATED_SUCCESSFULLY,
      failureText: (reply) => getReplyMessage(reply) ?? LANG.UNABLE_TO_UPDATE,
    })
    if (reply && plan === this.selectedBillType) this.savedBody = body
    return Boolean(reply)
  }

  private get body() {
    const plan = this.selectedBillType
    return {
      id: plan?.id,
      pmt_validations: toPaymentRules(this.pmtValidation, plan?.custom_bill_config?.pmt_validations ?? {}),
      settings: this.billTypeSettings,
      irn_config: this.irn_config,
    }
  }
}
