import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import type { LookUpList } from '@/common/society/LookUpList'
import { openPrompt, type Fields } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import { saveRecord } from '../vehicleRequests'
import { devices, doors, type Device, type Door } from './accessRecord'

/** Manages the devices that control access, and the doors that each device opens. */
export class DevicesController extends Controller {
  load(): void {
    void devices.reload()
    void doors.reload()
  }

  addDevice(device?: Device): Promise<void> {
    const requiredMessage = LANG.INVALID_INPUTS_DEVICE_NAME_AND_CONTROLLER_ID_IS_REQUIRED
    return this.openRecordDialog('device', devices, device, LANG.ACCESS_DEVICE_CONTROLLER, {
      name: { type: 'text', label: LANG.DEVICE_NAME, required: requiredMessage, initialValue: device?.name },
      controller_id: {
        type: 'text',
        label: LANG.CONTROLLER_ID,
        required: requiredMessage,
        initialValue: device?.controller_id,
      },
    })
  }

  addDoor(door?: Door): Promise<void> {
    const requiredMessage = LANG['INVALID_INPUTS_DOOR_NAME_DOOR_NO_DEVICE/CONTROLLER_IS_REQUIRED']
    return this.openRecordDialog('door', doors, door, LANG.ACCESS_POINT_DOOR, {
      name: { type: 'text', label: LANG.DOOR_NAME, required: requiredMessage, initialValue: door?.name },
      door_no: { type: 'text', label: LANG.DOOR_NO, required: requiredMessage, initialValue: door?.door_no },
      device_id: {
        type: 'choice',
        label: LANG.DEVICE,
        required: requiredMessage,
        initialValue: door?.device_id,
        choices: () => devices.choices,
      },
    })
  }

  private async openRecordDialog<Row extends Device | Door>(
    path: string,
    list: LookUpList<Row>,
    storedRecord: Row | undefined,
    heading: string,
    fields: Fields,
  ) {
    const initialAnswers = createForm(fields)
    const save = async (answers: Record<string, unknown>) => {
      const checks = Object.entries(fields).map(
        ([name, { required }]) => [!answers[name], String(required), name] as const,
      )
      if (!validateForm(checks)) return false
      const sendRecord = async () => {
        const record = storedRecord
          ? mergeChanges<object>(await list.loadCurrentVersion(storedRecord), initialAnswers, answers)
          : answers
        return saveRecord(path, storedRecord?.id, record)
      }
      if (!(await this.sendWrite(`save ${path} ${storedRecord?.id}`, sendRecord))) return false
      this.load()
      return true
    }
    await openPrompt({ heading, fields, okLabel: LANG.SAVE, onSave: save })
  }
}
