import { expect, test, vi } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { appCache } from '@/common/society/appCache'
import { LANG } from '@/common/language/texts'
import { demo, expectLogged, startController, getShownMessages } from '@/common/testing/harness'
import { ComplaintLookUpsController } from '../ComplaintLookUpsController'
import { AssignController } from './AssignController'

async function open(complaint_type: number, permissions?: string[], stored = {}) {
  appCache.removeAll()
  const lookUps = await openScreen(ComplaintLookUpsController, { permissions })
  const onAssigned = vi.fn()
  const complaint = Object.assign(demo.site.helpDesk.complaints[0]!, { complaint_type, ...stored })
  const hooks = { canViewStaff: lookUps.hasPermission('SFD', 'R'), onAssigned }
  return { form: await startController(new AssignController({ ...complaint }, hooks)), onAssigned }
}

const getStaffNames = (form: AssignController) => form.staffTypeByCom.map(({ label }) => label)

test('the offered staff depend on the nature, on "Show all staff", and on the right to see the staff', async () => {
  expect(getStaffNames((await open(201)).form)).toEqual(['Vikram Rao - Supervisor', 'Ravi Kumar', 'Suresh Patil'])

  const { form } = await open(207)
  expect(getStaffNames(form)).toHaveLength(8)
  form.showAllStaffInAssign = true
  expect(getStaffNames(form)).toContain('Meera Nair')

  expect(getStaffNames((await open(201, ['COM.CRU', 'ASNCOM.CRU'])).form)).toEqual([])
})

test('staff with the same name are shown with their phone numbers', async () => {
  demo.site.users.find(({ name }) => name === 'Joseph Mathew')!.name = 'Ravi Kumar'
  const { form } = await open(201)
  form.showAllStaffInAssign = true
  expect(getStaffNames(form).filter((name) => /Ravi|Suresh/.test(name))).toEqual([
    'Ravi Kumar · 9800000003',
    'Suresh Patil',
    'Ravi Kumar · 9800000012',
  ])
})

test('an assignment needs a staff member, and the request contains the date and time of the visit', async () => {
  const { form, onAssigned } = await open(201)
  await form.assignComplaint()
  expect(getShownMessages()).toEqual(['warning: Please select staff !'])

  Object.assign(form, { staff: 11, attendDate: '2026-03-05', attendTime: '10:30' })
  await form.assignComplaint()
  expect(demo.getRequests('PUT main/assignComplaintToStaff')).toMatchObject([
    { body: { id: 84, staff: 11, attendDate: '05-Mar-2026', attendTime: '05-Mar-2026 10:30' } },
  ])
  expect(onAssigned.mock.calls).toMatchObject([[{ staff_id: 11, staff_name: 'Suresh Patil' }]])
})

test('an invalid job card prevents the assignment, and a valid one is generated after it', async () => {
  const { form, onAssigned } = await open(201)
  const getWrites = () => demo.requests.flatMap(({ path }) => /assignComplaintToStaff|generateJobCard/.exec(path) ?? [])
  const { date } = form.jobCard
  Object.assign(form, { staff: 11, gjCard: true, jobCard: { date: '2020-01-01', time: '10:30' } })
  await form.assignComplaint()
  expect(getWrites()).toEqual([])

  form.jobCard.date = date
  await form.assignComplaint()
  expect([getWrites(), onAssigned.mock.calls.length]).toEqual([['assignComplaintToStaff', 'generateJobCard'], 1])
})

test('the form starts with the stored date and time of the visit, and the request contains what the form shows', async () => {
  const stored = { attendDate: '05-Mar-2026', attendTime: '05-Mar-2026 10:30' }
  const { form } = await open(201, undefined, stored)
  expect([form.attendDate, form.attendTime]).toEqual(['2026-03-05', '10:30'])
  form.staff = 11
  await form.assignComplaint()
  form.attendDate = form.attendTime = ''
  await form.assignComplaint()

  const [keptVisit, emptiedVisit] = demo.getBodies('PUT main/assignComplaintToStaff')
  expect(keptVisit).toMatchObject(stored)
  expect(Object.keys(emptiedVisit!).filter((field) => field in stored)).toEqual([])
})

test('an assignment keeps the status and the visit that a colleague has entered meanwhile', async () => {
  const { form } = await open(201)
  const colleagueChange = { status: 'WIP', attendDate: '05-Mar-2026', attendTime: '05-Mar-2026 10:30' }
  Object.assign(demo.site.helpDesk.complaints[0]!, colleagueChange)
  form.staff = 11
  await form.assignComplaint()
  expect(demo.getBodies('PUT main/assignComplaintToStaff')).toMatchObject([colleagueChange])
})

test.each([{ status: 'Closed' }, { staff_id: 5 }])(
  'a complaint that has meanwhile changed to %j is assigned only at the second attempt, after the person has seen the change',
  async (colleagueChange) => {
    expectLogged(/in the meantime/)
    const { form } = await open(201)
    Object.assign(demo.site.helpDesk.complaints[0]!, colleagueChange)
    form.staff = 11
    await form.assignComplaint()
    expect([demo.getBodies('PUT main/assignComplaintToStaff'), getShownMessages()]).toEqual([
      [],
      [`error: ${LANG.RECORD_HAS_CHANGED}`],
    ])
    await form.assignComplaint()
    expect(demo.getBodies('PUT main/assignComplaintToStaff')).toMatchObject([colleagueChange])
  },
)

test("a staff member who is no longer offered can't be assigned", async () => {
  const { form } = await open(201)
  Object.assign(form, { showAllStaffInAssign: true, staff: 1 })
  form.showAllStaffInAssign = false
  await form.assignComplaint()
  expect([demo.getBodies('PUT main/assignComplaintToStaff'), getShownMessages()]).toEqual([
    [],
    ['warning: Please select staff !'],
  ])
})
