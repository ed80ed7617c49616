import { expect, test, vi } from 'vitest'
import { AdminComplaintController } from '@/admin/help-desk/complaints/AdminComplaintController'
import type { Comment } from '@/admin/shell/BadgeController'
import { openScreen } from '@/admin/testing/openScreen'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, startController } from '@/common/testing/harness'
import { AdminDashboardController } from '@/admin/dashboards/home/AdminDashboardController'
import { ComplaintFeedController } from './ComplaintFeedController'
import { FeedNews } from './FeedNews'

const FEED = 'GET main/complaintFeed/:page'
const toTime = (minute: number) => `2025-03-01 10:${minute}:00`
const createComplaint = (id: number, created: number, updated = created, status = 'Open') =>
  ({ id, status, created_at: toTime(created), updated_at: toTime(updated) }) as Complaint

test('complaints that arrive after the first load are marked until they are opened, and closed ones are not listed', async () => {
  let complaint = [createComplaint(1, 20), createComplaint(2, 10, 15, 'Closed')]
  demo.setReply(FEED, () => ({ max_time: toTime(20), complaint, comment: [] }))
  const desk = await openScreen(ComplaintFeedController)
  const getMarkedIds = () => [[...desk.news.alreadyBold], [...desk.news.alreadyUpdate]]
  expect([desk.data.map(({ id }) => id), getMarkedIds()]).toEqual([[1], [[], []]])

  complaint = [createComplaint(4, 30), createComplaint(3, 25), createComplaint(1, 20, 40)]
  await desk.pages.reload()
  await desk.pages.reload()
  expect(getMarkedIds()).toEqual([[4], [4, 1]])
  void desk.showComplaintDetail(desk.data[0]!)
  await desk.pages.reload()
  expect(getMarkedIds()).toEqual([[], [1]])
})

test("a comment is announced only once, even after the bell's list has removed it", () => {
  const badge = { notificationArray: [] as Comment[], pn: { com_count: 0 } }
  const news = new FeedNews(badge)
  const comment = Array.from({ length: 10 }, (_, com_no) => ({ com_no, remarks: 'Done', tag: 'USER' }))
  news.markNewsAndNotify({ complaint: [], comment })
  comment.push({ com_no: 10, remarks: 'New', tag: 'USER' }, { com_no: 11, remarks: 'Assigned', tag: 'SYSTEM' })
  news.markNewsAndNotify({ complaint: [], comment })
  news.markNewsAndNotify({ complaint: [], comment })
  const notes = badge.notificationArray
  expect([badge.pn.com_count, notes.length, notes[0]?.com_no, notes[9]?.com_no]).toEqual([11, 10, 10, 8])
})

test("the feed stops at its first and last page, and its timer doesn't reload other lists", async () => {
  vi.useFakeTimers()
  demo.setReply(FEED, ({ path }) => ({ complaint: path.endsWith('1') ? [createComplaint(1, 20)] : [] }))
  const desk = await openScreen(ComplaintFeedController)
  for (const step of [desk.previousPage, desk.nextPage, desk.nextPage, desk.previousPage]) await step()
  await waitUntilSettled(await vi.advanceTimersByTimeAsync(60_000))
  await desk.searchItems('Flat', ['A-101'])
  await waitUntilSettled(await vi.advanceTimersByTimeAsync(60_000))
  expect(demo.getRequests(FEED).map(({ path }) => path.at(-1))).toEqual(['1', '2', '1', '1'])
  expect(demo.getRequests('GET main/complaintByFlat/:unit')).toHaveLength(1)
})

test('a complaint that is closed on the home screen moves from the feed to the complaints that were closed today', async () => {
  const desk = await openScreen(ComplaintFeedController, { path: '/dashboard' })
  const complaint = desk.data.find(({ status, ask_otp }) => status === 'Open' && !Number(ask_otp))!
  void desk.statusController.editComplaint(complaint)
  await answerDialog({ stat: 'Closed', remarks: 'Mended' })
  expect([desk.shell.navigation.actualLocation, desk.data.some(({ id }) => id === complaint.id)]).toEqual([
    '/dashboard',
    false,
  ])
  await desk.getTodaysClosedComplaint()
  expect(desk.data.map(({ id }) => id)).toContain(complaint.id)
})

test('after an assignment, the list of complaints by status is loaded again', async () => {
  const desk = await openScreen(ComplaintFeedController)
  await desk.getComplaintsByStatus('Open')
  const complaint = desk.data.find(({ staff_id }) => !staff_id)!
  void desk.preAssign(complaint)
  await waitUntilSettled()
  demo.setReply('GET main/complaintByStatus/Open/false/false', [{ ...complaint, staff_id: 11 }])
  await (getTopmostDialogProps()!.onAssigned as (fields: object) => unknown)({ staff_id: 11 })
  expect(desk.data).toMatchObject([{ id: complaint.id, staff_id: 11 }])
})

test('the complaint console opens with the status and the complaint that were chosen on the home screen', async () => {
  const home = await openScreen(AdminDashboardController, { path: '/dashboard' })
  home.setRSWithComplaintStatus('Hold')
  await home.openComplaintMod(createComplaint(84, 20))
  const { searchingObj, shell } = await startController(new AdminComplaintController(home.shell))
  expect([shell.navigation.actualLocation, searchingObj?.values]).toEqual(['/complaint', ['Hold']])
  expect(getTopmostDialogProps()?.complaint).toMatchObject({ id: 84 })
})
