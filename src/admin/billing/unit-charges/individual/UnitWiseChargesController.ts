import { importSheet } from '@/admin/blocks/importSheet'
import { charges } from '@/admin/books/charge'
import { cycles } from '@/admin/books/cycle'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { encodedPath } from '@/common/http/address'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { hasNoError } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { settings } from '@/common/settings'
import { undefinedToNull } from '@/common/society/jsonFields'
import { isFlagSet } from '@/common/society/records'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import { getUserOfChosenUnit, type UnitChoice } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { UnitCustomFields } from '../UnitCustomFields'
import {
  createIndividualChargeBody,
  createIndividualChargeChecks,
  createIndividualChargeFields,
  createImportMessages,
  hasImportedRows,
  parseCustomValues,
  type IndividualCharge,
} from './individualCharge'

interface ChargeSearchForm {
  chargeId?: number
  active: boolean
  deactive: boolean
}

interface IndividualChargeSearch {
  chargeId: number
  query: { status: string; user_id?: number; tower?: string }
}

/** The charges that are switched on for each unit separately, such as a second parking space. */
export class UnitWiseChargesController extends AdminScreen {
  chargeObj: ChargeSearchForm = { active: true, deactive: true }
  units: UnitChoice = {}
  readonly list = this.addController(new LoadedList<IndividualCharge, IndividualChargeSearch>(requestIndividualCharges))
  readonly customFields = this.addController(new UnitCustomFields('USER_INDV_CHARGE_FORM'))

  get charges() {
    return charges.rows.filter(({ active, applicable }) => isFlagSet(active) && applicable === 'INDIVIDUAL')
  }

  /** Whether the charge of the last search is billed in every cycle. The form may already show another charge. */
  get isPerCycle(): boolean {
    return charges.findById(this.list.lastRequest?.search.chargeId)?.charge_frequency === 'PERCYCLE'
  }

  override start(): void {
    this.customFields.start()
    void this.getResultIfLatest('cycles', cycles.load())
    void this.loadChargesAndSearch()
  }

  async searchItems(): Promise<void> {
    const search = this.getValidSearch()
    if (search) await this.list.load(search)
  }

  exportIndividualCharges(): void {
    const search = this.getValidSearch()
    if (search)
      openWithSession(settings.SERVER_URL + encodedPath`getindividualchargesexport/${search.chargeId}`, search.query)
  }

  async openIndividualChargeForm(row: IndividualCharge): Promise<void> {
    const toFormValues = (entry: IndividualCharge) => createForm(createIndividualChargeFields(entry, this.isPerCycle))
    await openPrompt({
      heading: `${charges.getName(this.list.lastRequest?.search.chargeId)} | ${row.flat_no}`,
      fields: createIndividualChargeFields(row, this.isPerCycle),
      okLabel: LANG.SAVE,
      onSave: (form) =>
        this.updateCharge(row, (current) => {
          const { active, ...values } = mergeChanges(toFormValues(current), toFormValues(row), form)
          return { ...current, ...undefinedToNull(values), active: active ? 1 : 0 }
        }),
    })
  }

  openCutomField(row: IndividualCharge): Promise<void> {
    return this.customFields.openCutomField({
      flat_no: row.flat_no,
      values: parseCustomValues(row),
      save: (applyFieldChanges) =>
        this.updateCharge(row, (current) => ({ ...current, data: applyFieldChanges(parseCustomValues(current)) })),
    })
  }

  async importAdvance(): Promise<void> {
    const imported = await importSheet({
      heading: insertValues(LANG.IMPORT_NAMED, { name: LANG.INDIVIDUAL_CHARGES }),
      upload: (file) => DataService.uploadCSVRequest('importIndividual', file),
      sendOptions: { isAccepted: hasImportedRows },
      createResultMessages: createImportMessages,
    })
    if (imported) await this.list.reload()
  }

  async loadChargesAndSearch(): Promise<void> {
    await this.getResultIfLatest('charges', charges.load())
    this.chargeObj.chargeId ??= this.charges[0]?.id
    if (this.chargeObj.chargeId) await this.searchItems()
  }

  private getValidSearch(): IndividualChargeSearch | undefined {
    const { chargeId, active, deactive } = this.chargeObj
    const isComplete = validateForm([
      [!active && !deactive, LANG.PLEASE_SELECT_ATLEAST_ONE_CHARGE_TYPE_ACTIVE_DEACTIVATE, 'active'],
      [!chargeId, LANG.PLEASE_SELECT_VALID_SEARCH_INPUTS, 'chargeId'],
    ])
    if (!isComplete) return undefined
    const status = active && deactive ? 'BOTH' : active ? 'ACTIVE' : 'INACTIVE'
    const { tower, unit } = this.units
    return { chargeId: chargeId!, query: { status, user_id: getUserOfChosenUnit({ unit })?.id, tower } }
  }

  private async updateCharge(
    row: IndividualCharge,
    applyChanges: (current: IndividualCharge) => IndividualCharge,
  ): Promise<boolean> {
    if (!validateForm(createIndividualChargeChecks(applyChanges(row), this.isPerCycle))) return false
    const { chargeId } = this.list.lastRequest!.search
    const request = async () => {
      // If a unit has never had this charge, its row has no stored record and no `id`. So `user_id` identifies the row.
      const entries = requestIndividualCharges({ chargeId, query: { status: 'BOTH', user_id: row.user_id } })
      const current = await findCurrentVersion(row, entries, ({ user_id }) => user_id)
      return DataService.postRequest(
        'updateUserCycleCharges',
        createIndividualChargeBody(applyChanges(current), chargeId),
      )
    }
    const sendOptions = { isAccepted: hasNoError, successText: LANG.MSG_UPD_SUC }
    if (!(await this.sendWrite(`save ${row.user_id}`, request, sendOptions))) return false
    void this.list.reload()
    return true
  }
}

const requestIndividualCharges = ({ chargeId, query }: IndividualChargeSearch) =>
  DataService.getRequest(encodedPath`userindividualcharges/${chargeId}`, query)
