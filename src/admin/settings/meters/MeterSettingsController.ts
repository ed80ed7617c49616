import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { undefinedToNull } from '@/common/society/jsonFields'
import type { Fields } from '@/common/ui/inputs/fields'
import { toIdChoices } from '@/common/ui/inputs/selection'
import { parseSettings, toFieldValues, replaceBooleans, type SettingValues } from '../settingsEntries'
import { SettingsDocument } from '../SettingsDocument'

export const METER_SETTING_FIELDS: Fields = {
  bill_type: {
    type: 'choice',
    label: LANG.BILL_PLAN,
    hint: LANG.METER_SERVICE_VALIDATE_TOOLTIP,
    choices: () => toIdChoices(globalCons.bill_type),
  },
  max_grid_consumption: { type: 'amount', label: LANG.MAX_GRID_CONSUMPTION, hint: LANG.MAX_DG_CONAUMPTION_TOOLTIP },
  max_dg_consumption: { type: 'amount', label: LANG.MAX_DG_CONSUMPTION, hint: LANG.MAX_DG_CONAUMPTION_TOOLTIP },
  publish_dg_status: { type: 'checkbox', label: LANG.PUBLISHED_DG_STATUS, hint: LANG.PUBLISHED_DG_STATUS_TOOLTIP },
  meter_action: { type: 'checkbox', label: LANG.METER_ACTION, hint: LANG.METER_ACTION_TOOLTIP },
  export_reading_as_column: { type: 'checkbox', label: LANG.READING_EXPORT_AS_COL },
}

const SECONDS_BETWEEN_SYNCS = 200

export class MeterSettingsController extends SettingsDocument<SettingValues> {
  /** The number of seconds until the person can fetch the readings again. */
  disabledSyncTime = 0

  constructor() {
    const request = () => DataService.getMeterRequest(DataService.societyPath('getsettings'))
    super(request, parseSettings, (stored) => toFieldValues(METER_SETTING_FIELDS, stored))
  }

  get disabledSync(): boolean {
    return this.disabledSyncTime > 0
  }

  async saveMeterSetting(): Promise<void> {
    if (!this.value) return
    const post = (record: SettingValues) => DataService.postMeterRequest(DataService.societyPath('setsettings'), record)
    await this.saveEdits(
      (stored, _, edits) => ({ ...stored, ...undefinedToNull(replaceBooleans('1', '0', edits)) }),
      post,
    )
  }

  async syncReadings(): Promise<void> {
    const request = () => DataService.putMeterRequest(DataService.societyPath('requestreadingsync'), { now: 0 })
    if (this.disabledSync || !(await this.sendWrite('sync', request))) return
    this.disabledSyncTime = SECONDS_BETWEEN_SYNCS
    this.runRepeatedly('countdown', 1000, () => --this.disabledSyncTime > 0)
  }
}
