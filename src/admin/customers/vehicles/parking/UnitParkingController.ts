import { at } from '@/common/http/address'
import { current } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { listIn, Loaded } from '@/common/screen/Loaded'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { blankForm } from '@/common/ui/inputs/fields'
import { slotChecks, slotFields, slotLocations, withAnswers, withChanges, type Slot } from './slotRecord'

const NEEDED = LANG.CLUSTER_AND_SLOT_NUMBER_ARE_REQUIRED

/** The slots of one unit. The register of units has calls of its own for them. */
export class UnitParkingController extends Controller {
  readonly parkings = this.has(new Loaded(this.getParkingByUnit, listIn<Slot>))

  constructor(private readonly flatNo: string) {
    super()
  }

  override start(): void {
    void this.parkings.load()
  }

  async editParking(slot: Slot = { unit_no: this.flatNo }): Promise<void> {
    void this.newest('locations', slotLocations.load())
    const fields = slotFields(slot, NEEDED)
    await ask({
      heading: slot.id ? LANG.UPDATE_PARKING : LANG.ADD_PARKING,
      fields,
      ok: LANG.SAVE,
      save: (answers) => this.addParking(slot, blankForm(fields), answers),
    })
  }

  private getParkingByUnit() {
    return DataService.getRequest(at`getParkingByFlatno/${this.flatNo}`)
  }

  private async addParking(slot: Slot, before: Slot, answers: Slot): Promise<boolean> {
    const typed = withAnswers(slot, answers)
    if (!passes(slotChecks(typed, NEEDED))) return false
    const post = async () => {
      if (!slot.id) return DataService.postRequest(DataService.addSociety('addNewParking'), typed)
      const now = await current(slot, this.getParkingByUnit())
      return DataService.postRequest(DataService.addSociety('updateParking'), withChanges(now, before, answers))
    }
    if (!(await this.send(`save ${slot.id}`, post, { accepted: isNoError, place: 'snackbar' }))) return false
    void this.parkings.reload()
    return true
  }
}
