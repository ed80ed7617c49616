import { importSheet } from '@/admin/blocks/importSheet'
import { advanceCharges, charges } from '@/admin/books/charge'
import { Screen } from '@/admin/shell/Screen'
import { at, withQuery } from '@/common/http/address'
import { current } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { quietly } from '@/common/http/quietly'
import { isNoError, messageOf } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { laidOver } from '@/common/screen/laidOver'
import { globalCons, namesOf } from '@/common/society/globalCons'
import { withEmptied } from '@/common/society/jsonFields'
import { reasonsOf } from '@/common/society/reasonsOf'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { blankForm } from '@/common/ui/inputs/fields'
import { choicesAt, unitLike, userOf, type UnitChoice } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { Pages } from '@/common/ui/lists/Pages'
import { advanceBody, advanceChecks, advanceFields, chargeNameOf, type Advance, type AdvanceForm } from './advance'
import { chooseHistory } from './advanceHistory'

const size = 20

/** The advances of one unit, or as a report those of a tower or a cluster. */
export class AdvanceChargeController extends Screen {
  units: UnitChoice = {}
  readonly list = this.has(new LoadedList<Advance, number>(getAdvances))
  readonly chargesRpt = this.has(new Pages<Advance, string>(getAdvChargeReport, { size }))

  private get userId(): number | undefined {
    return this.units.unit ? Number(userOf(this.units)?.id) : undefined
  }

  override start(): void {
    void this.newest('charges', advanceCharges.load())
    // Only for the names of those that take no more advances.
    void quietly(charges.load())
    void this.search(firstTower())
  }

  async search(units: UnitChoice): Promise<void> {
    this.units = units
    if (this.userId) await this.list.load(this.userId)
    else if (unitLike(units)) await this.chargesRpt.search(unitLike(units))
  }

  /** The form of a new advance, or of this one. */
  async edit(row?: Advance): Promise<void> {
    if (!(await this.newest('charges', advanceCharges.load()))) return
    await ask({
      heading: row ? LANG.UPDATE_ADVANCE_CHARGE : LANG.ADD_ADVANCE_CHARGE,
      fields: advanceFields(row ?? { user_id: this.userId }),
      ok: LANG.SAVE,
      save: (form) => this.addAdvCharges(form, row),
    })
  }

  async openAdvConfirm(row: Advance): Promise<void> {
    const which = [namesOf('flat')[row.user_id], chargeNameOf(row.charge_id)].filter(Boolean).join(', ')
    await ask({
      heading: LANG.TITLE_WAR,
      lines: [LANG.DO_YOU_WANT_TO_DELETE_THIS_ADVANCE_PAYMENT, which],
      fields: { remarks: { type: 'lines', label: LANG.REMARKS } },
      ok: LANG.DELETE,
      danger: true,
      save: ({ remarks }) => this.deleteAdvance(row, remarks),
    })
  }

  async importAdvance(): Promise<void> {
    const imported = await importSheet({
      heading: fill(LANG.IMPORT_NAMED, { name: LANG.ADVANCE_CHARGES }),
      upload: (file) => DataService.uploadCSVRequest('importAdvance', file),
      report: { accepted: isNoError },
    })
    if (imported) this.reload()
  }

  /** An advance that was deleted has no row to open its history from. */
  async chooseHistory(): Promise<void> {
    if (await this.newest('charges', advanceCharges.load())) await chooseHistory({ user_id: this.userId })
  }

  private async addAdvCharges(form: AdvanceForm, stored?: Advance): Promise<boolean> {
    if (!passes(advanceChecks(form))) return false
    const request = async () => {
      if (!stored) return DataService.postRequest('addAdvanceCharge', advanceBody(form))
      // Bills draw on the balance at any time.
      const now = await current(stored, getAdvances(stored.user_id))
      const changed = laidOver(blankForm(advanceFields(now)), blankForm(advanceFields(stored)), form)
      return DataService.postRequest('updateAdvanceCharge', withEmptied(advanceBody(changed, now)))
    }
    if (!(await this.send(`save ${stored?.id}`, request, { accepted: isNoError, failure: reasonsOf }))) return false
    if (stored) this.reload()
    else void this.search({ unit: globalCons.flat?.[form.user_id!] })
    return true
  }

  /** The service objects to deleting an advance that bills have used, and does it when it is told to a second time. */
  private async deleteAdvance({ id }: Advance, remarks: string): Promise<boolean> {
    const attempt = (flag: 0 | 1) => () =>
      DataService.deleteRequest(withQuery(at`deleteAdvanceCharge/${id}/${flag}`, { remarks: remarks || undefined }))
    const again = {
      question: (reply: unknown) => (isNoError(reply) ? undefined : messageOf(reply)),
      request: attempt(1),
    }
    if (!(await this.send(`delete ${id}`, attempt(0), { accepted: isNoError, again }))) return false
    this.reload()
    return true
  }

  private reload(): void {
    void (this.userId ? this.list : this.chargesRpt).reload()
  }
}

const getAdvances = (userId: number) => DataService.getRequest(at`getAdvanceChargeByUser/${userId}`)

function getAdvChargeReport(text: string, page_no: number, per_page: number) {
  return DataService.getRequest(at`getAdvanceChargeByUnitLike/${text}`, { page_no, per_page })
}

/** The service has no report of all units. */
const firstTower = (): UnitChoice => ({ tower: choicesAt('tower')[0]?.value as string | undefined })
