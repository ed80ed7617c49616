import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { listIn, Loaded } from '@/common/screen/Loaded'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { slotChecks, slotFields, slotLocations, withAnswers, type Slot } from './slotRecord'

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
    await ask({
      heading: slot.id ? LANG.UPDATE_PARKING : LANG.ADD_PARKING,
      fields: slotFields(slot, NEEDED),
      ok: LANG.SAVE,
      save: (answers) => this.addParking(withAnswers(slot, answers)),
    })
  }

  private getParkingByUnit() {
    return DataService.getRequest(at`getParkingByFlatno/${this.flatNo}`)
  }

  private async addParking(slot: Slot): Promise<boolean> {
    if (!passes(slotChecks(slot, NEEDED))) return false
    const post = () =>
      DataService.postRequest(DataService.addSociety(slot.id ? 'updateParking' : 'addNewParking'), slot)
    if (!(await this.send('save', post, { accepted: isNoError, place: 'snackbar' }))) return false
    void this.parkings.load()
    return true
  }
}
