import { encodedPath } from '@/common/http/address'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import {
  createSlotChecks,
  createSlotFields,
  parkingSlotLocations,
  mergeAnswers,
  mergeSlotChanges,
  type ParkingSlot,
} from './slotRecord'

const REQUIRED_MESSAGE = LANG.CLUSTER_AND_SLOT_NUMBER_ARE_REQUIRED

/** The service has separate requests for the slots of one unit, so `ParkingController` isn't used here. */
export class UnitParkingController extends Controller {
  readonly parkings = this.addController(new LoadedRecord(this.getParkingByUnit, getRowsIfList<ParkingSlot>))

  constructor(private readonly flatNo: string) {
    super()
  }

  override start(): void {
    void this.parkings.load()
  }

  async editParking(slot: ParkingSlot = { unit_no: this.flatNo }): Promise<void> {
    void this.getResultIfLatest('locations', parkingSlotLocations.load())
    const fields = createSlotFields(slot, REQUIRED_MESSAGE)
    await openPrompt({
      heading: slot.id ? LANG.UPDATE_PARKING : LANG.ADD_PARKING,
      fields,
      okLabel: LANG.SAVE,
      onSave: (answers) => this.addParking(slot, createForm(fields), answers),
    })
  }

  private getParkingByUnit() {
    return DataService.getRequest(encodedPath`getParkingByFlatno/${this.flatNo}`)
  }

  private async addParking(slot: ParkingSlot, initialAnswers: ParkingSlot, answers: ParkingSlot): Promise<boolean> {
    const enteredSlot = mergeAnswers(slot, answers)
    if (!validateForm(createSlotChecks(enteredSlot, REQUIRED_MESSAGE))) return false
    const addOrUpdateSlot = async () => {
      if (!slot.id) return DataService.postRequest(DataService.addSociety('addNewParking'), enteredSlot)
      const latestSlot = await findCurrentVersion(slot, this.getParkingByUnit())
      return DataService.postRequest(
        DataService.addSociety('updateParking'),
        mergeSlotChanges(latestSlot, initialAnswers, answers),
      )
    }
    if (!(await this.sendWrite(`save ${slot.id}`, addOrUpdateSlot, { isAccepted: hasNoError, place: 'snackbar' })))
      return false
    void this.parkings.reload()
    return true
  }
}
