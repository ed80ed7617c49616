import { parseJsonObject } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { globalCons } from '@/common/society/globalCons'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { toChoices } from '@/common/ui/inputs/selection'
import { popupMsg } from '@/common/ui/messages'
import { getTowerAndBlockNames } from '../list/UnitListController'

/** Gives a serial number to one unit, or to each unit of a tower or cluster. The service generates the numbers. */
export class SerialNumbersController extends Controller {
  async openSerialNumberDialog(): Promise<void> {
    const units = (globalCons.users ?? []).map(({ flat_no }) => flat_no!)
    const choices = toChoices([...new Set([...getTowerAndBlockNames(), ...units])])
    await openPrompt({
      heading: LANG.GENERATE_SERIAL_NUMBER,
      fields: { input: { type: 'search', label: LANG.TOWER_CLUSTER_UNIT_NO, choices, required: true } },
      onSave: ({ input }) => input && this.generateSerialNo(input),
    })
  }

  async generateSerialNo(input: string): Promise<boolean> {
    const sendRequest = () => DataService.postRequest<string[]>('generateserialno', { input })
    const reply = await this.sendWrite(`generate ${input}`, sendRequest, {
      isAccepted: hasNoError,
      successText: false,
      fallbackText: LANG.SERIAL_NUMBER_NOT_GENERATED_PLEASE_TRY_AGAIN,
    })
    if (!reply) return false
    const [skipped, numbered] = [reply[0], reply[1]].map((text) => Object.entries(parseJsonObject(text) ?? {}))
    popupMsg({
      multiDefault: [
        ...skipped!.map(([unit, reason]) => `${unit} : ${reason}`),
        ...numbered!.map(([unit]) => `${unit} : ${LANG.SERIAL_NUMBER_GENERATED}`),
      ],
    })
    return true
  }
}
