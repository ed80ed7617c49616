import { nextTick } from 'vue'
import type { LoginController } from '@/admin/shell/LoginController'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, getReplyMessage, meansNoData } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/laidOver'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import { getChangedFields, parseMap, withTicksAs, type Entries } from '../entries'
import type { Section } from '../sections'
import { SettingsDocument } from '../SettingsDocument'
import { thresholdChecks, type BillConfig } from './billConfig'
import { sectionOf } from './configurationFields'
import { configurationBody, configurationChecks, configurationForm, type ConfigurationForm } from './configurationForm'
import { recipientLists, recipientTexts } from './recipients'

/** The record comes bare. Another reply must not be taken for it, or the next save would store that instead. */
const recordIn = (reply: unknown) =>
  meansNoData(reply) ? {} : isSuccess(reply) || getReplyMessage(reply) ? undefined : parseMap(reply)

/** The society's configuration record. Each visit loads it anew, since a save sends all of it. */
export class ConfigurationController extends SettingsDocument<ConfigurationForm> {
  /** Single entries may be edited as they are stored. */
  enableEdit = false

  constructor(
    private readonly shell: LoginController,
    private readonly show: (section: Section) => void,
  ) {
    const path = encodedPath`getSocietyConfigurations/${shell.session.loggedinUser.societyId}`
    super(() => DataService.getRequest(path), recordIn, configurationForm)
  }

  change(form: ConfigurationForm): void {
    if (getChangedFields(this.form, form).complaint_auto_assign) {
      popupMsg({
        info: LANG.PLEASE_MAKE_SURE_THAT_SLOT_TIMING_FOR_ALL_STAFFS_MUST_BE_CONFIGURED_TO_MAKE_AUTO_ASSIGN_FUNCTIONAL,
      })
    }
    this.form = form
  }

  async saveSetting(): Promise<void> {
    if (!this.value || !(await this.isSound())) return
    const post = (record: Entries) => DataService.postRequest('setSocietyConfigurations', record)
    if (await this.store(configurationBody, post)) this.tellShell()
  }

  switchThresholds(switched: BillConfig): void {
    const { bill = {} } = this.form
    this.form.bill = { ...bill, ...withTicksAs(1, 0, getChangedFields(bill, switched)) }
  }

  addTHInput(): void {
    const { bill } = this.form
    if (!bill || !validateForm(thresholdChecks(bill.bal_threshold))) return
    bill.bal_threshold = [...(bill.bal_threshold ?? []), { actions: [] }]
  }

  removeTHInput(index: number): void {
    this.form.bill?.bal_threshold?.splice(index, 1)
  }

  verifyUser(): void {
    this.enableEdit = this.shell.rights.hasPermission('STG', 'U')
    if (!this.enableEdit) popupMsg({ warning: LANG.NOT_AUTHORISED_FOR_SERVICE })
  }

  /** Edits one entry as JSON text, which the service parses. `level` is 1 for an entry of the record itself. */
  async openEditSetting(level: number, keys: string, val: unknown): Promise<void> {
    if (!this.enableEdit) return
    await askQuestion({
      heading: LANG.UPDATE_YOUR_DATA_HERE,
      lines: [keys],
      fields: { data: { type: 'lines', label: LANG.VALUE, rows: 6, initialValue: JSON.stringify(val) } },
      onSave: ({ data }) => this.updateEntry({ level, keys, data }),
    })
  }

  /** Recipients are typed as one text, but others add to them too. A text that needs none of theirs stays as typed. */
  protected override withChanges(now: ConfigurationForm, before: ConfigurationForm, after: ConfigurationForm) {
    const typed = recipientLists(after)
    const lists = mergeChanges(recipientLists(now), recipientLists(before), typed)
    return {
      ...super.withChanges(now, before, after),
      ...getChangedFields(recipientTexts(typed), recipientTexts(lists)),
    }
  }

  /** A save takes in every section, so the one with the field to correct is opened first. */
  private async isSound(): Promise<boolean> {
    const checks = configurationChecks(this.form)
    const field = checks.find(([failed]) => failed)?.[2]
    if (field) this.show(sectionOf(field))
    await nextTick()
    return validateForm(checks)
  }

  private async updateEntry(entry: Entries): Promise<boolean> {
    const post = () => DataService.postRequest('updateSocietyConfig', entry)
    const reply = await this.sendWrite('entry', post)
    if (!reply) return false
    const record = parseMap(reply.data)
    // The next save would undo the change if it started from the old record.
    if (record && Object.keys(record).length) this.merge(record)
    else void this.reload()
    this.tellShell()
    return true
  }

  /** Other screens read the shell's copy. */
  private tellShell(): void {
    void this.shell.society.societyConfig()
    void this.shell.society.getSocietyConfigurations()
  }
}
