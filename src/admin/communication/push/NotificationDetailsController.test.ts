import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakePhone } from '@/common/phone/testing/fakePhone'
import {
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
  useSettings,
} from '@/common/testing/harness'
import { addLayer, registerWrite } from '@/common/ui/dialogs/backStack'
import { screenHandover } from '@/admin/services/handOver'
import { visitorService } from '@/admin/services/visitorService'
import { openShell } from '@/admin/testing/openScreen'
import { NotificationDetailsController } from './NotificationDetailsController'

const ALLOW = 'POST visitor/v1/society/:site/allowVisit'
const VISIT = 'GET visitor/v1/society/:site/getVisitById'

async function opened(type: 'COMPLAINT' | 'VISIT' | 'STAFF', id: number, actionID?: string) {
  const shell = await openShell({ as: 'resident', path: '/resident/notification-details' })
  const notification = { payload: { additionalData: { data: { type, id } } } }
  screenHandover.store('notification', { notification, action: actionID ? { type: 1, actionID } : null })
  return waitUntilSettled(await startController(new NotificationDetailsController(shell)))
}

test.each([
  ['acceptvisit', 1, 'success: Visit Accepted'],
  ['rejectvisit', 0, 'success: Visit Rejected'],
])('the button %s answers the visit, once, and shows it', async (button, allow, said) => {
  const screen = await opened('VISIT', 1, button)
  expect([getShownMessages(), screen.pass?.allow]).toEqual([[said], allow])
  await startController(new NotificationDetailsController(screen.shell))
  expect(demo.bodies(ALLOW)).toEqual([{ allow, visitId: 1 }])
})

test('a refused answer is told, and the visit is shown still waiting', async () => {
  demo.on(ALLOW, refusal('Too late.'))
  const { pass } = await opened('VISIT', 1, 'acceptvisit')
  expect([getShownMessages(), pass?.allow]).toEqual([[expect.stringMatching(/^error/)], null])
})

test('a visit is shown as answered when only the reply was lost', async () => {
  expectLogged(/unreachable/)
  demo.on(ALLOW, async (_, usual) => {
    await usual()
    return NO_REPLY
  })
  const screen = await opened('VISIT', 1)
  await screen.visits.accept(screen.pass!)
  await waitUntilSettled()
  expect(screen.pass?.allow).toBe(1)
})

test('a plain opening shows the record, and an unknown button does nothing', async () => {
  expect((await opened('COMPLAINT', 1)).desk?.com?.id).toBe(1)
  expect((await opened('STAFF', 2)).staff?.name).toBe('Ganesh Mali')
  expect((await opened('VISIT', 1)).pass?.id).toBe(1)
  expect((await opened('VISIT', 1, 'snooze')).pass).toBeUndefined()
  expect(demo.sent(ALLOW)).toEqual([])
})

test.each([
  ['COMPLAINT', '/resident/complaint'],
  ['VISIT', '/resident/pass'],
  ['STAFF', '/resident/user-staff'],
] as const)('a %s that is gone leads to %s', async (type, path) => {
  const { shell } = await opened(type, 99_999)
  expect([shell.navigation.actualLocation, getShownMessages().length]).toEqual([path, 1])
})

/** What has come while the app is open, as the next screen would find it. */
async function openPhone() {
  useSettings({ APP_TYPE: 'APP' })
  const phone = fakePhone()
  const shell = await openShell({ as: 'resident' })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const atGate = (id: number) => ({ payload: { additionalData: { data: { type: 'VISIT', id } as const } } })
  const next = async () => {
    await vi.advanceTimersByTimeAsync(1000)
    return screenHandover.peek('notification')?.notification.payload?.additionalData?.data?.id
  }
  return { phone, shell, atGate, next }
}

test('a message waits for a write, and each visitor gets their turn', async () => {
  const { phone, shell, atGate, next } = await openPhone()
  const write = registerWrite()
  await phone.receivePush(atGate(1))
  expect(await next()).toBeUndefined()
  write.markFinished(true)
  expect(await next()).toBe(1)

  const screen = await startController(new NotificationDetailsController(shell))
  for (const id of [2, 3]) await phone.receivePush(atGate(id))
  // The card has come where something else stood a moment ago.
  expect(screen.visits.isHeld).toBe(true)
  expect([await next(), screen.pass?.id, screen.visits.isHeld]).toEqual([undefined, 1, false])
  // Whoever opens a message means that visitor, and the first one gets another turn.
  await phone.openPush({ notification: atGate(3), action: { type: 0 } })
  expect(screenHandover.take('notification')).toMatchObject({ notification: atGate(3) })
  await screen.visits.accept(screen.pass!)
  await waitUntilSettled()
  expect([await next(), screenHandover.take('notification') && (await next())]).toEqual([2, 1])
})

test('a visitor whom somebody else at home has answered makes room for the next one', async () => {
  const { phone, shell, atGate, next } = await openPhone()
  await phone.receivePush(atGate(1))
  const screen = await startController(new NotificationDetailsController(shell))
  await phone.receivePush(atGate(2))
  const mend = demo.on(VISIT, refusal('Busy.'))
  await waitUntilSettled(await vi.advanceTimersByTimeAsync(5000))
  expect([screen.pass?.id, await next()]).toEqual([1, undefined])
  mend()
  await visitorService.post('allowVisit', { allow: 1, visitId: 1 })
  await waitUntilSettled(await vi.advanceTimersByTimeAsync(5000))
  expect([screen.pass?.allow, await next()]).toEqual([1, 2])
})

test('a waiting visitor is not asked about while the page is hidden, but as soon as it becomes visible', async () => {
  const { phone, shell, atGate } = await openPhone()
  await phone.receivePush(atGate(1))
  await vi.advanceTimersByTimeAsync(1000)
  const screen = await startController(new NotificationDetailsController(shell))
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  const before = demo.sent(VISIT).length
  await visitorService.post('allowVisit', { allow: 1, visitId: 1 })
  await waitUntilSettled(await vi.advanceTimersByTimeAsync(15_000))
  expect([screen.pass?.allow, demo.sent(VISIT).length - before]).toEqual([null, 0])
  hidden.mockReturnValue(false)
  document.dispatchEvent(new Event('visibilitychange'))
  await waitUntilSettled()
  expect(screen.pass?.allow).toBe(1)
})

test("a visitor's message is answered over an open form, which stays", async () => {
  const { phone, atGate, next } = await openPhone()
  const form = addLayer(() => {}, { hasChanges: () => true })
  onTestFinished(form.remove)
  const press = { notification: atGate(1), action: { type: 1, actionID: 'acceptvisit' } }
  await phone.openPush(press)
  await waitUntilSettled()
  expect([demo.bodies(ALLOW), getShownMessages(), getTopmostDialogProps()]).toEqual([
    [{ allow: 1, visitId: 1 }],
    ['success: Visit Accepted'],
    undefined,
  ])

  demo.on(ALLOW, refusal('Too late.'))
  await phone.openPush(press)
  await waitUntilSettled()
  form.remove()
  expect(await next()).toBe(1)
})
