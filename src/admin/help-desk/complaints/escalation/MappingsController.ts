/*
 * Keeps the list of escalation mappings, lets staff add one, and can have people notified about
 * unclosed complaints. Three lists load side by side on start: the mappings themselves, and the
 * categories and users that turn the ids in a mapping into names and fill the choices of the form.
 * A new mapping goes from the prompt through a check of its required fields to the service. Only
 * after an accepted write does it become the start of the next form and is the mapping list loaded
 * again.
 */
import { distinguishEqualLabels } from '@/common/format/distinguishEqualLabels'
import { parseJsonList } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt, type Choice } from '@/common/ui/dialogs/ask'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { toIdChoices, getChoiceLabel } from '@/common/ui/inputs/selection'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { getUserName } from '../wording'
import { createSendOptions } from './LevelsController'

const COM_NATURE_LIST = 'getcomplaintcategory'
const COM_ESC_LEVEL = 'complaintescalation'

interface NamedRecord {
  id: number
  name: string
}

export interface EscalationMapping<Notify = unknown> {
  complaint_category_id?: Choice['value']
  complaint_subcategory_id?: Choice['value']
  level?: number
  name?: string
  /** User ids. In a stored mapping, they are often JSON text. */
  notify?: Notify
}

/** The people who are informed about unclosed complaints of a certain type and subtype. */
export class MappingsController extends Controller {
  readonly escLevelList = this.addController(
    new LoadedList<EscalationMapping>(() => DataService.getRequest(COM_ESC_LEVEL)),
  )
  /**
   * Subcategories come nested in their category under the key `sub_catagory`. Keep that spelling,
   * because `getSubNatureChoices` reads the same key.
   */
  private readonly natureList = this.addController(
    new LoadedList<NamedRecord & { sub_catagory?: NamedRecord[] | null }>(() =>
      DataService.getRequest(COM_NATURE_LIST),
    ),
  )
  private readonly nonResident = this.addController(
    new LoadedList<{ user_id: number; name?: string; phone_no?: string | null }>(() =>
      DataService.getRequest('getSupAdminUsersGroupRole'),
    ),
  )
  /** The last saved mapping. The next form starts with it, because people often add several similar ones. */
  private newObj: EscalationMapping<Choice['value'][]> = {}

  /**
   * Users without a name can't be chosen. A stored mapping may still contain the id of such a
   * user, which is why `formatNotifiedUsers` has fallbacks.
   */
  private get userChoices(): Choice[] {
    const choices = this.nonResident.rows.flatMap(({ user_id, name, phone_no }) =>
      name ? { value: user_id, label: name, getDetail: () => phone_no } : [],
    )
    return distinguishEqualLabels(choices)
  }

  /**
   * Nothing waits for these loads, so mappings can arrive before the categories or users that
   * their names depend on.
   */
  override start(): void {
    for (const list of [this.escLevelList, this.natureList, this.nonResident]) void list.load()
  }

  getNatureName({ complaint_category_id = '' }: EscalationMapping): string {
    return getChoiceLabel(toIdChoices(this.natureList.rows), complaint_category_id)
  }

  /**
   * Looks only among the subcategories of the mapping's own category, so both ids are needed to
   * find a name.
   */
  getSubNatureName({ complaint_category_id, complaint_subcategory_id = '' }: EscalationMapping): string {
    return getChoiceLabel(this.getSubNatureChoices(complaint_category_id), complaint_subcategory_id)
  }

  /**
   * Tries the label from the user choices first, then `getUserName`, and finally shows the id
   * itself, so a user who isn't in the list still leaves a trace. The names keep the order of the
   * ids: with [2, 1], user 2 comes first.
   */
  formatNotifiedUsers({ notify }: EscalationMapping): string {
    const getName = (id: number) =>
      this.userChoices.find(({ value }) => isSameId(value, id))?.label ?? (getUserName(id) || id)
    return parseJsonList<number>(notify).map(getName).join(', ')
  }

  async addEscalationMapping(): Promise<void> {
    // Only a list with a failure reason is requested again. The prompt opens without waiting for
    // it.
    for (const list of [this.natureList, this.nonResident]) if (list.reason) void list.reload()
    const lastMapping = this.newObj
    const requiredText = LANG.KINDLY_SELECT_MANDATORY
    await openPrompt({
      heading: LANG.NATURE_WISE_ESCALATION_MAPPING,
      fields: {
        complaint_category_id: {
          type: 'choice',
          label: LANG.NATURE,
          required: requiredText,
          initialValue: lastMapping.complaint_category_id,
          // A function rather than a fixed array, so each call reads the rows that are loaded by
          // then.
          choices: () => toIdChoices(this.natureList.rows),
        },
        complaint_subcategory_id: {
          type: 'choice',
          label: LANG.SUB_NATURE,
          required: requiredText,
          initialValue: lastMapping.complaint_subcategory_id,
          // Depends on the category currently in the form, so another category brings other
          // subcategories.
          choices: (form) => this.getSubNatureChoices(form.complaint_category_id),
        },
        level: {
          type: 'choice',
          label: LANG.LEVEL_OF_ESCALATION,
          required: requiredText,
          initialValue: lastMapping.level,
          choices: [1, 2, 3].map((value) => ({ value, label: `${LANG.LEVEL_OF_ESCALATION} ${value}` })),
        },
        name: { type: 'text', label: LANG.NAME, required: requiredText, initialValue: lastMapping.name },
        notify: {
          type: 'many',
          label: LANG.NOTIFY_USERS,
          required: requiredText,
          initialValue: lastMapping.notify,
          choices: () => this.userChoices,
          wide: true,
        },
      },
      // The prompt can't be completed without both lists. If both have failed, the reason for the
      // categories is the one shown.
      getDialogMessages: () => ({ error: this.natureList.reason ?? this.nonResident.reason }),
      okLabel: LANG.SAVE,
      onSave: this.saveMapping,
    })
  }

  /**
   * Sends one request for the whole society, without naming a mapping. It changes no list here, so
   * nothing is loaded again.
   */
  async notifyEscalationByNature(): Promise<void> {
    const requestBody = { type: 'NOT_CLOSED', notify: 1 }
    const sendNotification = () =>
      DataService.postRequest(DataService.societyPath('escalateComplaintbynature'), requestBody)
    await this.sendWrite('notify', sendNotification, createSendOptions(LANG.NOTIFIED))
  }

  private getSubNatureChoices(natureId: unknown): Choice[] {
    return toIdChoices(parseJsonList(this.natureList.rows.find(({ id }) => isSameId(id, natureId))?.sub_catagory))
  }

  /**
   * Returns false if a field is missing or the write fails, which keeps the prompt open with what
   * was entered.
   */
  private async saveMapping(form: EscalationMapping<Choice['value'][]>): Promise<boolean> {
    const requiredFields = ['complaint_category_id', 'complaint_subcategory_id', 'level', 'name', 'notify'] as const
    // Converting to text lets one test cover every field type. An empty array is truthy, but its
    // text is '', so a mapping without users is refused, while [2, 1] becomes '2,1' and passes.
    if (
      !validateForm(
        requiredFields.map((name): Check => [!String(form[name] || ''), LANG.KINDLY_SELECT_MANDATORY, name]),
      )
    )
      return false
    const sendMapping = () => DataService.postRequest(COM_ESC_LEVEL, { ...form, type: 'NOT_CLOSED' })
    if (!(await this.sendWrite(`save ${form.name}`, sendMapping, createSendOptions(LANG.UPDATED_SUCCESSFULLY))))
      return false
    this.newObj = form // The next form starts with these values.
    // Not awaited, so the prompt can close before the new row has arrived.
    void this.escLevelList.reload()
    return true
  }
}
