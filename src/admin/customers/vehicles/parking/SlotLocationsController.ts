import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import type { Constant } from '@/common/society/records'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { SLOT_LOCATION, parkingSlotLocations } from './slotRecord'

const NAME_FIELD = { type: 'text', label: LANG.NAME, required: true } as const

/** Manages the locations of parking slots. Renaming a location also changes its slots, which store the name. */
export class SlotLocationsController extends Controller {
  constructor(private readonly onSlotsChange: () => void) {
    super()
  }

  getSlotLocation(): void {
    void parkingSlotLocations.reload()
  }

  async addSlotLocation(): Promise<void> {
    await openPrompt({
      heading: LANG.ADD_SLOT_LOCATION,
      fields: { name: NAME_FIELD },
      okLabel: LANG.SAVE,
      onSave: ({ name }) => this.saveLocation('addsocietyConstant', async () => ({ name })),
    })
  }

  async updateSlotLocation(location: Constant): Promise<void> {
    /**
     * The service finds the slots by this old name. The name is kept for a second attempt, because the first attempt
     * may have renamed only the location.
     */
    let oldLocationName: string | undefined
    const mergeNameIntoLatestLocation = async (name: string) => {
      const latestLocation = await parkingSlotLocations.loadCurrentVersion(location)
      oldLocationName ??= latestLocation.name
      return { ...latestLocation, name }
    }
    await openPrompt({
      heading: LANG.SLOT_LOCATION,
      lines: [`${LANG.SLOT_EDIT_WARNING}?`],
      fields: { name: { ...NAME_FIELD, initialValue: location.name } },
      okLabel: LANG.UPDATE,
      onSave: async ({ name }) =>
        (await this.saveLocation(encodedPath`updatesocietyConstant/${location.id}`, () =>
          mergeNameIntoLatestLocation(name),
        )) && this.renameLocationInSlots({ name: 'slot_location', old_value: oldLocationName, new_value: name }),
    })
  }

  private async renameLocationInSlots(change: object): Promise<boolean> {
    const bulkUpdate = () => DataService.putRequest(DataService.addSociety('parking/bulkupdate'), change)
    if (!(await this.sendWrite('slots', bulkUpdate, { isAccepted: hasNoError, successText: false }))) return false
    this.onSlotsChange()
    return true
  }

  private async saveLocation(path: string, loadLocation: () => Promise<object>): Promise<boolean> {
    const sendLocation = async () => DataService.postRequest(path, { ...(await loadLocation()), type: SLOT_LOCATION })
    if (!(await this.sendWrite(path, sendLocation, { isAccepted: hasNoError, place: 'snackbar' }))) return false
    this.getSlotLocation()
    return true
  }
}
