import { importSheet } from '@/admin/blocks/importSheet'
import { charges } from '@/admin/books/charge'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { JSONToCSV } from '@/common/files/csv'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { UnitCustomFields } from '../UnitCustomFields'
import { findCurrentCharge, toExportRow, parseCustomValues, type CustomCharge } from './customCharge'
import { CustomChargeEditor } from './CustomChargeEditor'

export type CustomChargeFilter = { charge_id?: number; flat_no?: string; disabled?: 0 | 1 }

/** Lists the units that have their own rate, tax or terms for a charge. */
export class CustomChargeController extends AdminScreen {
  filter: CustomChargeFilter = {}
  readonly list = this.addController(
    new LoadedList<CustomCharge, CustomChargeFilter>((filter) => DataService.getRequest('usercustomcharges', filter)),
  )
  readonly customFields = this.addController(new UnitCustomFields('USER_CHARGE_FORM'))

  override start(): void {
    void this.getResultIfLatest('charges', charges.load())
    void this.filterChargeUnitClusterWise()
    this.customFields.start()
  }

  async filterChargeUnitClusterWise(filter: CustomChargeFilter = {}): Promise<void> {
    this.filter = filter
    await this.list.load(filter)
  }

  /** The form for a new record already contains the unit and the charge by which the list is filtered. */
  async EditCharge(record?: CustomCharge): Promise<void> {
    if (!(await this.getResultIfLatest('charges', charges.load()))) return
    const editor = new CustomChargeEditor(record, () => this.filterChargeUnitClusterWise(), this.filter)
    editor.start()
    await openDialog(() => import('./CustomChargeDialog.vue'), { editor }, { size: 'lg' })
    editor.end()
  }

  openCutomField(record: CustomCharge): Promise<void> {
    return this.customFields.openCutomField({
      flat_no: record.flat_no,
      values: parseCustomValues(record),
      save: (applyFieldChanges) =>
        this.updateUserCustomCharge(record, (current) => ({
          ...current,
          data: applyFieldChanges(parseCustomValues(current)),
        })),
    })
  }

  exportCustomCharge(): void {
    const customFieldKeys = this.customFields.fields.map(({ col_name }) => col_name!)
    const rows = this.list.rows.map((record) => toExportRow(record, customFieldKeys))
    JSONToCSV(rows, '', true)
  }

  async importCustomCharge(): Promise<void> {
    const imported = await importSheet({
      heading: insertValues(LANG.IMPORT_NAMED, { name: LANG.CUSTOM_CHARGE }),
      extensions: ['csv'],
      fields: { charge_id: { type: 'search', label: LANG.CHARGE, choices: () => charges.choices } },
      confirm: (_, { charge_id }) => validateForm([[!charge_id, LANG.SELECT_CHARGE, 'charge_id']]),
      upload: (file, answers) => DataService.uploadCSVRequest('import/customcharge', file, answers),
      sendOptions: { isAccepted: hasNoError },
    })
    if (imported) await this.list.reload()
  }

  private async updateUserCustomCharge(
    record: CustomCharge,
    applyChanges: (current: CustomCharge) => CustomCharge,
  ): Promise<boolean> {
    const request = async () =>
      DataService.postRequest('usercustomcharge', applyChanges(await findCurrentCharge(record)))
    if (!(await this.sendWrite(`save ${record.id}`, request))) return false
    void this.filterChargeUnitClusterWise()
    return true
  }
}
