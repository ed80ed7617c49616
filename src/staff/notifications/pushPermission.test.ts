import { expect, test, vi } from 'vitest'
import { setPageRequestSettings } from '@/common/http/request'
import { fakePushSdk } from '@/common/phone/testing/fakePhone'
import {
  answerDialog,
  demo,
  waitUntilSettled,
  getTopmostDialogProps,
  signIn,
  useSettings,
} from '@/common/testing/harness'
import { httpInterceptor } from '@/vantix/frame/httpInterceptor'
import { allowAction, checkPnPermission } from './pushPermission'

const REGISTRATION = 'POST main/webappregistered'

function setUpBrowser(permission: NotificationPermission, answer = permission, settings = {}) {
  const sdk = fakePushSdk()
  sdk.getUserId.mockResolvedValue('browser-7')
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  vi.stubGlobal('Notification', { permission, requestPermission: vi.fn(async () => answer) })
  useSettings({ APP_ONE_SINAL_ID: 'app-1', MAIN_WEB_HOST: 'localhost', ...settings })
  setPageRequestSettings(httpInterceptor)
  signIn('groundstaff')
  return sdk
}

test('a browser that has the permission is registered by a plain form', async () => {
  setUpBrowser('granted')
  checkPnPermission()
  await waitUntilSettled()
  const form = { desktop_id: '', device_id: 'browser-7', appId: 'app-1', 'api-token': 'demo-token-3', 'user-id': '3' }
  expect(demo.getRequests(REGISTRATION).map(({ body, headers }) => [body, headers])).toEqual([[form, {}]])
})

test.each([
  ['default', {}, { denied: false }],
  ['denied', {}, undefined],
  ['default', { MAIN_WEB_HOST: 'main.example' }, undefined],
  ['default', { APP_ONE_SINAL_ID: '' }, undefined],
] as const)('permission %s with %j invites: %j', (permission, settings, dialog) => {
  setUpBrowser(permission, permission, settings)
  checkPnPermission()
  vi.advanceTimersByTime(4999)
  expect(getTopmostDialogProps()).toBeUndefined()
  vi.advanceTimersByTime(1)
  expect(getTopmostDialogProps()).toEqual(dialog)
})

test('a denial is explained, and the browser is registered nevertheless', async () => {
  setUpBrowser('default', 'denied')
  checkPnPermission()
  vi.advanceTimersByTime(5000)
  await answerDialog(true)
  expect(getTopmostDialogProps()).toEqual({ denied: true })
  await answerDialog(true)
  expect([getTopmostDialogProps(), demo.getRequests(REGISTRATION).length]).toEqual([undefined, 1])
})

test('another host opens a page of the main host, and ignores messages from other hosts', async () => {
  const sdk = setUpBrowser('default', 'granted', { MAIN_WEB_HOST: 'main.example' })
  const append = vi.spyOn(document.body, 'append').mockImplementation(() => {})
  await allowAction()
  await allowAction()
  expect(append.mock.lastCall?.[0]).toMatchObject({ src: 'https://main.example/iframe.html', hidden: true })

  const post = (origin: string, data: boolean) => dispatchEvent(new MessageEvent('message', { origin, data }))
  post('https://main.example.org', false)
  post('https://main.example', true)
  expect(sdk.showNativePrompt).not.toHaveBeenCalled()
  post('https://main.example', false)
  expect(sdk.showNativePrompt).toHaveBeenCalledOnce()
  expect(demo.getRequests(REGISTRATION)).toEqual([])
})
