import { ignoreFailure } from '@/common/http/ignoreFailure'
import { request } from '@/common/http/request'
import { getSessionQuery } from '@/common/http/sessionQuery'
import type { Database, OlderPushPlugin } from '@/common/phone/bridge'
import { waitForPhoneBridge, onDeviceEvent } from '@/common/phone/device'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { settings } from '@/common/settings'
import { PhoneController } from './PhoneController'

interface DeviceRow {
  device_id: string
  user_name: string
}

interface MessageRow {
  _id: number
  message: string
}

/**
 * Registers the device and shows push messages in the older phone app. The native part of that app stores the device's
 * id and the messages in a database. Errors here are only logged, because the page works without push messages.
 */
export class OlderAppController extends PhoneController {
  private database?: Promise<Database | undefined>

  override start(): void {
    super.start()
    this.onEnd(onDeviceEvent('pushstored', this.pushMessageAlert))
    void this.initFunction()
  }

  /** Opening can fail while the phone app writes to the database. The next call then tries again. */
  openDatabase(): Promise<Database | undefined> {
    return (this.database ??= waitForPhoneBridge()
      .then((phone) => phone?.database?.open('dwl.db'))
      .catch((error) => {
        this.database = undefined
        throw error
      }))
  }

  pushMessageAlert(): void {
    void this.initFunction()
  }

  /** Counts the new messages, marks them as counted, and lists the five newest under the bell. */
  initFunction(): Promise<void> {
    this.networkCheck()
    return this.runWithDatabase(async () => {
      const newMessages = await this.runStatement<MessageRow>('SELECT * FROM pn_checker WHERE flag = 1')
      this.badge.pn.com_count = newMessages.length
      await Promise.all(newMessages.map(({ _id }) => this.setNotificationFlagDefault(_id)))
      const latestMessages = await this.runStatement<MessageRow>('SELECT * FROM pn_checker ORDER BY _id DESC LIMIT 5')
      this.badge.notificationArray = latestMessages.map(({ message }) => message)
    })
  }

  registerDevice(user: SessionRecord): Promise<void> {
    return this.runWithDatabase(async () => {
      await this.setUserRegistered(user.id)
      await Promise.all([
        sendRegistrationChange('userAppRegistered', user),
        this.loadDeviceRow().then((device) => device && this.intializeApp42API(user.id, device.device_id)),
      ])
    })
  }

  async unregisterDevice(user: SessionRecord): Promise<void> {
    // The row is read first, because `setUserUnRegistered` removes the user's name from it.
    const device = this.loadDeviceRow().catch(console.warn)
    await Promise.all([
      sendRegistrationChange('userAppUnRegistered', user).then(async (reply) => {
        await device
        if (reply) await this.runWithDatabase(this.setUserUnRegistered)
      }),
      this.runWithDatabase(() => this.runStatement('DELETE FROM pn_checker')),
      device.then((row) => row && this.unsubscribeApp42(row.user_name, row.device_id)).catch(console.warn),
    ])
  }

  async intializeApp42API(userName: number, deviceId: string): Promise<void> {
    const client = await startOlderPushPlugin()
    client?.setLoggedInUser(String(userName))
    await client?.storeDeviceToken(String(userName), deviceId, 'ANDROID')
  }

  async unsubscribeApp42(userName: string, deviceToken: string): Promise<void> {
    await (await startOlderPushPlugin())?.deleteDeviceToken(userName, deviceToken)
  }

  setUserRegistered(userId: number): Promise<unknown> {
    return this.runStatement('UPDATE device_data SET is_registered = ?, user_name = ?', 1, String(userId))
  }

  setUserUnRegistered(): Promise<unknown> {
    return this.runStatement('UPDATE device_data SET is_registered = ?, user_name = ?', 0, '')
  }

  setNotificationFlagDefault(id: number): Promise<unknown> {
    return this.runStatement('UPDATE pn_checker SET flag = 0 WHERE _id = ?', id)
  }

  private async loadDeviceRow(): Promise<DeviceRow | undefined> {
    return (await this.runStatement<DeviceRow>('SELECT * FROM device_data LIMIT 1'))[0]
  }

  private async runStatement<Row>(statement: string, ...values: (string | number)[]): Promise<Row[]> {
    const database = await this.openDatabase()
    return ((await database?.run(statement, values)) ?? []) as Row[]
  }

  private async runWithDatabase(task: () => Promise<unknown>): Promise<void> {
    await this.openDatabase()
      .then((database) => database && task())
      .catch(console.warn)
  }
}

/** Uses the session of `user`, because the stored session may be gone or belong to another user by now. */
const sendRegistrationChange = (path: string, user: SessionRecord) =>
  ignoreFailure(request('GET', settings.SERVER_URL + path, { session: { query: getSessionQuery(user) } }))

async function startOlderPushPlugin(): Promise<OlderPushPlugin | undefined> {
  const client = (await waitForPhoneBridge())?.olderPush
  client?.initialize(settings.OLDER_PUSH_API_KEY, settings.OLDER_PUSH_SECRET_KEY)
  return client
}
