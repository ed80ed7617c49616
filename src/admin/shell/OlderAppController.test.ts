import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test, vi } from 'vitest'
import { fakePhone } from '@/common/phone/testing/fakePhone'
import { demo, expectLogged, openedAddresses, useSettings } from '@/common/testing/harness'
import { openShell } from '../testing/openScreen'

/** The older phone app with seven stored messages, of which the last three are new. */
async function openOlderApp({ isBusyAtFirst = false } = {}) {
  useSettings({ APP_TYPE: 'APP', PHONE_SHELL: 'older', OLDER_PUSH_API_KEY: 'key', OLDER_PUSH_SECRET_KEY: 'secret' })
  const device = { device_id: 'device-1', user_name: '', is_registered: 0 }
  const messages = [1, 2, 3, 4, 5, 6, 7].map((_id) => ({ _id, message: `m${_id}`, flag: Number(_id > 4) }))
  const statements: Record<string, (...values: unknown[]) => unknown> = {
    'SELECT * FROM pn_checker WHERE flag = 1': () => messages.filter(({ flag }) => flag),
    'SELECT * FROM pn_checker ORDER BY _id DESC LIMIT 5': () => messages.slice(-5).reverse(),
    'UPDATE pn_checker SET flag = 0 WHERE _id = ?': (id) => (messages.find(({ _id }) => _id === id)!.flag = 0),
    'DELETE FROM pn_checker': () => messages.splice(0),
    'SELECT * FROM device_data LIMIT 1': () => [{ ...device }],
    'UPDATE device_data SET is_registered = ?, user_name = ?': (is_registered, user_name) =>
      Object.assign(device, { is_registered, user_name }),
  }
  const run = vi.fn(async (statement: string, values: unknown[]) => statements[statement]!(...values))
  const olderPush = {
    initialize: vi.fn(),
    setLoggedInUser: vi.fn(),
    storeDeviceToken: vi.fn(async () => {}),
    deleteDeviceToken: vi.fn(async () => {}),
  }
  const phone = fakePhone()
  const open = vi.fn(async () => ({ run }))
  if (isBusyAtFirst) open.mockRejectedValueOnce(new Error('locked'))
  Object.assign(window.phoneBridge!, { olderPush, database: { open } })

  const shell = await openShell({ as: 6 })
  return { shell, phone, device, messages, run, olderPush }
}

test('each stored message is counted once, and the five newest are listed', async () => {
  const { shell, phone, messages } = await openOlderApp()
  expect([shell.badge.count, shell.badge.notificationArray]).toEqual([3, ['m7', 'm6', 'm5', 'm4', 'm3']])
  messages.push({ _id: 8, message: 'm8', flag: 1 })
  await phone.emit('pushstored')
  expect([shell.badge.count, shell.badge.notificationArray[0]]).toEqual([1, 'm8'])
})

test("if the database can't be opened at the start, it is read when the next message arrives", async () => {
  expectLogged(/locked/)
  const { shell, phone } = await openOlderApp({ isBusyAtFirst: true })
  await phone.emit('pushstored')
  expect(shell.badge.count).toBe(3)
})

test('the device is registered at the start, and unregistered for the same user at the sign-out', async () => {
  const { shell, device, messages, olderPush } = await openOlderApp()
  expect(device).toMatchObject({ user_name: '6', is_registered: 1 })
  expect(olderPush.initialize).toHaveBeenCalledWith('key', 'secret')
  expect(olderPush.storeDeviceToken).toHaveBeenCalledWith('6', 'device-1', 'ANDROID')

  await shell.session.logout()
  expect(olderPush.deleteDeviceToken).toHaveBeenCalledWith('6', 'device-1')
  expect([device.user_name, device.is_registered, messages]).toEqual(['', 0, []])
  const query = { 'api-token': 'demo-token-6', 'user-id': '6' }
  expect(demo.requests.filter(({ path }) => path.includes('Registered'))).toMatchObject([
    { path: 'main/userAppRegistered', query },
    { path: 'main/userAppUnRegistered', query },
  ])
})

test('the sign-out continues without a reply of the service, and with a broken database', async () => {
  expectLogged(/locked/)
  const { shell, device, run } = await openOlderApp()
  demo.setReply('GET main/userAppUnRegistered', NO_REPLY)
  run.mockRejectedValueOnce(new Error('locked'))
  await shell.session.logout()
  expect([device.is_registered, openedAddresses.length]).toEqual([1, 1])
})
