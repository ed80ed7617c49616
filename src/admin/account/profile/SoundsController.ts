/*
 * Loads the person's notification sounds as a list of types with an on/off state, and switches
 * single types. Each change is followed by a new load, so the list comes from the service and not
 * from the requested value.
 */
import { parseJsonObject } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { isFlagSet, type Flag } from '@/common/society/records'

/**
 * The key stands in for the type if a setting is null or has no `type`.
 */
type Settings = Record<string, { switch?: Flag; type?: string } | null>

export class SoundsController extends Controller {
  /** Undefined until the settings are loaded. If a later load fails, the previous settings stay. */
  notificationSoundSetting?: { type: string; isOn: boolean }[]
  failure?: string

  async getNotificationSound(): Promise<void> {
    this.failure = undefined
    const outcome = await this.getReplyOrFailureReason(
      'sounds',
      DataService.getRequest('getNotificationSound'),
      hasNoError,
    )
    // Without an outcome, neither the failure nor the list is set.
    if (outcome?.reason) this.failure = LANG.NOTIFICATION_SETTING_NOT_FOUND
    if (!outcome?.reply) return
    // Data that gives no object results in an empty list, which differs from undefined, the state
    // before loading.
    this.notificationSoundSetting = Object.entries(parseJsonObject<Settings>(outcome.reply.data) ?? {}).map(
      ([key, setting]) => ({ type: setting?.type ?? key, isOn: isFlagSet(setting?.switch) }),
    )
  }

  async setNotificationSound(isOn: boolean, type: string): Promise<void> {
    const save = () => DataService.postRequest('setNotificationSound', { switch: Number(isOn), type })
    await this.sendWrite(`sound ${type}`, save, { isAccepted: hasNoError, place: 'snackbar' })
    // The result of the write isn't checked, so a refused change also leads to a new load.
    await this.getNotificationSound()
  }
}
