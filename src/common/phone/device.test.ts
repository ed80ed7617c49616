import { expect, onTestFinished, test, vi } from 'vitest'
import { answerDialog, expectLogged, getTopmostDialogProps, waitOneTurn, useSettings } from '../testing/harness'
import { addOpenView } from '../ui/dialogs/backStack'
import { openDialog } from '../ui/dialogs/openDialog'
import { handleBackButton } from '../ui/dialogs/backButton'
import { waitForPhoneBridge, onDeviceEvent } from './device'
import { listenForNfcTags } from './nfc'
import { startPushNotifications } from './push'
import { fakePhone } from './testing/fakePhone'
import { runWithPushSdk } from './webPush'

test('a browser loads neither the phone bridge nor a push service without an application id', async () => {
  useSettings({ APP_TYPE: 'APP' })
  runWithPushSdk(() => expect.unreachable())
  expect(await waitForPhoneBridge()).toBeUndefined()
  expect(document.querySelector('script')).toBeNull()
})

test('the app closes only if the back button is pressed twice within two seconds', async () => {
  vi.useFakeTimers()
  const phone = fakePhone()
  handleBackButton()
  const exitCounts = []
  for (const pause of [0, 2500, 2000, 1500]) {
    vi.advanceTimersByTime(pause)
    await phone.emit('backbutton')
    exitCounts.push(phone.exitApp.mock.calls.length)
  }
  expect(exitCounts).toEqual([0, 0, 0, 1])
})

test('pressing the back button while a dialog is open never closes the app, even if the dialog is locked', async () => {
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

test('pressing the back button twice asks before closing an app with unsaved changes', async () => {
  const phone = fakePhone()
  onTestFinished(addOpenView(() => {}, { hasChanges: () => true, isInactive: () => true }).remove)
  handleBackButton()
  for (let press = 0; press < 2; press++) await phone.emit('backbutton')
  expect([getTopmostDialogProps()?.isDangerous, phone.exitApp.mock.calls.length]).toEqual([true, 0])
  await answerDialog({})
  expect(phone.exitApp).toHaveBeenCalledOnce()
})

test('a removed listener is not called, whether it was removed before or after the device was ready', async () => {
  const phone = fakePhone()
  const listener = vi.fn()
  onDeviceEvent('resume', listener)()
  const stop = onDeviceEvent('resume', listener)
  await phone.emit('resume')
  stop()
  await phone.emit('resume')
  expect(listener).toHaveBeenCalledOnce()
})

test('an error in a notification handler is only logged', async () => {
  const phone = fakePhone()
  const opened = vi.fn()
  await startPushNotifications({ onReceived: () => Promise.reject(new Error('no screen')), onOpened: opened })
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
] as const)('NFC tags, alerts and settings on a phone with the NFC state %s', async (state, expected) => {
  const phone = fakePhone()
  phone.nfc.state.mockResolvedValue(state)
  const tags: string[] = []
  const stop = listenForNfcTags((id) => tags.push(id))
  await phone.scanTag([4, -94, 15])
  stop()
  await waitOneTurn()
  await phone.scanTag([1])
  const [settings, alerts] = [phone.nfc.showSettings, phone.alert].map((spy) => spy.mock.calls.length)
  expect({ settings, alerts, tags }).toEqual(expected)
})
