import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import type { Constant } from '@/common/society/records'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { SLOT_LOCATION, slotLocations } from './slotRecord'

const NAME = { type: 'text', label: LANG.NAME, required: true } as const

/** The places where slots lie. A slot holds its location's name, not its id. */
export class SlotLocationsController extends Controller {
  constructor(private readonly slotsChanged: () => void) {
    super()
  }

  getSlotLocation(): void {
    void slotLocations.reload()
  }

  async addSlotLocation(): Promise<void> {
    await askQuestion({
      heading: LANG.ADD_SLOT_LOCATION,
      fields: { name: NAME },
      okLabel: LANG.SAVE,
      onSave: ({ name }) => this.store('addsocietyConstant', async () => ({ name })),
    })
  }

  async updateSlotLocation(location: Constant): Promise<void> {
    /** What the slots say until they are renamed too: only this dialog still knows it when that fails. */
    let old: string | undefined
    const renamed = async (name: string) => {
      const now = await slotLocations.loadCurrentVersion(location)
      old ??= now.name
      return { ...now, name }
    }
    await askQuestion({
      heading: LANG.SLOT_LOCATION,
      lines: [`${LANG.SLOT_EDIT_WARNING}?`],
      fields: { name: { ...NAME, initialValue: location.name } },
      okLabel: LANG.UPDATE,
      onSave: async ({ name }) =>
        (await this.store(encodedPath`updatesocietyConstant/${location.id}`, () => renamed(name))) &&
        this.renameInSlots({ name: 'slot_location', old_value: old, new_value: name }),
    })
  }

  private async renameInSlots(change: object): Promise<boolean> {
    const bulkUpdate = () => DataService.putRequest(DataService.addSociety('parking/bulkupdate'), change)
    if (!(await this.sendWrite('slots', bulkUpdate, { isAccepted: isNoError, successText: false }))) return false
    this.slotsChanged()
    return true
  }

  private async store(path: string, location: () => Promise<object>): Promise<boolean> {
    const post = async () => DataService.postRequest(path, { ...(await location()), type: SLOT_LOCATION })
    if (!(await this.sendWrite(path, post, { isAccepted: isNoError, place: 'snackbar' }))) return false
    this.getSlotLocation()
    return true
  }
}
