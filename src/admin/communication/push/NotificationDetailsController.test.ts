import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import { demo, expectLogged, settled, started, told } from '@/common/testing/harness'
import { handOver } from '@/admin/services/handOver'
import { openShell } from '@/admin/testing/openScreen'
import { NotificationDetailsController } from './NotificationDetailsController'

const ALLOW = 'POST visitor/v1/society/:site/allowVisit'

async function opened(type: 'COMPLAINT' | 'VISIT' | 'STAFF', id: number, actionID?: string) {
  const shell = await openShell({ as: 'resident', path: '/resident/notification-details' })
  const notification = { payload: { additionalData: { data: { type, id } } } }
  handOver.leave('notification', { notification, action: actionID ? { type: 1, actionID } : null })
  return settled(await started(new NotificationDetailsController(shell)))
}

test.each([
  ['acceptvisit', 1, 'success: Visit Accepted'],
  ['rejectvisit', 0, 'success: Visit Rejected'],
])('the button %s answers the visit, once, and shows it', async (button, allow, said) => {
  const screen = await opened('VISIT', 1, button)
  expect([told(), screen.pass?.allow]).toEqual([[said], allow])
  await started(new NotificationDetailsController(screen.shell))
  expect(demo.bodies(ALLOW)).toEqual([{ allow, visitId: 1 }])
})

test('a refused answer is told, and the visit is shown still waiting', async () => {
  demo.on(ALLOW, refusal('Too late.'))
  const { pass } = await opened('VISIT', 1, 'acceptvisit')
  expect([told(), pass?.allow]).toEqual([[expect.stringMatching(/^error/)], null])
})

test('a visit is shown as answered when only the reply was lost', async () => {
  expectLogged(/unreachable/)
  demo.on(ALLOW, async (_, usual) => {
    await usual()
    return NO_REPLY
  })
  const screen = await opened('VISIT', 1)
  await screen.visits.accept(screen.pass!)
  await settled()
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
  expect([shell.navigation.actualLocation, told().length]).toEqual([path, 1])
})
