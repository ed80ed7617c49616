import { parseJsonList } from '@/common/format/decoded'
import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { deepCopy } from '@/common/screen/copy'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { AdminScreen } from '../shell/Screen'
import { ViewStack } from '../shell/Views'

/** What a report can be made from. Its other fields go back as they came. */
export interface Definition {
  id: number
  name: string
  /** JSON texts: of the names of the fields that it offers, and of its sort rows. */
  select_field?: string | null
  order_by?: string | null
}

interface SortRow {
  field?: string
  order?: 'asc' | 'desc'
}

interface DefinitionForm {
  name?: string
  report_id?: number
  select_field_disp: string[]
  order_by: SortRow[]
}

export const offeredFields = ({ select_field }: Definition) => parseJsonList<string>(select_field)

/** Shapes a report of the society's own from a stored definition. */
export class CustomReportController extends AdminScreen {
  editableObj: DefinitionForm = { select_field_disp: [], order_by: [{}] }
  /** In the order in which each was first ticked, which is the order of the report's columns. */
  checked_select_field = new Map<string, boolean>()

  readonly page = this.addController(
    new ViewStack(this.shell, { read: LANG.CUSTOM_REPORT, create: LANG.CREATE_CUSTOM_REPORT }),
  )
  readonly reportDataForSociety = this.addController(
    new LoadedList<Definition>(() => DataService.postRequest('getreportsforadmin')),
  )

  get select_field(): string[] {
    return [...this.checked_select_field].flatMap(([field, isTicked]) => (isTicked ? field : []))
  }

  override start(): void {
    void this.reportDataForSociety.load()
  }

  fillEditable(definition: Definition): void {
    this.editableObj = {
      ...deepCopy(definition),
      order_by: parseJsonList(definition.order_by),
      select_field_disp: offeredFields(definition),
      report_id: definition.id,
    }
    this.checked_select_field.clear()
    this.page.show('create')
  }

  toggleField(field: string): void {
    this.checked_select_field.set(field, !this.checked_select_field.get(field))
  }

  addRow(): void {
    this.editableObj.order_by.push({})
  }

  removeRow(index: number): void {
    this.editableObj.order_by.splice(index, 1)
  }

  async addCustomReport(): Promise<void> {
    const { editableObj, select_field } = this
    const isFilled = validateForm([
      [!editableObj.name, LANG.FILL_STARRED_FIELDS, 'name'],
      [!select_field.length, LANG.FILL_STARRED_FIELDS, 'select_field'],
    ])
    const request = () => DataService.postRequest('createcustomreport', { ...editableObj, select_field })
    if (isFilled) await this.page.closeAfterSave(this.sendWrite('save', request, { isAccepted: isNoError }).then(Boolean))
  }
}
