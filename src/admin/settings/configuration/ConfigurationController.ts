import { nextTick } from 'vue'
import type { LoginController } from '@/admin/shell/LoginController'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, getReplyMessage, meansNoData } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import { getChangedFields, parseSettingsObject, replaceBooleans, type SettingValues } from '../settingsEntries'
import type { Section } from '../sections'
import { SettingsDocument } from '../SettingsDocument'
import { createThresholdChecks, type BillConfig } from './billConfig'
import { getFieldSection } from './configurationFields'
import {
  createConfigurationBody,
  createConfigurationChecks,
  toConfigurationForm,
  type ConfigurationForm,
} from './configurationForm'
import { toRecipientLists, toRecipientTexts } from './recipients'

/**
 * The reply is the record itself, without a status. A reply with a status or message must not be used as the record,
 * because the next save would store it.
 */
const parseConfiguration = (reply: unknown) =>
  meansNoData(reply) ? {} : isSuccess(reply) || getReplyMessage(reply) ? undefined : parseSettingsObject(reply)

/** The society's configuration record. It is loaded on each visit, because a save sends the whole record. */
export class ConfigurationController extends SettingsDocument<ConfigurationForm> {
  /** Whether the person can edit single entries as JSON text. */
  enableEdit = false

  constructor(
    private readonly shell: LoginController,
    private readonly showSection: (section: Section) => void,
  ) {
    const path = encodedPath`getSocietyConfigurations/${shell.session.loggedinUser.societyId}`
    super(() => DataService.getRequest(path), parseConfiguration, toConfigurationForm)
  }

  changeForm(form: ConfigurationForm): void {
    if (getChangedFields(this.form, form).complaint_auto_assign) {
      popupMsg({
        info: LANG.PLEASE_MAKE_SURE_THAT_SLOT_TIMING_FOR_ALL_STAFFS_MUST_BE_CONFIGURED_TO_MAKE_AUTO_ASSIGN_FUNCTIONAL,
      })
    }
    this.form = form
  }

  async saveSetting(): Promise<void> {
    if (!this.value || !(await this.validateAndShowFirstError())) return
    const post = (record: SettingValues) => DataService.postRequest('setSocietyConfigurations', record)
    if (await this.saveEdits(createConfigurationBody, post)) this.reloadSocietyConfiguration()
  }

  applyThresholdSwitches(changed: BillConfig): void {
    const { bill = {} } = this.form
    this.form.bill = { ...bill, ...replaceBooleans(1, 0, getChangedFields(bill, changed)) }
  }

  /** Adds an empty threshold, unless an existing one is incomplete. */
  addTHInput(): void {
    const { bill } = this.form
    if (!bill || !validateForm(createThresholdChecks(bill.bal_threshold))) return
    bill.bal_threshold = [...(bill.bal_threshold ?? []), { actions: [] }]
  }

  removeTHInput(index: number): void {
    this.form.bill?.bal_threshold?.splice(index, 1)
  }

  /** Allows editing single entries if the person has the right to update settings. */
  verifyUser(): void {
    this.enableEdit = this.shell.rights.hasPermission('STG', 'U')
    if (!this.enableEdit) popupMsg({ warning: LANG.NOT_AUTHORISED_FOR_SERVICE })
  }

  /** Opens a dialog to edit one entry as JSON text. `level` 1 means that the entry is not inside another entry. */
  async openEditSetting(level: number, keys: string, val: unknown): Promise<void> {
    if (!this.enableEdit) return
    await openPrompt({
      heading: LANG.UPDATE_YOUR_DATA_HERE,
      lines: [keys],
      fields: { data: { type: 'lines', label: LANG.VALUE, rows: 6, initialValue: JSON.stringify(val) } },
      onSave: ({ data }) => this.saveSocietySettings({ level, keys, data }),
    })
  }

  /**
   * Recipients are edited as text, but merged as lists, because other people may have added recipients. If the merge
   * changes nothing in a list, its text stays as the person typed it.
   */
  protected override mergeFormChanges(current: ConfigurationForm, before: ConfigurationForm, after: ConfigurationForm) {
    const editedLists = toRecipientLists(after)
    const mergedLists = mergeChanges(toRecipientLists(current), toRecipientLists(before), editedLists)
    return {
      ...super.mergeFormChanges(current, before, after),
      ...getChangedFields(toRecipientTexts(editedLists), toRecipientTexts(mergedLists)),
    }
  }

  /** A save includes all sections. If a field is invalid, its section is opened, so that the person can correct it. */
  private async validateAndShowFirstError(): Promise<boolean> {
    const checks = createConfigurationChecks(this.form)
    const firstInvalidField = checks.find(([isInvalid]) => isInvalid)?.[2]
    if (firstInvalidField) this.showSection(getFieldSection(firstInvalidField))
    await nextTick()
    return validateForm(checks)
  }

  private async saveSocietySettings(entry: SettingValues): Promise<boolean> {
    const post = () => DataService.postRequest('updateSocietyConfig', entry)
    const reply = await this.sendWrite('entry', post)
    if (!reply) return false
    const record = parseSettingsObject(reply.data)
    // The forms on this screen also contain this entry, so they must show the saved value.
    if (record && Object.keys(record).length) this.mergeStoredChanges(record)
    else void this.reload()
    this.reloadSocietyConfiguration()
    return true
  }

  /** Reloads the shell's copies of the configuration, which other screens use. */
  private reloadSocietyConfiguration(): void {
    void this.shell.society.societyConfig()
    void this.shell.society.getSocietyConfigurations()
  }
}
