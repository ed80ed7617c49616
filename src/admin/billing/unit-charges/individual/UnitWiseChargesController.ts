import { importSheet } from '@/admin/blocks/importSheet'
import { charges } from '@/admin/books/charge'
import { cycles } from '@/admin/books/cycle'
import { planNameOf } from '@/admin/books/usablePlans'
import { Screen } from '@/admin/shell/Screen'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { isNoError } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import { withEmptied } from '@/common/society/jsonFields'
import { isSet } from '@/common/society/records'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { userOf, type UnitChoice } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { UnitFields } from '../UnitFields'
import { entryBody, entryChecks, importOutcome, isImported, valuesOf, type Entry } from './individualCharge'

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
export class UnitWiseChargesController extends Screen {
  chargeObj: ChargeSearch = { active: true, deactive: true }
  units: UnitChoice = {}
  readonly list = this.has(
    new LoadedList<Entry, Asked>(({ chargeId, query }) =>
      DataService.getRequest(at`userindividualcharges/${chargeId}`, query),
    ),
  )
  readonly fields = this.has(new UnitFields('USER_INDV_CHARGE_FORM'))

  get charges() {
    return charges.rows.filter(({ active, applicable }) => isSet(active) && applicable === 'INDIVIDUAL')
  }

  /** Goes by the charge that is listed, even if another has been chosen since. */
  get isPerCycle(): boolean {
    return charges.find(this.list.asked?.search.chargeId)?.charge_frequency === 'PERCYCLE'
  }

  override start(): void {
    this.fields.start()
    void this.newest('cycles', cycles.load())
    void this.openFirstCharge()
  }

  async searchItems(): Promise<void> {
    const asked = this.asked()
    if (asked) await this.list.load(asked)
  }

  exportItems(): void {
    const asked = this.asked()
    if (asked) openWithSession(settings.SERVER_URL + at`getindividualchargesexport/${asked.chargeId}`, asked.query)
  }

  async edit(row: Entry): Promise<void> {
    await ask({
      heading: `${charges.nameOf(this.list.asked?.search.chargeId)} | ${row.flat_no}`,
      fields: {
        active: { type: 'checkbox', label: LANG.ACTIVE, value: isSet(row.active) },
        billing_cycle_id: {
          type: 'choice',
          label: LANG.BILLING_CYCLE,
          choices: cycleChoices(),
          value: Number(row.billing_cycle_id) || undefined,
          shown: () => !this.isPerCycle,
        },
        no_of_unit: { type: 'number', label: LANG.NO_UNIT_PERSON, min: 0, value: row.no_of_unit ?? undefined },
        remarks: { type: 'lines', label: LANG.REMARKS, value: row.remarks ?? '' },
      },
      ok: LANG.SAVE,
      save: ({ active, ...form }) => this.updateCharge({ ...row, ...withEmptied(form), active: active ? 1 : 0 }),
    })
  }

  openCutomField(row: Entry): Promise<void> {
    const save = (data: Entry['data']) => this.updateCharge({ ...row, data })
    return this.fields.openCutomField({ flat_no: row.flat_no, values: valuesOf(row), save })
  }

  async importAdvance(): Promise<void> {
    const imported = await importSheet({
      heading: fill(LANG.IMPORT_NAMED, { name: LANG.INDIVIDUAL_CHARGES }),
      upload: (file) => DataService.uploadCSVRequest('importIndividual', file),
      report: { accepted: isImported },
      outcome: importOutcome,
    })
    if (imported) await this.list.reload()
  }

  async openFirstCharge(): Promise<void> {
    await this.newest('charges', charges.load())
    this.chargeObj.chargeId ??= this.charges[0]?.id
    if (this.chargeObj.chargeId) await this.searchItems()
  }

  private asked(): Asked | undefined {
    const { chargeId, active, deactive } = this.chargeObj
    const isWhole = passes([
      [!active && !deactive, LANG.PLEASE_SELECT_ATLEAST_ONE_CHARGE_TYPE_ACTIVE_DEACTIVATE, 'active'],
      [!chargeId, LANG.PLEASE_SELECT_VALID_SEARCH_INPUTS, 'chargeId'],
    ])
    if (!isWhole) return undefined
    const status = active && deactive ? 'BOTH' : active ? 'ACTIVE' : 'INACTIVE'
    const { tower, unit } = this.units
    return { chargeId: chargeId!, query: { status, user_id: userOf({ unit })?.id, tower } }
  }

  private async updateCharge(entry: Entry): Promise<boolean> {
    if (!passes(entryChecks(entry, this.isPerCycle))) return false
    const body = entryBody(entry, this.list.asked!.search.chargeId)
    const request = () => DataService.postRequest('updateUserCycleCharges', body)
    if (!(await this.send('save', request, { accepted: isNoError, success: LANG.MSG_UPD_SUC }))) return false
    void this.list.reload()
    return true
  }
}

/** Each plan has its own cycle for a month, so the label names the plan too. */
const cycleChoices = () =>
  cycles.rows.map(({ id, bill_type }) => ({
    value: id,
    label: [cycles.nameOf(id), planNameOf(bill_type)].filter(Boolean).join(' - '),
  }))
