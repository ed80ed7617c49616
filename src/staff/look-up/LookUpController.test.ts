import { refusal, success } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { getLinkedSites } from '@demo/maintenance/sites'
import { expect, test, vi } from 'vitest'
import { fakePhone } from '@/common/phone/testing/fakePhone'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  signIn,
  startController,
  waitOneTurn,
} from '@/common/testing/harness'
import { closeTopmostView } from '@/common/ui/dialogs/backStack'
import { dialogs, openDialog } from '@/common/ui/dialogs/openDialog'
import { openPage } from '@/vantix/frame/testing/openPage'
import { LookUpController } from './LookUpController'

const ASSET = 'GET ppm/v3/asset/uuid1'
const TAG = 'GET ppm/v3/nfc'
const PUMP_ROOM_TAG = [0x04, 0xb7, 0xc1, 0xd2, 0xe3, 0xf4, 0x80]
const FIRE_PUMP_TAG = [0x04, 0xa2, 0x24, 0xb1, 0xc2, 0x5e, 0x80]

const getUuid = (label: string, name: string) => demo.site.graph.getByName(label, name).uuid

async function openLookUp(permissions = ['PPM_WOV.RU']) {
  const { id } = signIn('groundstaff', { permissions })
  const user = demo.site.users.find((user) => user.id === id)!
  openPage('staff/index.html#!/site/12/dashboard', getLinkedSites(user, demo.site))
  const phone = fakePhone()
  const showTab = vi.fn()
  const lookUp = await startController(
    new LookUpController({ getVideo: () => document.createElement('video'), showTab }),
  )
  function scan(text: string) {
    phone.scanner.scan.mockResolvedValue(text)
    return lookUp.scanQr()
  }
  return { lookUp, phone, showTab, scan, shown: () => lookUp.result?.object.Name ?? lookUp.qrView }
}

test('a scan shows what the code names in the active site, or that it names nothing', async () => {
  const { scan, shown } = await openLookUp()
  for (const [text, expected] of [
    [`../public/-/12=AS=${getUuid('ASSET', 'Fire pump')}`, 'Fire pump'],
    [`LOCATION::${getUuid('LOCATION', 'Basement')}`, 'Basement'],
    [`${getUuid('ASSET', 'Chiller')}&site_id=27`, 'no-records'],
    ['LCgone', 'no-records'],
    ['', 'qr'],
  ] as const) {
    await scan(text)
    expect(shown(), text).toBe(expected)
  }
})

test('without a network, a code is not reported as unknown', async () => {
  const { scan, shown } = await openLookUp()
  expectLogged(/unreachable/)
  demo.setReply(ASSET, NO_REPLY)
  await scan(getUuid('ASSET', 'Fire pump'))
  expect(shown()).toBe('qr')
})

test('a reply is ignored if the tab was left, Back was pressed or a new scan began', async () => {
  const { lookUp, phone, scan, shown } = await openLookUp()
  for (const [moveOn, expected] of [
    [lookUp.stopScanQr, undefined],
    [() => scan(''), 'qr'],
    [() => phone.scanner.scan.mockResolvedValue('') && closeTopmostView(), 'qr'],
  ] as const) {
    const releaseReplies = demo.holdReplies(ASSET)
    void scan(getUuid('ASSET', 'Fire pump'))
    await waitOneTurn()
    expect(shown()).toBe('loading')
    await moveOn()
    releaseReplies()
    await waitUntilSettled()
    expect(shown()).toBe(expected)
  }
})

test('a tag brings the tab to the front, and its dialog stays three seconds at most', async () => {
  vi.useFakeTimers()
  const { phone, showTab, shown } = await openLookUp()
  const releaseReplies = demo.holdReplies(TAG)
  await phone.scanTag(PUMP_ROOM_TAG)
  expect(showTab).toHaveBeenCalledOnce()
  expect(getTopmostDialogProps()).toBeDefined()
  await vi.advanceTimersByTimeAsync(3000)
  expect(getTopmostDialogProps()).toBeUndefined()

  releaseReplies()
  await waitUntilSettled()
  expect(shown()).toBe('Pump room')
})

test.each([[[]], [['ASSET', 'LOCATION']], [['VENDOR']]])('a tag that belongs to %j opens nothing', async (labels) => {
  const { phone, shown } = await openLookUp()
  demo.setReply(TAG, success(labels.map((label) => ({ _LABELS: [label], uuid: getUuid('ASSET', 'Fire pump') }))))
  await phone.scanTag([1])
  await waitUntilSettled()
  expect([shown(), getTopmostDialogProps()]).toEqual(['no-records', undefined])
})

test.each(['tag', 'label'])('a second tag closes the work order of an asset that was found by its %s', async (by) => {
  const { phone, scan, shown } = await openLookUp()
  await (by === 'tag' ? phone.scanTag(FIRE_PUMP_TAG) : scan(getUuid('ASSET', 'Fire pump')))
  await waitUntilSettled()
  void openDialog(() => import('@/vantix/work-orders/WorkOrderDialog.vue'), { wo: {} as never })
  // The phone reads the tag of the open asset again. The first request for the tag is refused.
  const restoreReply = demo.setReply(TAG, refusal('Busy'))
  await phone.scanTag(FIRE_PUMP_TAG)
  await waitUntilSettled()
  restoreReply()
  await phone.scanTag(FIRE_PUMP_TAG)
  await waitUntilSettled()
  expect([shown(), dialogs.length]).toEqual(['Fire pump', 1])

  await phone.scanTag(PUMP_ROOM_TAG)
  await waitUntilSettled()
  expect([shown(), dialogs.length]).toEqual(['Pump room', 0])
})

test('an asset chosen from the list is shown with its latest changes, and the list is loaded only once', async () => {
  const { lookUp, shown } = await openLookUp()
  for (const [at, name] of ['Fire pump', 'Fire pump motor'].entries()) {
    void lookUp.chooseAsset()
    await waitUntilSettled()
    demo.site.graph.getByName('ASSET', name).Name = `${name} 2`
    await answerDialog((getTopmostDialogProps()?.list as unknown[])[at])
    await waitUntilSettled()
    expect(shown()).toBe(`${name} 2`)
  }
  expect(demo.getRequests('GET ppm/v3/asset/all')).toHaveLength(1)
})

test('without the right to update, the list stays empty', async () => {
  const { lookUp } = await openLookUp(['PPM_WOV.R'])
  void lookUp.chooseAsset()
  await waitUntilSettled()
  expect([getTopmostDialogProps()?.list, demo.requests]).toEqual([[], []])
})
