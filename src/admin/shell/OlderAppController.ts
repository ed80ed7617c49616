import { ignoreFailure } from '@/common/http/quietly'
import { request } from '@/common/http/request'
import { getSessionQuery } from '@/common/http/sessionQuery'
import type { Database, OlderPushPlugin } from '@/common/phone/bridge'
import { waitForDevice, onDeviceEvent } from '@/common/phone/device'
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
 * The older phone app, whose native side writes the device's identity and each push message into a database.
 * What fails here goes to the console, and leaves the page as it was.
 */
export class OlderAppController extends PhoneController {
  private database?: Promise<Database | undefined>

  override start(): void {
    super.start()
    this.onEnd(onDeviceEvent('pushstored', this.pushMessageAlert))
    void this.initFunction()
  }

  /** A database that did not open, as while the native side writes to it, is tried again at the next use. */
  openDatabase(): Promise<Database | undefined> {
    return (this.database ??= waitForDevice()
      .then((phone) => phone?.database?.open('dwl.db'))
      .catch((error) => {
        this.database = undefined
        throw error
      }))
  }

  pushMessageAlert(): void {
    void this.initFunction()
  }

  /** Counts the messages that are new, each once, and lists the five newest under the bell. */
  initFunction(): Promise<void> {
    this.networkCheck()
    return this.withDatabase(async () => {
      const fresh = await this.run<MessageRow>('SELECT * FROM pn_checker WHERE flag = 1')
      this.badge.pn.com_count = fresh.length
      await Promise.all(fresh.map(({ _id }) => this.setNotificationFlagDefault(_id)))
      const newest = await this.run<MessageRow>('SELECT * FROM pn_checker ORDER BY _id DESC LIMIT 5')
      this.badge.notificationArray = newest.map(({ message }) => message)
    })
  }

  login(user: SessionRecord): Promise<void> {
    return this.withDatabase(async () => {
      await this.setUserRegistered(user.id)
      await Promise.all([
        tellService('userAppRegistered', user),
        this.device().then((device) => device && this.intializeApp42API(user.id, device.device_id)),
      ])
    })
  }

  async logout(user: SessionRecord): Promise<void> {
    // The device's row is read first, because `setUserUnRegistered` takes the user out of it.
    const device = this.device().catch(console.warn)
    await Promise.all([
      tellService('userAppUnRegistered', user).then(async (reply) => {
        await device
        if (reply) await this.withDatabase(this.setUserUnRegistered)
      }),
      this.withDatabase(() => this.run('DELETE FROM pn_checker')),
      device.then((row) => row && this.unsubscribeApp42(row.user_name, row.device_id)).catch(console.warn),
    ])
  }

  async intializeApp42API(userName: number, deviceId: string): Promise<void> {
    const client = await pushClient()
    client?.setLoggedInUser(String(userName))
    await client?.storeDeviceToken(String(userName), deviceId, 'ANDROID')
  }

  async unsubscribeApp42(userName: string, deviceToken: string): Promise<void> {
    await (await pushClient())?.deleteDeviceToken(userName, deviceToken)
  }

  setUserRegistered(userId: number): Promise<unknown> {
    return this.run('UPDATE device_data SET is_registered = ?, user_name = ?', 1, String(userId))
  }

  setUserUnRegistered(): Promise<unknown> {
    return this.run('UPDATE device_data SET is_registered = ?, user_name = ?', 0, '')
  }

  setNotificationFlagDefault(id: number): Promise<unknown> {
    return this.run('UPDATE pn_checker SET flag = 0 WHERE _id = ?', id)
  }

  private async device(): Promise<DeviceRow | undefined> {
    return (await this.run<DeviceRow>('SELECT * FROM device_data LIMIT 1'))[0]
  }

  private async run<Row>(statement: string, ...values: (string | number)[]): Promise<Row[]> {
    const database = await this.openDatabase()
    return ((await database?.run(statement, values)) ?? []) as Row[]
  }

  /** Does nothing where there is no database. */
  private async withDatabase(work: () => Promise<unknown>): Promise<void> {
    await this.openDatabase()
      .then((database) => database && work())
      .catch(console.warn)
  }
}

/** Sends the session of `user`, since the stored one may be gone or somebody else's by now. */
const tellService = (path: string, user: SessionRecord) =>
  ignoreFailure(request('GET', settings.SERVER_URL + path, { session: { query: getSessionQuery(user) } }))

async function pushClient(): Promise<OlderPushPlugin | undefined> {
  const client = (await waitForDevice())?.olderPush
  client?.initialize(settings.OLDER_PUSH_API_KEY, settings.OLDER_PUSH_SECRET_KEY)
  return client
}
