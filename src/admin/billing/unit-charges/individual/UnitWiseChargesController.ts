import { importSheet } from '@/admin/blocks/importSheet'
import { charges } from '@/admin/books/charge'
import { cycles } from '@/admin/books/cycle'
import { AdminScreen } from '@/admin/shell/Screen'
import { encodedPath } from '@/common/http/address'
import { findCurrentVersion } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { isNoError } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/laidOver'
import { settings } from '@/common/settings'
import { undefinedToNull } from '@/common/society/jsonFields'
import { isFlagSet } from '@/common/society/records'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import { getChosenUser, type UnitChoice } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { UnitFields } from '../UnitFields'
import {
  entryBody,
  entryChecks,
  entryFields,
  importOutcome,
  isImported,
  valuesOf,
  type Entry,
} from './individualCharge'

interface ChargeSearch {
  chargeId?: number
  active: boolean
  deactive: boolean
}

interface Asked {
  chargeId: number
  query: { status: string; user_id?: number; tower?: string }
}

/** The charges that are switched on unit by unit, such as a second parking space. */
export class UnitWiseChargesController extends AdminScreen {
  chargeObj: ChargeSearch = { active: true, deactive: true }
  units: UnitChoice = {}
  readonly list = this.addController(new LoadedList<Entry, Asked>(getEntries))
  readonly fields = this.addController(new UnitFields('USER_INDV_CHARGE_FORM'))

  get charges() {
    return charges.rows.filter(({ active, applicable }) => isFlagSet(active) && applicable === 'INDIVIDUAL')
  }

  /** Goes by the charge that is listed, even if another has been chosen since. */
  get isPerCycle(): boolean {
    return charges.findById(this.list.lastRequest?.search.chargeId)?.charge_frequency === 'PERCYCLE'
  }

  override start(): void {
    this.fields.start()
    void this.latestResult('cycles', cycles.load())
    void this.openFirstCharge()
  }

  async searchItems(): Promise<void> {
    const asked = this.asked()
    if (asked) await this.list.load(asked)
  }

  exportItems(): void {
    const asked = this.asked()
    if (asked)
      openWithSession(settings.SERVER_URL + encodedPath`getindividualchargesexport/${asked.chargeId}`, asked.query)
  }

  async edit(row: Entry): Promise<void> {
    const shown = (entry: Entry) => createForm(entryFields(entry, this.isPerCycle))
    await askQuestion({
      heading: `${charges.getName(this.list.lastRequest?.search.chargeId)} | ${row.flat_no}`,
      fields: entryFields(row, this.isPerCycle),
      okLabel: LANG.SAVE,
      onSave: (form) =>
        this.updateCharge(row, (now) => {
          const { active, ...changed } = mergeChanges(shown(now), shown(row), form)
          return { ...now, ...undefinedToNull(changed), active: active ? 1 : 0 }
        }),
    })
  }

  openCutomField(row: Entry): Promise<void> {
    return this.fields.openCutomField({
      flat_no: row.flat_no,
      values: valuesOf(row),
      save: (edited) => this.updateCharge(row, (now) => ({ ...now, data: edited(valuesOf(now)) })),
    })
  }

  async importAdvance(): Promise<void> {
    const imported = await importSheet({
      heading: fill(LANG.IMPORT_NAMED, { name: LANG.INDIVIDUAL_CHARGES }),
      upload: (file) => DataService.uploadCSVRequest('importIndividual', file),
      report: { isAccepted: isImported },
      outcome: importOutcome,
    })
    if (imported) await this.list.reload()
  }

  async openFirstCharge(): Promise<void> {
    await this.latestResult('charges', charges.load())
    this.chargeObj.chargeId ??= this.charges[0]?.id
    if (this.chargeObj.chargeId) await this.searchItems()
  }

  private asked(): Asked | undefined {
    const { chargeId, active, deactive } = this.chargeObj
    const isWhole = validateForm([
      [!active && !deactive, LANG.PLEASE_SELECT_ATLEAST_ONE_CHARGE_TYPE_ACTIVE_DEACTIVATE, 'active'],
      [!chargeId, LANG.PLEASE_SELECT_VALID_SEARCH_INPUTS, 'chargeId'],
    ])
    if (!isWhole) return undefined
    const status = active && deactive ? 'BOTH' : active ? 'ACTIVE' : 'INACTIVE'
    const { tower, unit } = this.units
    return { chargeId: chargeId!, query: { status, user_id: getChosenUser({ unit })?.id, tower } }
  }

  private async updateCharge(row: Entry, edited: (now: Entry) => Entry): Promise<boolean> {
    if (!validateForm(entryChecks(edited(row), this.isPerCycle))) return false
    const { chargeId } = this.list.lastRequest!.search
    const request = async () => {
      // A unit that has never had the charge has no entry, and so no id.
      const all = getEntries({ chargeId, query: { status: 'BOTH', user_id: row.user_id } })
      const now = await findCurrentVersion(row, all, ({ user_id }) => user_id)
      return DataService.postRequest('updateUserCycleCharges', entryBody(edited(now), chargeId))
    }
    const report = { isAccepted: isNoError, successText: LANG.MSG_UPD_SUC }
    if (!(await this.sendWrite(`save ${row.user_id}`, request, report))) return false
    void this.list.reload()
    return true
  }
}

const getEntries = ({ chargeId, query }: Asked) =>
  DataService.getRequest(encodedPath`userindividualcharges/${chargeId}`, query)
