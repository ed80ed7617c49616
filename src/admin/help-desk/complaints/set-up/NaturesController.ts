import { natures, staffTypes } from '@/admin/services/deskLookUps'
import { isSameId } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { withEmptied } from '@/common/society/jsonFields'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { natureFields, subNatureFields, type NatureRow, type SubNatureRow } from './natureForms'

/** The natures and sub-natures that complaints are logged against. */
export class NaturesController extends Controller {
  readonly complaintStaffType = this.has(
    new LoadedList<NatureRow>(() => DataService.getRequest('getComplaintAndStaffType')),
  )
  readonly complaintSubNature = this.has(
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
    return ask({
      heading: LANG.COMPLAINT_NATURE,
      fields: natureFields(row),
      ok: LANG.SAVE,
      save: async (form) => {
        if (!passes([[form.unhandled && !form.remarks, withoutMessage, 'remarks']])) return false
        if (!(await this.post(path, row, form))) return false
        void this.complaintStaffType.reload()
        for (const lookUp of [natures, staffTypes]) if (lookUp.value) void lookUp.changed()
        this.changed()
        return true
      },
    })
  }

  private askSubNature(path: string, row: Partial<SubNatureRow>) {
    return ask({
      heading: LANG.SUB_NATURE,
      fields: subNatureFields(() => this.complaintStaffType.rows, row),
      ok: LANG.SAVE,
      save: async (form) => {
        if (!(await this.post(path, row, row.id ? withEmptied(form) : form))) return false
        void this.complaintSubNature.reload()
        return true
      },
    })
  }

  private post(path: string, row: object | undefined, form: { unhandled?: boolean }) {
    const body = { ...row, ...form, unhandled: Number(form.unhandled) }
    return this.send('save', () => DataService.postRequest(path, body), { accepted: isNoError })
  }
}
