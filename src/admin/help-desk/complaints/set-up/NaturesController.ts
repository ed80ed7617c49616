import { natures, staffTypes } from '@/admin/services/deskLookUps'
import { isSameId } from '@/common/format/lookupMaps'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { undefinedToNull } from '@/common/society/jsonFields'
import { isFlagSet, type Flag } from '@/common/society/records'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { createNatureFields, createSubNatureFields, type NatureRow, type SubNatureRow } from './natureForms'

/** A complaint type or subtype, either from a form or from the service. */
interface NatureFields {
  staff_type?: string | null
  staff_type_id?: number | string | null
  unhandled?: Flag
}

const requestNatures = () => DataService.getRequest('getComplaintAndStaffType')

/** The complaint types (natures) and subtypes (sub-natures) that people can choose for a complaint. */
export class NaturesController extends Controller {
  readonly complaintStaffType = this.addController(new LoadedList<NatureRow>(requestNatures))
  readonly complaintSubNature = this.addController(
    new LoadedList<SubNatureRow>(() => DataService.getRequest('getcomplaintsubcategory')),
  )
  /** The complaint type preselected for the next subtype, because people often add several subtypes of one type. */
  private lastNatureId?: number

  constructor(private readonly onChanged: () => unknown) {
    super()
  }

  override start(): void {
    void this.complaintStaffType.load()
    void this.complaintSubNature.load()
  }

  getNatureName({ complaint_category_id: id }: SubNatureRow): string {
    return this.complaintStaffType.rows.find((row) => isSameId(row.complaint_category_id, id))?.complaint_category ?? ''
  }

  async addComplaintCatg(): Promise<void> {
    await this.openNatureDialog('addComplaintAndStaffType', LANG.PLEASE_WRITE_MESSAGE_TO_CUSTOMER)
  }

  async updateComplaintCatg(row: NatureRow): Promise<void> {
    await this.openNatureDialog(
      'updateComplaintAndStaffType',
      LANG.PLEASE_PROVIDE_A_MESSAGE_FOR_DISPLAY_IN_ADD_COMPLAINT,
      row,
    )
  }

  async addComplaintSubCatg(): Promise<void> {
    const added = await this.openSubNatureDialog('addcomplaintsubcategory', {
      complaint_category_id: this.lastNatureId,
    })
    if (added) this.lastNatureId = added.complaint_category_id
  }

  async updateComplaintSubCatg(row: SubNatureRow): Promise<void> {
    await this.openSubNatureDialog('updatecomplaintsubcategory', row)
  }

  private openNatureDialog(savePath: string, missingMessageText: string, row?: NatureRow) {
    void this.getResultIfLatest('staffTypes', staffTypes.load())
    const fields = createNatureFields(row)
    const initialForm = createForm(fields)
    const loadStoredNature =
      row && (() => findCurrentVersion(row, requestNatures(), ({ complaint_category_id }) => complaint_category_id))
    return openPrompt({
      heading: LANG.COMPLAINT_NATURE,
      fields,
      okLabel: LANG.SAVE,
      onSave: async (form) => {
        if (!validateForm([[form.unhandled && !form.remarks, missingMessageText, 'remarks']])) return false
        if (!(await this.saveRecord(savePath, initialForm, form, loadStoredNature))) return false
        void this.complaintStaffType.reload()
        for (const lookUp of [natures, staffTypes]) if (lookUp.value) void lookUp.reload()
        this.onChanged()
        return true
      },
    })
  }

  private openSubNatureDialog(savePath: string, row: Partial<SubNatureRow>) {
    const fields = createSubNatureFields(() => this.complaintStaffType.rows, row)
    const initialForm = createForm(fields)
    const loadStoredSubNature = row.id
      ? () => this.complaintSubNature.loadCurrentVersion(row as SubNatureRow)
      : undefined
    return openPrompt({
      heading: LANG.SUB_NATURE,
      fields,
      okLabel: LANG.SAVE,
      onSave: async (form) => {
        if (!(await this.saveRecord(savePath, initialForm, form, loadStoredSubNature))) return false
        void this.complaintSubNature.reload()
        return true
      },
    })
  }

  /** Saves a new record, or changes only the edited fields of a stored one, so that a colleague's changes stay. */
  private saveRecord(
    path: string,
    initialForm: NatureFields,
    form: NatureFields,
    loadStoredRecord?: () => Promise<NatureFields>,
  ) {
    const mergeAndSaveNature = async () => {
      const record: NatureFields = loadStoredRecord
        ? undefinedToNull(mergeChanges(await loadStoredRecord(), initialForm, form))
        : { ...form, staff_type_id: form.staff_type_id || undefined }
      const staff_type = staffTypes.getName(record.staff_type_id) || record.staff_type
      return DataService.postRequest(path, { ...record, staff_type, unhandled: Number(isFlagSet(record.unhandled)) })
    }
    return this.sendWrite(`${path} ${JSON.stringify(form)}`, mergeAndSaveNature, { isAccepted: hasNoError })
  }
}
