import { parseJsonList } from '@/common/format/decoded'
import { isSameId } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { askQuestion, type Choice } from '@/common/ui/dialogs/ask'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { toIdChoices, getChoiceLabel } from '@/common/ui/inputs/selection'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { userName } from '../wording'
import { toldAs } from './LevelsController'

const COM_NATURE_LIST = 'getcomplaintcategory'
const COM_ESC_LEVEL = 'complaintescalation'

interface Named {
  id: number
  name: string
}

export interface Mapping<Notify = unknown> {
  complaint_category_id?: Choice['value']
  complaint_subcategory_id?: Choice['value']
  level?: number
  name?: string
  /** User ids; in a stored mapping often as JSON text. */
  notify?: Notify
}

/** Who is told about the unclosed complaints of one nature and sub-nature. */
export class MappingsController extends Controller {
  readonly escLevelList = this.addController(new LoadedList<Mapping>(() => DataService.getRequest(COM_ESC_LEVEL)))
  private readonly natureList = this.addController(
    new LoadedList<Named & { sub_catagory?: Named[] | null }>(() => DataService.getRequest(COM_NATURE_LIST)),
  )
  private readonly nonResident = this.addController(
    new LoadedList<{ user_id: number; name?: string }>(() => DataService.getRequest('getSupAdminUsersGroupRole')),
  )
  /** Mappings come in series that differ little, so a form starts as the last one was saved. */
  private newObj: Mapping<Choice['value'][]> = {}

  private get users(): Choice[] {
    return this.nonResident.rows.flatMap(({ user_id, name }) => (name ? { value: user_id, label: name } : []))
  }

  override start(): void {
    for (const list of [this.escLevelList, this.natureList, this.nonResident]) void list.load()
  }

  natureOf({ complaint_category_id = '' }: Mapping): string {
    return getChoiceLabel(toIdChoices(this.natureList.rows), complaint_category_id)
  }

  subNatureOf({ complaint_category_id, complaint_subcategory_id = '' }: Mapping): string {
    return getChoiceLabel(this.subNatures(complaint_category_id), complaint_subcategory_id)
  }

  notifiedOf({ notify }: Mapping): string {
    const nameOf = (id: number) => this.users.find(({ value }) => isSameId(value, id))?.label ?? (userName(id) || id)
    return parseJsonList<number>(notify).map(nameOf).join(', ')
  }

  async addEscalationMapping(): Promise<void> {
    for (const list of [this.natureList, this.nonResident]) if (list.reason) void list.reload()
    const last = this.newObj
    const needed = LANG.KINDLY_SELECT_MANDATORY
    await askQuestion({
      heading: LANG.NATURE_WISE_ESCALATION_MAPPING,
      fields: {
        complaint_category_id: {
          type: 'choice',
          label: LANG.NATURE,
          required: needed,
          initialValue: last.complaint_category_id,
          choices: () => toIdChoices(this.natureList.rows),
        },
        complaint_subcategory_id: {
          type: 'choice',
          label: LANG.SUB_NATURE,
          required: needed,
          initialValue: last.complaint_subcategory_id,
          choices: (form) => this.subNatures(form.complaint_category_id),
        },
        level: {
          type: 'choice',
          label: LANG.LEVEL_OF_ESCALATION,
          required: needed,
          initialValue: last.level,
          choices: [1, 2, 3].map((value) => ({ value, label: `${LANG.LEVEL_OF_ESCALATION} ${value}` })),
        },
        name: { type: 'text', label: LANG.NAME, required: needed, initialValue: last.name },
        notify: {
          type: 'many',
          label: LANG.NOTIFY_USERS,
          required: needed,
          initialValue: last.notify,
          choices: () => this.users,
          wide: true,
        },
      },
      getOutcome: () => ({ error: this.natureList.reason ?? this.nonResident.reason }),
      okLabel: LANG.SAVE,
      onSave: this.save,
    })
  }

  async notifyEscalationByNature(): Promise<void> {
    const body = { type: 'NOT_CLOSED', notify: 1 }
    const post = () => DataService.postRequest(DataService.societyPath('escalateComplaintbynature'), body)
    await this.sendWrite('notify', post, toldAs(LANG.NOTIFIED))
  }

  private subNatures(nature: unknown): Choice[] {
    return toIdChoices(parseJsonList(this.natureList.rows.find(({ id }) => isSameId(id, nature))?.sub_catagory))
  }

  private async save(form: Mapping<Choice['value'][]>): Promise<boolean> {
    const names = ['complaint_category_id', 'complaint_subcategory_id', 'level', 'name', 'notify'] as const
    if (!validateForm(names.map((name): Check => [!String(form[name] || ''), LANG.KINDLY_SELECT_MANDATORY, name])))
      return false
    const post = () => DataService.postRequest(COM_ESC_LEVEL, { ...form, type: 'NOT_CLOSED' })
    if (!(await this.sendWrite(`save ${form.name}`, post, toldAs(LANG.UPDATED_SUCCESSFULLY)))) return false
    this.newObj = form
    void this.escLevelList.reload()
    return true
  }
}
