import { expect, test, vi } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import type { Role } from '@/common/session/sessionRecord'
import { demo, waitUntilSettled, startController, getShownMessages } from '@/common/testing/harness'
import { DeskLookUpsController } from '../DeskLookUpsController'
import { LoggingController } from './LoggingController'
import { getToTime, visitChecks } from './preferredVisit'

const visitProblem = (...given: Parameters<typeof visitChecks>) => visitChecks(...given).find(([failed]) => failed)?.[1]

const ADD = 'POST main/addComplaint'

async function open(as: Role = 'admin') {
  const shell = await openShell({ as })
  const lookUps = await startController(new DeskLookUpsController(shell))
  const logged = vi.fn()
  const form = await startController(new LoggingController(shell, lookUps, { logged }))
  const choose = (nature: string, kind?: string) => {
    form.steps.nature = lookUps.allComplaintType.find(({ name }) => name === nature)
    form.steps.chosenSubNature = form.steps.subNature.find(({ name }) => name === kind)
  }
  return { form, logged, choose }
}

test('a complaint needs a place, a nature and a sub-nature; it is sent once, and kept when refused', async () => {
  const { form, logged, choose } = await open()
  await form.addComplaint()
  form.complaintObj.flat_no = 'B-304'
  await form.addComplaint()
  choose('Plumbing')
  await form.addComplaint()
  expect(getShownMessages().join()).toMatch(/valid unit.*select nature.*select sub-nature/)

  choose('Plumbing', 'Leaking tap')
  form.image = 'data:image/jpeg;base64,AA=='
  const mend = demo.on(ADD, { status: 'error', message: 'No.', data: ['Too short.', 'Too late.'] })
  await form.addComplaint()
  expect(getShownMessages().at(-1)).toBe('error: Too short.\nToo late.')
  expect(logged).not.toHaveBeenCalled()

  mend()
  await Promise.all([form.addComplaint(), form.addComplaint()])
  expect(logged.mock.calls).toEqual([[201]])
  expect(demo.sent(ADD)[1]?.body).toEqual({
    file: form.image,
    flat_no: 'B-304',
    complaint_type: '201',
    sub_category: 'Leaking tap',
    sub_category_id: '301',
    severity: 'Normal',
  })
})

test("a common area takes the unit's place, with one of the user's own clusters", async () => {
  demo.on('GET main/staffDetail/1', { custom: '{"cluster":["B"]}' })
  const { form, choose } = await open()
  choose('Plumbing', 'Others')
  form.complaintObj.flat_no = 'B-304'
  await waitUntilSettled(form.checkCommonArea(true))
  expect(form.associatedAreas).toEqual(['B'])

  Object.assign(form.complaintObj, { description: 'Wet floor', associated_area: 'B' })
  await form.addComplaint()
  expect(demo.sent(ADD)[0]?.body).toEqual({
    constant_society_id: '121',
    complaint_type: '201',
    sub_category: 'Others',
    description: 'Wet floor | B',
    severity: 'Normal',
  })
})

test.each([
  ['admin', 1, 'sub-nature'],
  ['resident', 0, 'sub-nature'],
  ['resident', 1, 'others'],
] as const)(
  'for %s with other_sub_category %i, a nature without sub-natures leads to %s',
  async (as, setting, view) => {
    demo.site.society.configuration.other_sub_category = setting
    const { form, choose } = await open(as)
    choose('Others')
    expect(form.steps.view).toBe(view)
  },
)

test("what the society does not handle can't be logged, and its message does not cling to the next choice", async () => {
  const { form, choose } = await open('resident')
  choose('Electrical', 'Home appliance')
  await form.addComplaint()
  choose('Electrical', 'Lights')
  await form.addComplaint()
  expect(demo.sent(ADD).map(({ body }) => [body.sub_category, body.remarks])).toEqual([['Lights', undefined]])
})

test('a preferred visit travels in words too', async () => {
  const { form, choose } = await open('resident')
  choose('Others')
  Object.assign(form, { isAvailable: true, visit: { date: '2999-03-05', from: '10:30' } })
  form.proposeToTime()
  await form.addComplaint()
  expect(demo.sent(ADD)[0]?.body).toMatchObject({
    probable_date: '2999-03-05',
    probable_time: '10:30 AM to 12:30 PM',
    from_time: expect.stringContaining('Jan 01 1970 10:30:00'),
  })
})

test.each([
  ['', '09:00', '18:00', /^$/],
  ['', '08:59', '10:00', /From 09:00 To 18:00/],
  ['', '17:30', '18:01', /Available time/],
  ['', '10:30', '10:10', /Invalid time/],
  ['2020-01-01', '10:00', '12:00', /Invalid date/],
])('a visit on "%s" from %s to %s', (date, from, to, problem) => {
  expect(visitProblem({ date, from, to }, { from: '09:00', to: '18:00' }) ?? '').toMatch(problem)
})

test('a late visit ends within the day, and one without visiting hours is refused with a reason', () => {
  expect([getToTime('22:30'), getToTime('17:00', { from: '9:00', to: '18:00' })]).toEqual(['23:59', '18:00'])
  expect(visitProblem({ date: '', from: '10:00', to: '12:00' })).toMatch(/No visiting hours/)
})
