import { afterEach, expect, test, vi } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { BulkPreviewController } from './BulkPreviewController'

afterEach(() => void vi.useRealTimers())

const findRequests = (path: string) => demo.requests.filter((call) => call.path.endsWith(path))

async function startPreview(createCounts: (tick: number) => object, reply: object = { status: 'success' }) {
  await openShell()
  demo.setReply('GET main/v2/generatePreviewBillsByUsers', reply)
  demo.setReply('GET main/checkpreviewcount', () => ({ data: createCounts(findRequests('checkpreviewcount').length) }))
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const controller = new BulkPreviewController(() => ({ units: { tower: 'B' }, billing_month: '2024-03' }))
  await controller.startPreview()
  return controller
}

async function waitForChecks(ticks: number) {
  for (let tick = 0; tick < ticks; tick++) {
    await vi.advanceTimersByTimeAsync(10_000)
    await waitUntilSettled()
  }
}

test.each([
  ['at 100 %', (tick: number) => ({ done: 45 * tick, total: '90' }), 2],
  ['after five minutes', () => ({ done: 0, total: 0 }), 30],
])('polling ends %s', async (_, counts, checks) => {
  const controller = await startPreview(counts)
  await waitForChecks(33)
  expect([findRequests('checkpreviewcount').length, controller.polledUnits]).toEqual([checks, undefined])
})

test('a second start replaces the first polling, and polling ends when the screen closes', async () => {
  const controller = await startPreview(() => ({ done: 45, total: 90 }))
  await controller.startPreview()
  await waitForChecks(1)
  expect(controller.percentage).toBe(50)
  controller.end()
  await waitForChecks(2)
  expect(findRequests('checkpreviewcount')).toHaveLength(1)
})

test("a refused start shows the service's message and does not poll", async () => {
  await startPreview(() => ({}), { status: 'error', message: 'No cycle' })
  await waitForChecks(1)
  expect([getShownMessages(), findRequests('checkpreviewcount')]).toEqual([['error: No cycle'], []])
})

test('previews are deleted after a confirmation, and only for the chosen units', async () => {
  const controller = await startPreview(() => ({ done: 0, total: 0 }))
  for (const answer of [undefined, {}]) {
    void controller.deletePreview()
    await answerDialog(answer)
  }
  expect(findRequests('deletepreview').map(({ query }) => query.unit_like)).toEqual(['B'])
})
