import { expect, test } from 'vitest'
import { answerDialog, demo, getShownMessages } from '@/common/testing/harness'
import { openScreen } from '@/admin/testing/openScreen'
import { ComplaintController, RESIDENT_STATUSES } from './ComplaintController'
import { createStatusSlices } from './chartSlices'

const open = () => openScreen(ComplaintController, { as: 'resident', path: '/resident/complaint' })
const getLastQuery = () => demo.getRequests('GET main/my/complaints').at(-1)!.query

test("a resident's list contains the first twenty complaints of a status, or all complaints", async () => {
  const controller = await open()
  expect(getLastQuery()).toMatchObject({ status: 'Open', per_page: '20', page_no: '1' })
  expect(controller.canAssign).toBe(false)

  await controller.searchComplaints('Closed', 203)
  expect(getLastQuery()).toMatchObject({ status: 'Closed', complaint_category: '203' })
  await controller.searchComplaints()
  expect(Object.keys(getLastQuery())).toEqual(['api-token', 'user-id'])
})

test('the only status that a resident can choose is "Resolved", and only for an unfinished complaint', async () => {
  const controller = await open()
  const row = controller.data[0]!
  expect(controller.statusController.canUpdate).toBe(false)
  const statuses = ['Open', 'Awaiting Parts', 'Resolved', 'Closed', 'Cancel']
  expect(statuses.filter((status) => controller.statusController.canResolve({ ...row, status }))).toEqual([
    'Open',
    'Awaiting Parts',
  ])

  void controller.statusController.openResolveDialog(row)
  await answerDialog({ staff_remarks: 'It works again.' })
  expect(demo.getRequests('PUT main/updateComplaint')[0]?.body).toMatchObject({
    status: 'Resolved',
    staff_remarks: 'It works again.',
  })
  expect(controller.data.map(({ id }) => id)).not.toContain(row.id)
})

test('a resident sees a resolved complaint as closed, and can rate it once, which changes nothing else', async () => {
  const stored = demo.site.helpDesk.complaints[1]!
  Object.assign(stored, { status: 'Resolved', img_src: 'a.jpg', data: '{"a":1}' })
  const controller = await open()
  await controller.searchComplaints('Closed')
  const before = { ...controller.data[0]! }
  expect(controller.getVisibleStatus(before)).toBe('Closed')
  expect(controller.statusController.canRate(before)).toBe(true)

  stored.status = 'Closed'
  void controller.statusController.openRatingDialog(controller.data[0]!)
  await answerDialog(4)
  expect(demo.getRequests('PUT main/updateComplaint')[0]?.body).toEqual({ ...before, status: 'Closed', rating: 4 })
  expect(getShownMessages()).toEqual(['success: You Rated Successfully!'])
  expect(controller.statusController.canRate(controller.data[0]!)).toBe(false)
})

test("the chart of the unit's complaints contains only the six usual statuses", async () => {
  const rows = ['Hold', 'Hold', 'Resolved', 'Awaiting Parts'].map((status) => ({ status }))
  demo.setReply('GET main/complaintByFlat/A-101/false/false', rows)
  const controller = await open()
  await controller.changeView('stats')
  expect(createStatusSlices(controller.dataStats.value!, RESIDENT_STATUSES).map(({ value }) => value)).toEqual([
    0, 0, 2, 0, 0, 0,
  ])
})
