import { getConnectionType, hideSplash, onDeviceEvent, onDeviceReady } from '@/common/phone/device'
import { Controller } from '@/common/screen/Controller'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { handleBackButton } from '@/common/ui/dialogs/backButton'
import type { BadgeController } from './BadgeController'

/** What both phone apps need: the back key and the state of the connection. Subclasses handle the push messages. */
export abstract class PhoneController extends Controller {
  networkState = ''

  constructor(protected readonly badge: BadgeController) {
    super()
  }

  /** Makes this device receive the user's push messages. */
  abstract registerDevice(user: SessionRecord): Promise<void>
  abstract unregisterDevice(user: SessionRecord): Promise<void>

  override start(): void {
    hideSplash()
    this.onEnd(handleBackButton())
    this.onEnd(onDeviceReady(this.networkCheck))
    this.onEnd(onDeviceEvent('online', this.networkCheck))
    this.onEnd(onDeviceEvent('offline', this.networkCheck))
  }

  networkCheck(): void {
    this.networkState = getConnectionType() ?? this.networkState
  }

  unsetNotificationFlag(): void {
    if (this.badge.pn.com_count > 0) this.badge.pn.com_count--
  }
}
