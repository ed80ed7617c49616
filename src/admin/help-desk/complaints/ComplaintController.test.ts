import { expect, test } from 'vitest'
import { answerDialog, demo, getShownMessages } from '@/common/testing/harness'
import { openScreen } from '@/admin/testing/openScreen'
import { ComplaintController, RESIDENT_STATUSES } from './ComplaintController'
import { slicesByStatus } from './slices'

const open = () => openScreen(ComplaintController, { as: 'resident', path: '/resident/complaint' })
const lastAsked = () => demo.sent('GET main/my/complaints').at(-1)!.query

test('a resident gets the first twenty of a status, or all', async () => {
  const desk = await open()
  expect(lastAsked()).toMatchObject({ status: 'Open', per_page: '20', page_no: '1' })
  expect(desk.mayAssign).toBe(false)

  await desk.searchComplaints('Closed', 203)
  expect(lastAsked()).toMatchObject({ status: 'Closed', complaint_category: '203' })
  await desk.searchComplaints()
  expect(Object.keys(lastAsked())).toEqual(['api-token', 'user-id'])
})

test('all that a resident can do to a status is to resolve a complaint that is not over', async () => {
  const desk = await open()
  const row = desk.data[0]!
  expect(desk.status.mayUpdate).toBe(false)
  const statuses = ['Open', 'Awaiting Parts', 'Resolved', 'Closed', 'Cancel']
  expect(statuses.filter((status) => desk.status.mayResolve({ ...row, status }))).toEqual(['Open', 'Awaiting Parts'])

  void desk.status.resolve(row)
  await answerDialog({ staff_remarks: 'It works again.' })
  expect(demo.sent('PUT main/updateComplaint')[0]?.body).toMatchObject({
    status: 'Resolved',
    staff_remarks: 'It works again.',
  })
  expect(desk.data.map(({ id }) => id)).not.toContain(row.id)
})

test('a resolved complaint shows as closed, and is rated once without changing anything else', async () => {
  const stored = demo.site.helpDesk.complaints[1]!
  Object.assign(stored, { status: 'Resolved', img_src: 'a.jpg', data: '{"a":1}' })
  const desk = await open()
  await desk.searchComplaints('Closed')
  const before = { ...desk.data[0]! }
  expect(desk.getVisibleStatus(before)).toBe('Closed')
  expect(desk.status.mayRate(before)).toBe(true)

  stored.status = 'Closed'
  void desk.status.askForRating(desk.data[0]!)
  await answerDialog(4)
  expect(demo.sent('PUT main/updateComplaint')[0]?.body).toEqual({ ...before, status: 'Closed', rating: 4 })
  expect(getShownMessages()).toEqual(['success: You Rated Successfully!'])
  expect(desk.status.mayRate(desk.data[0]!)).toBe(false)
})

test("the unit's history counts the six usual statuses only", async () => {
  const rows = ['Hold', 'Hold', 'Resolved', 'Awaiting Parts'].map((status) => ({ status }))
  demo.on('GET main/complaintByFlat/A-101/false/false', rows)
  const desk = await open()
  await desk.changeView('stats')
  expect(slicesByStatus(desk.dataStats.value!, RESIDENT_STATUSES).map(({ value }) => value)).toEqual([0, 0, 2, 0, 0, 0])
})
