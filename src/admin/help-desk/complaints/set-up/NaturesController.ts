import { natures, staffTypes } from '@/admin/services/deskLookUps'
import { isSameId } from '@/common/format/lookupMaps'
import { findCurrentVersion } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { undefinedToNull } from '@/common/society/jsonFields'
import { isFlagSet, type Flag } from '@/common/society/records'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { natureFields, subNatureFields, type NatureRow, type SubNatureRow } from './natureForms'

/** Either kind, as a form has it or the service. */
interface Nature {
  staff_type?: string | null
  staff_type_id?: number | string | null
  unhandled?: Flag
}

const getNatures = () => DataService.getRequest('getComplaintAndStaffType')

/** The natures and sub-natures that complaints are logged against. */
export class NaturesController extends Controller {
  readonly complaintStaffType = this.addController(new LoadedList<NatureRow>(getNatures))
  readonly complaintSubNature = this.addController(
    new LoadedList<SubNatureRow>(() => DataService.getRequest('getcomplaintsubcategory')),
  )
  /** Sub-natures are entered nature by nature, so the next form starts with the nature of the last. */
  private lastNature?: number

  constructor(private readonly changed: () => unknown) {
    super()
  }

  override start(): void {
    void this.complaintStaffType.load()
    void this.complaintSubNature.load()
  }

  natureName({ complaint_category_id: id }: SubNatureRow): string {
    return this.complaintStaffType.rows.find((row) => isSameId(row.complaint_category_id, id))?.complaint_category ?? ''
  }

  async addComplaintCatg(): Promise<void> {
    await this.askNature('addComplaintAndStaffType', LANG.PLEASE_WRITE_MESSAGE_TO_CUSTOMER)
  }

  async updateComplaintCatg(row: NatureRow): Promise<void> {
    await this.askNature('updateComplaintAndStaffType', LANG.PLEASE_PROVIDE_A_MESSAGE_FOR_DISPLAY_IN_ADD_COMPLAINT, row)
  }

  async addComplaintSubCatg(): Promise<void> {
    const added = await this.askSubNature('addcomplaintsubcategory', { complaint_category_id: this.lastNature })
    if (added) this.lastNature = added.complaint_category_id
  }

  async updateComplaintSubCatg(row: SubNatureRow): Promise<void> {
    await this.askSubNature('updatecomplaintsubcategory', row)
  }

  private askNature(path: string, withoutMessage: string, row?: NatureRow) {
    void this.latestResult('staffTypes', staffTypes.load())
    const fields = natureFields(row)
    const before = createForm(fields)
    const stored =
      row && (() => findCurrentVersion(row, getNatures(), ({ complaint_category_id }) => complaint_category_id))
    return askQuestion({
      heading: LANG.COMPLAINT_NATURE,
      fields,
      okLabel: LANG.SAVE,
      onSave: async (form) => {
        if (!validateForm([[form.unhandled && !form.remarks, withoutMessage, 'remarks']])) return false
        if (!(await this.post(path, before, form, stored))) return false
        void this.complaintStaffType.reload()
        for (const lookUp of [natures, staffTypes]) if (lookUp.value) void lookUp.reload()
        this.changed()
        return true
      },
    })
  }

  private askSubNature(path: string, row: Partial<SubNatureRow>) {
    const fields = subNatureFields(() => this.complaintStaffType.rows, row)
    const before = createForm(fields)
    const stored = row.id ? () => this.complaintSubNature.loadCurrentVersion(row as SubNatureRow) : undefined
    return askQuestion({
      heading: LANG.SUB_NATURE,
      fields,
      okLabel: LANG.SAVE,
      onSave: async (form) => {
        if (!(await this.post(path, before, form, stored))) return false
        void this.complaintSubNature.reload()
        return true
      },
    })
  }

  /** Of a stored one, only what the form has changed since `before`. */
  private post(path: string, before: Nature, form: Nature, stored?: () => Promise<Nature>) {
    const request = async () => {
      const record: Nature = stored
        ? undefinedToNull(mergeChanges(await stored(), before, form))
        : { ...form, staff_type_id: form.staff_type_id || undefined }
      const staff_type = staffTypes.getName(record.staff_type_id) || record.staff_type
      return DataService.postRequest(path, { ...record, staff_type, unhandled: Number(isFlagSet(record.unhandled)) })
    }
    return this.sendWrite(`${path} ${JSON.stringify(form)}`, request, { isAccepted: isNoError })
  }
}
