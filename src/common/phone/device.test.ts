import { expect, onTestFinished, test, vi } from 'vitest'
import { answerDialog, expectLogged, getTopmostDialogProps, waitOneTurn, useSettings } from '../testing/harness'
import { addLayer } from '../ui/dialogs/backStack'
import { openDialog } from '../ui/dialogs/openDialog'
import { handleBackButton } from '../ui/dialogs/backButton'
import { waitForDevice, onDeviceEvent } from './device'
import { listenForTags } from './nfc'
import { startPush } from './push'
import { fakePhone } from './testing/fakePhone'
import { runWithPushSdk } from './webPush'

test("a browser fetches neither the phone app's bridge nor a push service that is not set up", async () => {
  useSettings({ APP_TYPE: 'APP' })
  runWithPushSdk(() => expect.unreachable())
  expect(await waitForDevice()).toBeUndefined()
  expect(document.querySelector('script')).toBeNull()
})

test('only a second back press within two seconds closes the app', async () => {
  vi.useFakeTimers()
  const phone = fakePhone()
  handleBackButton()
  const exits = []
  for (const pause of [0, 2500, 2000, 1500]) {
    vi.advanceTimersByTime(pause)
    await phone.emit('backbutton')
    exits.push(phone.exitApp.mock.calls.length)
  }
  expect(exits).toEqual([0, 0, 0, 1])
})

test('presses that close a dialog, or are held by a locked one, do not count towards leaving the app', async () => {
  const phone = fakePhone()
  handleBackButton()
  const view = () => import('../ui/updates/UpdatePrompt.vue')
  await phone.emit('backbutton')
  const answers = [openDialog(view, { link: '' }), openDialog(view, { link: '' })]
  for (let press = 0; press < 3; press++) await phone.emit('backbutton')
  await Promise.all(answers)

  void openDialog(view, { link: '' }, { isLocked: true })
  for (let press = 0; press < 3; press++) await phone.emit('backbutton')
  expect(phone.exitApp).not.toHaveBeenCalled()
})

test('two presses ask before they close an app in which something is typed', async () => {
  const phone = fakePhone()
  onTestFinished(addLayer(() => {}, { hasChanges: () => true, isBehind: () => true }).remove)
  handleBackButton()
  for (let press = 0; press < 2; press++) await phone.emit('backbutton')
  expect([getTopmostDialogProps()?.isDangerous, phone.exitApp.mock.calls.length]).toEqual([true, 0])
  await answerDialog({})
  expect(phone.exitApp).toHaveBeenCalledOnce()
})

test('a listener that was called off hears nothing, whether the device was ready by then or not', async () => {
  const phone = fakePhone()
  const heard = vi.fn()
  onDeviceEvent('resume', heard)()
  const stop = onDeviceEvent('resume', heard)
  await phone.emit('resume')
  stop()
  await phone.emit('resume')
  expect(heard).toHaveBeenCalledOnce()
})

test('a notification that its handler cannot take is only logged', async () => {
  const phone = fakePhone()
  const opened = vi.fn()
  await startPush({ received: () => Promise.reject(new Error('no screen')), opened })
  expect(phone.push.setAppId).toHaveBeenCalledWith('')

  expectLogged(/error in displaying particular view in app/)
  await phone.receivePush({})
  await phone.openPush({ notification: {}, action: { type: 0 } })
  expect(opened).toHaveBeenCalledWith({ notification: {}, action: { type: 0 } })
})

test.each([
  ['ENABLED', { settings: 0, alerts: 0, tags: ['04a20f'] }],
  ['NFC_DISABLED', { settings: 1, alerts: 0, tags: ['04a20f'] }],
  ['NO_NFC', { settings: 0, alerts: 1, tags: [] }],
] as const)('reading tags on a phone that says %s', async (state, expected) => {
  const phone = fakePhone()
  phone.nfc.state.mockResolvedValue(state)
  const tags: string[] = []
  const stop = listenForTags((id) => tags.push(id))
  await phone.holdTag([4, -94, 15])
  stop()
  await waitOneTurn()
  await phone.holdTag([1])
  const [settings, alerts] = [phone.nfc.showSettings, phone.alert].map((spy) => spy.mock.calls.length)
  expect({ settings, alerts, tags }).toEqual(expected)
})
