import { expect, test, vi } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { appCache } from '@/common/society/appCache'
import { LANG } from '@/common/language/texts'
import { demo, expectLogged, startController, getShownMessages } from '@/common/testing/harness'
import { DeskLookUpsController } from '../DeskLookUpsController'
import { AssignController } from './AssignController'

async function open(complaint_type: number, permissions?: string[], stored = {}) {
  appCache.removeAll()
  const lookUps = await openScreen(DeskLookUpsController, { permissions })
  const assigned = vi.fn()
  const complaint = Object.assign(demo.site.helpDesk.complaints[0]!, { complaint_type, ...stored })
  const hooks = { seesStaff: lookUps.hasPermission('SFD', 'R'), assigned }
  return { form: await startController(new AssignController({ ...complaint }, hooks)), assigned }
}

const names = (form: AssignController) => form.staffTypeByCom.map(({ label }) => label)

test('who is offered follows the nature, the switch and the right to see staff', async () => {
  expect(names((await open(201)).form)).toEqual(['Vikram Rao - Supervisor', 'Ravi Kumar', 'Suresh Patil'])

  const { form } = await open(207)
  expect(names(form)).toHaveLength(8)
  form.showAllStaffInAssign = true
  expect(names(form)).toContain('Meera Nair')

  expect(names((await open(201, ['COM.CRU', 'ASNCOM.CRU'])).form)).toEqual([])
})

test('an assignment needs a staff member, and sends the complaint with the time to attend', async () => {
  const { form, assigned } = await open(201)
  await form.assignComplaint()
  expect(getShownMessages()).toEqual(['warning: Please select staff !'])

  Object.assign(form, { staff: 11, attendDate: '2026-03-05', attendTime: '10:30' })
  await form.assignComplaint()
  expect(demo.sent('PUT main/assignComplaintToStaff')).toMatchObject([
    { body: { id: 84, staff: 11, attendDate: '05-Mar-2026', attendTime: '05-Mar-2026 10:30' } },
  ])
  expect(assigned.mock.calls).toMatchObject([[{ staff_id: 11, staff_name: 'Suresh Patil' }]])
})

test('a job card is checked before the assignment, and generated after it', async () => {
  const { form, assigned } = await open(201)
  const writes = () => demo.requests.flatMap(({ path }) => /assignComplaintToStaff|generateJobCard/.exec(path) ?? [])
  const { date } = form.jobCard
  Object.assign(form, { staff: 11, gjCard: true, jobCard: { date: '2020-01-01', time: '10:30' } })
  await form.assignComplaint()
  expect(writes()).toEqual([])

  form.jobCard.date = date
  await form.assignComplaint()
  expect([writes(), assigned.mock.calls.length]).toEqual([['assignComplaintToStaff', 'generateJobCard'], 1])
})

test('reassigning starts from the stored time to attend, and sends what the form shows', async () => {
  const stored = { attendDate: '05-Mar-2026', attendTime: '05-Mar-2026 10:30' }
  const { form } = await open(201, undefined, stored)
  expect([form.attendDate, form.attendTime]).toEqual(['2026-03-05', '10:30'])
  form.staff = 11
  await form.assignComplaint()
  form.attendDate = form.attendTime = ''
  await form.assignComplaint()

  const [kept, emptied] = demo.bodies('PUT main/assignComplaintToStaff')
  expect(kept).toMatchObject(stored)
  expect(Object.keys(emptied!).filter((field) => field in stored)).toEqual([])
})

test('an assignment leaves the status and the visit that a colleague has arranged since', async () => {
  const { form } = await open(201)
  const since = { status: 'WIP', attendDate: '05-Mar-2026', attendTime: '05-Mar-2026 10:30' }
  Object.assign(demo.site.helpDesk.complaints[0]!, since)
  form.staff = 11
  await form.assignComplaint()
  expect(demo.bodies('PUT main/assignComplaintToStaff')).toMatchObject([since])
})

test.each([{ status: 'Closed' }, { staff_id: 5 }])(
  'nobody is sent to a complaint that has become %j, until that was seen',
  async (since) => {
    expectLogged(/in the meantime/)
    const { form } = await open(201)
    Object.assign(demo.site.helpDesk.complaints[0]!, since)
    form.staff = 11
    await form.assignComplaint()
    expect([demo.bodies('PUT main/assignComplaintToStaff'), getShownMessages()]).toEqual([
      [],
      [`error: ${LANG.RECORD_HAS_CHANGED}`],
    ])
    await form.assignComplaint()
    expect(demo.bodies('PUT main/assignComplaintToStaff')).toMatchObject([since])
  },
)

test('nobody is sent whom the form no longer offers', async () => {
  const { form } = await open(201)
  Object.assign(form, { showAllStaffInAssign: true, staff: 1 })
  form.showAllStaffInAssign = false
  await form.assignComplaint()
  expect([demo.bodies('PUT main/assignComplaintToStaff'), getShownMessages()]).toEqual([[], ['warning: Please select staff !']])
})
