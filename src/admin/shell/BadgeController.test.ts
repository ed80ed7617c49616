import { success } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { demo, waitUntilSettled, getTopmostDialogProps } from '@/common/testing/harness'
import { openShell } from '../testing/openScreen'

const COMMENTS = 'GET main/latestComment'

async function pollComments(newest: string) {
  demo.setReply(COMMENTS, success([{ com_no: 7, created_at: newest }]))
  vi.advanceTimersByTime(240_000)
  await waitUntilSettled()
}

test('the count increases with each new comment, until the person opens the bell', async () => {
  vi.useFakeTimers()
  localStorage.setItem('pn_current_count', '-4')
  const { badge } = await openShell({ path: '/complaint-dashboard' })
  const counts = []
  for (const newest of ['10:00', '10:00', '10:05', '10:09']) {
    await pollComments(newest)
    counts.push(badge.count)
  }
  expect(counts).toEqual([0, 0, 1, 2])

  await badge.notificationClicked()
  expect([badge.count, localStorage.getItem('pn_current_count')]).toEqual([0, '0'])
  expect(demo.getRequests(COMMENTS).map(({ query }) => query.per_page)).toEqual(['1', '1', '1', '1', undefined])
})

test.each([{ path: '/complaint' }, { path: '/complaint-dashboard', permissions: ['COM.RU'] }])(
  'comments are not polled with %j',
  async (opening) => {
    vi.useFakeTimers()
    await openShell(opening)
    await pollComments('10:00')
    expect(demo.getRequests(COMMENTS)).toEqual([])
  },
)

test("a click on a comment opens its complaint, and a slash in its number can't change the path", async () => {
  const { badge } = await openShell()
  demo.setReply('GET main/complaintByNumber/*', [{ com_no: 'A/7' }])
  await Promise.race([badge.showComplaint('A/7-Tap - again'), waitUntilSettled()])
  expect(demo.requests.at(-1)?.path).toBe('main/complaintByNumber/A%2F7/false/false')
  expect(getTopmostDialogProps()).toEqual({ complaint: { com_no: 'A/7' } })
})
