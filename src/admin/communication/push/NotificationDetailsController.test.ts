/*
 * Checks what a resident sees after a push message and how a visit gets its answer. The first
 * tests store a notification for the next screen and start the controller directly. The later ones
 * send messages through a simulated phone, where timeouts fire only as the test advances the
 * clock. The demo service records the requests and can be told to refuse them, so the tests can
 * compare what was sent with the messages and the visit on screen.
 */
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
import { addOpenView, registerWrite } from '@/common/ui/dialogs/backStack'
import { valuesForNextScreen } from '@/admin/services/valuesForNextScreen'
import { visitorService } from '@/admin/services/visitorService'
import { openShell } from '@/admin/testing/openScreen'
import { NotificationDetailsController } from './NotificationDetailsController'

const ANSWER_VISIT = 'POST visitor/v1/society/:site/allowVisit'
const LOAD_VISIT = 'GET visitor/v1/society/:site/getVisitById'

async function openNotification(type: 'COMPLAINT' | 'VISIT' | 'STAFF', id: number, actionID?: string) {
  const shell = await openShell({ as: 'resident', path: '/resident/notification-details' })
  const notification = { payload: { additionalData: { data: { type, id } } } }
  // An action of type 1 with an `actionID` is a pressed button. Null stands for a message that was
  // opened without one.
  valuesForNextScreen.store('notification', { notification, action: actionID ? { type: 1, actionID } : null })
  return waitUntilSettled(await startController(new NotificationDetailsController(shell)))
}

test.each([
  ['acceptvisit', 1, 'success: Visit Accepted'],
  ['rejectvisit', 0, 'success: Visit Rejected'],
])('the button %s answers the visit only once, and then the visit is shown', async (button, allow, message) => {
  const screen = await openNotification('VISIT', 1, button)
  expect([getShownMessages(), screen.pass?.allow]).toEqual([[message], allow])
  // The second controller uses the same shell. The first one has already taken the notification,
  // so the bodies below must still contain a single answer.
  await startController(new NotificationDetailsController(screen.shell))
  expect(demo.getBodies(ANSWER_VISIT)).toEqual([{ allow, visitId: 1 }])
})

test('after a refused answer, an error is shown and the visit still waits for an answer', async () => {
  demo.setReply(ANSWER_VISIT, refusal('Too late.'))
  // After the refusal, `modalSelector` loads the visit, so `pass` is filled although a button was
  // pressed.
  const { pass } = await openNotification('VISIT', 1, 'acceptvisit')
  expect([getShownMessages(), pass?.allow]).toEqual([[expect.stringMatching(/^error/)], null])
})

test('after a refused extension, the visitor is still waiting, so the next message does not replace the visit', async () => {
  demo.setReply('POST visitor/v1/society/:site/extendvisittime', refusal('Not allowed.'))
  const { visitActions, pass, shell } = await openNotification('VISIT', 1)
  await visitActions.extendTime(pass!, '1')
  await waitUntilSettled()
  // The refused extension must not count as handling the visit. `allow` is still null, so the
  // visitor counts as waiting and keeps the screen busy.
  expect(shell.navigation.isScreenBusy()).toBe(true)
})

test('if only the reply to an answer was lost, the visit is shown as answered', async () => {
  expectLogged(/unreachable/)
  // The service processes the answer first and then drops the reply, so the visit that is loaded
  // afterwards already has the answer.
  demo.setReply(ANSWER_VISIT, async (_, processRequest) => {
    await processRequest()
    return NO_REPLY
  })
  const screen = await openNotification('VISIT', 1)
  await screen.visitActions.accept(screen.pass!)
  await waitUntilSettled()
  expect(screen.pass?.allow).toBe(1)
})

test('a message that is opened without a button shows its record, and an unknown button does nothing', async () => {
  expect((await openNotification('COMPLAINT', 1)).complaintController?.com?.id).toBe(1)
  expect((await openNotification('STAFF', 2)).staff?.name).toBe('Ganesh Mali')
  expect((await openNotification('VISIT', 1)).pass?.id).toBe(1)
  // `modalSelector` stops at an unknown button before it loads anything, so there is no visit to
  // show.
  expect((await openNotification('VISIT', 1, 'snooze')).pass).toBeUndefined()
  expect(demo.getRequests(ANSWER_VISIT)).toEqual([])
})

test.each([
  ['COMPLAINT', '/resident/complaint'],
  ['VISIT', '/resident/pass'],
  ['STAFF', '/resident/user-staff'],
] as const)('if a %s no longer exists, %s is opened', async (type, path) => {
  // No record has this id. The load fails, one error is shown, and the controller opens the list
  // that belongs to the type.
  const { shell } = await openNotification(type, 99_999)
  expect([shell.navigation.actualLocation, getShownMessages().length]).toEqual([path, 1])
})

/** Starts the app on a simulated phone. `getNextVisitId` returns the id of the visit that the app shows next. */
async function openPhone() {
  useSettings({ APP_TYPE: 'APP' })
  const phone = fakePhone()
  const shell = await openShell({ as: 'resident' })
  // Just these two functions are simulated. Promises still settle by themselves, which the
  // asynchronous advance of the clock relies on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const createVisitPush = (id: number) => ({ payload: { additionalData: { data: { type: 'VISIT', id } as const } } })
  const getNextVisitId = async () => {
    // One second is enough for a queued message to be handed over. `peek` leaves it in place, so a
    // screen can still take it afterwards.
    await vi.advanceTimersByTimeAsync(1000)
    return valuesForNextScreen.peek('notification')?.notification.payload?.additionalData?.data?.id
  }
  return { phone, shell, createVisitPush, getNextVisitId }
}

test('a message is shown only after a pending save, and several visitors are shown one after the other', async () => {
  const { phone, shell, createVisitPush, getNextVisitId } = await openPhone()
  // Stands for a save that is still running. The message is held back until `markFinished` is
  // called.
  const write = registerWrite()
  await phone.receivePush(createVisitPush(1))
  expect(await getNextVisitId()).toBeUndefined()
  write.markFinished(true)
  expect(await getNextVisitId()).toBe(1)

  const screen = await startController(new NotificationDetailsController(shell))
  for (const id of [2, 3]) await phone.receivePush(createVisitPush(id))
  // The visit has just appeared. Its buttons are blocked for a moment, so that nobody taps them by accident.
  expect(screen.visitActions.isDisabled).toBe(true)
  // The values are read from left to right, so `isDisabled` is read after the second has passed.
  // Visit 1 is still unanswered and therefore holds back visits 2 and 3.
  expect([await getNextVisitId(), screen.pass?.id, screen.visitActions.isDisabled]).toEqual([undefined, 1, false])
  // When the person opens a message, its visitor is shown at once. The first visitor is shown again later.
  await phone.openPush({ notification: createVisitPush(3), action: { type: 0 } })
  expect(valuesForNextScreen.take('notification')).toMatchObject({ notification: createVisitPush(3) })
  await screen.visitActions.accept(screen.pass!)
  await waitUntilSettled()
  // Visit 2 comes first. Taking it makes room, and the next second brings back visit 1, which the
  // opened message had pushed aside. Visit 3 isn't repeated, because it was already opened.
  expect([await getNextVisitId(), valuesForNextScreen.take('notification') && (await getNextVisitId())]).toEqual([2, 1])
})

test('after somebody else at home has answered a visitor, the next visitor is shown', async () => {
  const { phone, shell, createVisitPush, getNextVisitId } = await openPhone()
  await phone.receivePush(createVisitPush(1))
  const screen = await startController(new NotificationDetailsController(shell))
  await phone.receivePush(createVisitPush(2))
  const restoreService = demo.setReply(LOAD_VISIT, refusal('Busy.'))
  // The clock is advanced before the wait begins. 5000 ms is the controller's reload interval, so
  // one reload is tried and refused.
  await waitUntilSettled(await vi.advanceTimersByTimeAsync(5000))
  // The failed reload keeps visit 1 on screen, and as it still waits for an answer, visit 2 is
  // held back.
  expect([screen.pass?.id, await getNextVisitId()]).toEqual([1, undefined])
  restoreService()
  // The answer goes straight to the service, past the screen's own actions. The screen can learn
  // of it only through its next reload.
  await visitorService.post('allowVisit', { allow: 1, visitId: 1 })
  await waitUntilSettled(await vi.advanceTimersByTimeAsync(5000))
  expect([screen.pass?.allow, await getNextVisitId()]).toEqual([1, 2])
})

test('a waiting visit is not reloaded while the page is hidden, but as soon as it becomes visible', async () => {
  const { phone, shell, createVisitPush } = await openPhone()
  await phone.receivePush(createVisitPush(1))
  await vi.advanceTimersByTimeAsync(1000)
  const screen = await startController(new NotificationDetailsController(shell))
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  const previousReads = demo.getRequests(LOAD_VISIT).length
  await visitorService.post('allowVisit', { allow: 1, visitId: 1 })
  // This covers three reload intervals, so a reload that ignored the hidden page would show up in
  // the count of requests.
  await waitUntilSettled(await vi.advanceTimersByTimeAsync(15_000))
  expect([screen.pass?.allow, demo.getRequests(LOAD_VISIT).length - previousReads]).toEqual([null, 0])
  hidden.mockReturnValue(false)
  // Changing the mocked property fires no event, so the test has to send it.
  document.dispatchEvent(new Event('visibilitychange'))
  await waitUntilSettled()
  expect(screen.pass?.allow).toBe(1)
})

test('a button in a message answers the visit while a form is open, and the form stays open', async () => {
  const { phone, createVisitPush, getNextVisitId } = await openPhone()
  const form = addOpenView(() => {}, { hasChanges: () => true })
  // Removes the form even if an expectation fails, so that it can't block later tests.
  onTestFinished(form.remove)
  const buttonPress = { notification: createVisitPush(1), action: { type: 1, actionID: 'acceptvisit' } }
  await phone.openPush(buttonPress)
  await waitUntilSettled()
  // The last value is undefined because no dialog may open, not even one that asks about the
  // form's unsaved changes.
  expect([demo.getBodies(ANSWER_VISIT), getShownMessages(), getTopmostDialogProps()]).toEqual([
    [{ allow: 1, visitId: 1 }],
    ['success: Visit Accepted'],
    undefined,
  ])

  demo.setReply(ANSWER_VISIT, refusal('Too late.'))
  await phone.openPush(buttonPress)
  await waitUntilSettled()
  form.remove()
  // The refused answer leaves the visitor waiting, so the message is kept and its visit is shown
  // once the form is closed.
  expect(await getNextVisitId()).toBe(1)
})
