import { success } from '@demo/core/route'
import { expect, onTestFinished, test, vi } from 'vitest'
import { answerDialog, demo, expectLogged, getTopmostDialogProps } from '@/common/testing/harness'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { visitorService } from '@/admin/services/visitorService'
import { openScreen } from '@/admin/testing/openScreen'
import { GuardPatrolingController } from './GuardPatrolingController'
import { parsePatrolLog, createLogQuery } from './patrolLog'

test.each([
  ['today', '2024-3-1'],
  ['yesterday', '2024-2-29'],
  ['custom', '2024-01-05'],
  ['week', undefined],
] as const)('for the period "%s", the log is requested for the day %s', (periodType, day) => {
  vi.setSystemTime(new Date(2024, 2, 1, 0, 30))
  onTestFinished(() => void vi.useRealTimers())
  const range = day && { from: `${day} 00:00:00`, to: `${day} 23:59:59` }
  expect(createLogQuery(7, { periodType, from_date: '2024-01-05' })).toEqual({ per_page: 400, group_id: 7, ...range })
})

test.each([
  [{ day: [[{ location_id: 1 }], [{ location_id: 2 }]] }],
  [[[{ location_id: 1 }], { 0: { location_id: 2 } }]],
])('scans are found in nested lists and records: %#', (data1) => {
  expect(parsePatrolLog({ status: 'success', data1 })!.entries).toEqual(
    [1, 2].map((n) => ({ location_id: n, round: n })),
  )
})

test('without a path, no log is requested', async () => {
  demo.setReply('GET visitor/v1/society/:site/patroling/group', success([]))
  await openScreen(GuardPatrolingController)
  expect(demo.requests.filter(({ path }) => path.endsWith('/log'))).toEqual([])
})

test('a checkpoint is inserted at its position, and each path gets only one rule', async () => {
  const patrols = await openScreen(GuardPatrolingController)
  const [wall, basement] = patrols.groups.value!
  void patrols.addGroupLocation(basement!, 1)
  await answerDialog({ name: 'Lift lobby' })
  expect(patrols.getCheckpoints(basement!).map(({ name }) => name)).toEqual(['Ramp', 'Lift lobby', 'Generator room'])

  const night = { name: 'Night', from: '22:00', to: '06:00', frequency: 60 }
  for (const path of [wall!, basement!]) {
    void patrols.addRule(path)
    await answerDialog(night)
  }
  void patrols.addRule({ id: 3, name: 'Lifts' })
  await visitorService.post('patroling/rule', { ...night, group_id: 3 })
  await answerDialog(night)
  const writes = demo.requests.filter(({ path, method }) => path.endsWith('/rule') && method !== 'GET')
  expect(writes.map(({ method, body }) => [method, body.id, body.group_id])).toEqual([
    ['PUT', 1, 1],
    ['POST', undefined, 2],
    ['POST', undefined, 3],
    ['PUT', 3, 3],
  ])
})

test('a rule that has disappeared from the service is not added again', async () => {
  expectLogged(/no longer in the list/)
  const patrols = await openScreen(GuardPatrolingController)
  void patrols.addRule(patrols.groups.value![0]!)
  demo.setReply('GET visitor/v1/society/:site/patroling/rule', success([]))
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), frequency: 30 })
  expect(demo.getRequests('POST visitor/v1/society/:site/patroling/rule')).toEqual([])
})
