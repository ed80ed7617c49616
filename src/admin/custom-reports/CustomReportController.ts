import { parseJsonList } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { deepCopy } from '@/common/screen/deepCopy'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { AdminScreen } from '../shell/AdminScreen'
import { ViewStack } from '../shell/ViewStack'

/** The definition from which a custom report is created. A save also sends back the fields that aren't listed here. */
export interface ReportDefinition {
  id: number
  name: string
  /** `select_field` and `order_by` are JSON text: the names of the available fields, and the sort order. */
  select_field?: string | null
  order_by?: string | null
}

interface SortRow {
  field?: string
  order?: 'asc' | 'desc'
}

interface ReportForm {
  name?: string
  report_id?: number
  select_field_disp: string[]
  order_by: SortRow[]
}

export const parseFieldNames = ({ select_field }: ReportDefinition) => parseJsonList<string>(select_field)

/** Creates a custom report for the society from a stored definition. */
export class CustomReportController extends AdminScreen {
  editableObj: ReportForm = { select_field_disp: [], order_by: [{}] }
  /** Whether each field is ticked. The report's columns are in the order in which the fields were first ticked. */
  checked_select_field = new Map<string, boolean>()

  readonly page = this.addController(
    new ViewStack(this.shell, { read: LANG.CUSTOM_REPORT, create: LANG.CREATE_CUSTOM_REPORT }),
  )
  readonly reportDataForSociety = this.addController(
    new LoadedList<ReportDefinition>(() => DataService.postRequest('getreportsforadmin')),
  )

  get select_field(): string[] {
    return [...this.checked_select_field].flatMap(([field, isTicked]) => (isTicked ? field : []))
  }

  override start(): void {
    void this.reportDataForSociety.load()
  }

  /** Opens the form to create a report from this definition. */
  fillEditable(definition: ReportDefinition): void {
    this.editableObj = {
      ...deepCopy(definition),
      order_by: parseJsonList(definition.order_by),
      select_field_disp: parseFieldNames(definition),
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
    const isValid = validateForm([
      [!editableObj.name, LANG.FILL_STARRED_FIELDS, 'name'],
      [!select_field.length, LANG.FILL_STARRED_FIELDS, 'select_field'],
    ])
    const request = () => DataService.postRequest('createcustomreport', { ...editableObj, select_field })
    if (isValid)
      await this.page.closeAfterSave(this.sendWrite('save', request, { isAccepted: hasNoError }).then(Boolean))
  }
}
