import { importSheet } from '@/admin/blocks/importSheet'
import { advanceCharges, charges } from '@/admin/books/charge'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { encodedPath, withQuery } from '@/common/http/address'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { hasNoError, getReplyMessage } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { globalCons, getNameTable } from '@/common/society/globalCons'
import { undefinedToNull } from '@/common/society/jsonFields'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import {
  getUnitLevelChoices,
  getUnitNumberPrefix,
  getUserOfChosenUnit,
  type UnitChoice,
} from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { Pages } from '@/common/ui/lists/Pages'
import {
  createAdvanceBody,
  createAdvanceChecks,
  createAdvanceFields,
  getChargeName,
  type Advance,
  type AdvanceForm,
} from './advance'
import { askUnitAndOpenHistory } from './advanceHistory'

const PAGE_SIZE = 20

/** Lists the advances of one unit, or reports on those of a tower or a cluster. */
export class AdvanceChargeController extends AdminScreen {
  units: UnitChoice = {}
  readonly unitAdvances = this.addController(new LoadedList<Advance, number>(loadAdvances))
  readonly chargesRpt = this.addController(new Pages<Advance, string>(getAdvChargeReport, { size: PAGE_SIZE }))

  private get userId(): number | undefined {
    return this.units.unit ? Number(getUserOfChosenUnit(this.units)?.id) : undefined
  }

  override start(): void {
    void this.getResultIfLatest('charges', advanceCharges.load())
    // Needed for the names of charges that `advanceCharges` no longer contains, and for the codes that distinguish
    // charges with the same name.
    void ignoreFailure(charges.load())
    void this.search(getFirstTower())
  }

  async search(units: UnitChoice): Promise<void> {
    this.units = units
    if (this.userId) await this.unitAdvances.load(this.userId)
    else if (getUnitNumberPrefix(units)) await this.chargesRpt.search(getUnitNumberPrefix(units))
  }

  async openAdvanceForm(row?: Advance): Promise<void> {
    if (!(await this.getResultIfLatest('charges', advanceCharges.load()))) return
    await openPrompt({
      heading: row ? LANG.UPDATE_ADVANCE_CHARGE : LANG.ADD_ADVANCE_CHARGE,
      fields: createAdvanceFields(row ?? { user_id: this.userId }),
      okLabel: LANG.SAVE,
      onSave: (form) => this.addAdvCharges(form, row),
    })
  }

  async openAdvConfirm(row: Advance): Promise<void> {
    const description = [getNameTable('flat')[row.user_id], getChargeName(row.charge_id)].filter(Boolean).join(', ')
    await openPrompt({
      heading: LANG.TITLE_WAR,
      lines: [LANG.DO_YOU_WANT_TO_DELETE_THIS_ADVANCE_PAYMENT, description],
      fields: { remarks: { type: 'lines', label: LANG.REMARKS } },
      okLabel: LANG.DELETE,
      isDangerous: true,
      onSave: ({ remarks }) => this.deleteAdvance(row, remarks),
    })
  }

  async importAdvance(): Promise<void> {
    const imported = await importSheet({
      heading: insertValues(LANG.IMPORT_NAMED, { name: LANG.ADVANCE_CHARGES }),
      upload: (file) => DataService.uploadCSVRequest('importAdvance', file),
      sendOptions: { isAccepted: hasNoError },
    })
    if (imported) this.reload()
  }

  /** Asks for the unit and the charge, so that the person can also see the history of a deleted advance. */
  async openHistory(): Promise<void> {
    if (await this.getResultIfLatest('charges', advanceCharges.load()))
      await askUnitAndOpenHistory({ user_id: this.userId })
  }

  private async addAdvCharges(form: AdvanceForm, stored?: Advance): Promise<boolean> {
    if (!validateForm(createAdvanceChecks(form))) return false
    const request = async () => {
      if (!stored) return DataService.postRequest('addAdvanceCharge', createAdvanceBody(form))
      // Bills can reduce the balance at any time, so the changes are merged into the current version.
      const currentAdvance = await findCurrentVersion(stored, loadAdvances(stored.user_id))
      const mergedForm = mergeChanges(
        createForm(createAdvanceFields(currentAdvance)),
        createForm(createAdvanceFields(stored)),
        form,
      )
      return DataService.postRequest(
        'updateAdvanceCharge',
        undefinedToNull(createAdvanceBody(mergedForm, currentAdvance)),
      )
    }
    if (
      !(await this.sendWrite(`save ${stored?.id}`, request, { isAccepted: hasNoError, failureText: getRefusalReasons }))
    )
      return false
    if (stored) this.reload()
    else void this.search({ unit: globalCons.flat?.[form.user_id!] })
    return true
  }

  /**
   * An advance is money that a unit has paid before the bill. If bills have already used the advance, the service
   * refuses to delete it. The person can then confirm a second request, which forces the deletion.
   */
  private async deleteAdvance({ id }: Advance, remarks: string): Promise<boolean> {
    const createDeletionRequest = (isForced: 0 | 1) => () =>
      DataService.deleteRequest(
        withQuery(encodedPath`deleteAdvanceCharge/${id}/${isForced}`, { remarks: remarks || undefined }),
      )
    const confirmedRequest = {
      question: (reply: unknown) => (hasNoError(reply) ? undefined : getReplyMessage(reply)),
      request: createDeletionRequest(1),
    }
    if (!(await this.sendWrite(`delete ${id}`, createDeletionRequest(0), { isAccepted: hasNoError, confirmedRequest })))
      return false
    this.reload()
    return true
  }

  private reload(): void {
    void (this.userId ? this.unitAdvances : this.chargesRpt).reload()
  }
}

const loadAdvances = (userId: number) => DataService.getRequest(encodedPath`getAdvanceChargeByUser/${userId}`)

function getAdvChargeReport(text: string, page_no: number, per_page: number) {
  return DataService.getRequest(encodedPath`getAdvanceChargeByUnitLike/${text}`, { page_no, per_page })
}

/** The screen opens with one tower, because the service has no report on all units. */
const getFirstTower = (): UnitChoice => ({ tower: getUnitLevelChoices('tower')[0]?.value as string | undefined })
