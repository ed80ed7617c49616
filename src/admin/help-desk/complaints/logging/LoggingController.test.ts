import { expect, test, vi } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import type { Role } from '@/common/session/sessionRecord'
import { demo, waitUntilSettled, startController, getShownMessages } from '@/common/testing/harness'
import { ComplaintLookUpsController } from '../ComplaintLookUpsController'
import { LoggingController } from './LoggingController'
import { getToTime, createVisitChecks } from './preferredVisit'

const getVisitProblem = (...args: Parameters<typeof createVisitChecks>) =>
  createVisitChecks(...args).find(([failed]) => failed)?.[1]

const ADD = 'POST main/addComplaint'

async function open(as: Role = 'admin') {
  const shell = await openShell({ as })
  const lookUps = await startController(new ComplaintLookUpsController(shell))
  const onComplaintLogged = vi.fn()
  const form = await startController(new LoggingController(shell, lookUps, { onComplaintLogged }))
  const choose = (nature: string, subNature?: string) => {
    form.natureSelection.nature = lookUps.allComplaintType.find(({ name }) => name === nature)
    form.natureSelection.chosenSubNature = form.natureSelection.subNature.find(({ name }) => name === subNature)
  }
  return { form, onComplaintLogged, choose }
}

test('a complaint needs a place, a nature and a sub-nature; it is sent only once, and the form stays open if it is refused', async () => {
  const { form, onComplaintLogged, choose } = await open()
  await form.addComplaint()
  form.complaintObj.flat_no = 'B-304'
  await form.addComplaint()
  choose('Plumbing')
  await form.addComplaint()
  expect(getShownMessages().join()).toMatch(/valid unit.*select nature.*select sub-nature/)

  choose('Plumbing', 'Leaking tap')
  form.image = 'data:image/jpeg;base64,AA=='
  const stopRefusing = demo.setReply(ADD, { status: 'error', message: 'No.', data: ['Too short.', 'Too late.'] })
  await form.addComplaint()
  expect(getShownMessages().at(-1)).toBe('error: Too short.\nToo late.')
  expect(onComplaintLogged).not.toHaveBeenCalled()

  stopRefusing()
  await Promise.all([form.addComplaint(), form.addComplaint()])
  expect(onComplaintLogged.mock.calls).toEqual([[201]])
  expect(demo.getRequests(ADD)[1]?.body).toEqual({
    file: form.image,
    flat_no: 'B-304',
    complaint_type: '201',
    sub_category: 'Leaking tap',
    sub_category_id: '301',
    severity: 'Normal',
  })
})

test('a complaint about a common area contains no unit, but one of the clusters in which the user works', async () => {
  demo.setReply('GET main/staffDetail/1', { custom: '{"cluster":["B"]}' })
  const { form, choose } = await open()
  choose('Plumbing', 'Others')
  form.complaintObj.flat_no = 'B-304'
  await waitUntilSettled(form.checkCommonArea(true))
  expect(form.associatedAreas).toEqual(['B'])

  Object.assign(form.complaintObj, { description: 'Wet floor', associated_area: 'B' })
  await form.addComplaint()
  expect(demo.getRequests(ADD)[0]?.body).toEqual({
    constant_society_id: '121',
    complaint_type: '201',
    sub_category: 'Others',
    description: 'Wet floor | B',
    severity: 'Normal',
  })
})

test('staff for whom no cluster is stored can choose every cluster', async () => {
  demo.setReply('GET main/staffDetail/1', { custom: '{"cluster":[]}' })
  const { form } = await open()
  await waitUntilSettled(form.checkCommonArea(true))
  expect(form.associatedAreas).toContain('B')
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
    expect(form.natureSelection.view).toBe(view)
  },
)

test("a complaint of an unhandled nature can't be logged, and its message is not sent with the next choice", async () => {
  const { form, choose } = await open('resident')
  choose('Electrical', 'Home appliance')
  await form.addComplaint()
  choose('Electrical', 'Lights')
  await form.addComplaint()
  expect(demo.getRequests(ADD).map(({ body }) => [body.sub_category, body.remarks])).toEqual([['Lights', undefined]])
})

test('the request contains the preferred visit also as text', async () => {
  const { form, choose } = await open('resident')
  choose('Others')
  Object.assign(form, { isAvailable: true, visit: { date: '2999-03-05', from: '10:30' } })
  form.proposeEndTime()
  await form.addComplaint()
  expect(demo.getRequests(ADD)[0]?.body).toMatchObject({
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
  expect(getVisitProblem({ date, from, to }, { from: '09:00', to: '18:00' }) ?? '').toMatch(problem)
})

test('the proposed end of a visit is on the same day, and no visit is possible without visiting hours', () => {
  expect([getToTime('22:30'), getToTime('17:00', { from: '9:00', to: '18:00' })]).toEqual(['23:59', '18:00'])
  expect(getVisitProblem({ date: '', from: '10:00', to: '12:00' })).toMatch(/No visiting hours/)
})
