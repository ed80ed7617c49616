import { afterEach, expect, test, vi } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, told } from '@/common/testing/harness'
import { BulkPreviewController } from './BulkPreviewController'

afterEach(() => void vi.useRealTimers())

const asked = (path: string) => demo.requests.filter((call) => call.path.endsWith(path))

async function startedPreview(counts: (tick: number) => object, reply: object = { status: 'success' }) {
  await openShell()
  demo.on('GET main/v2/generatePreviewBillsByUsers', reply)
  demo.on('GET main/checkpreviewcount', () => ({ data: counts(asked('checkpreviewcount').length) }))
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const bulk = new BulkPreviewController(() => ({ units: { tower: 'B' }, billing_month: '2024-03' }))
  await bulk.startPreview()
  return bulk
}

async function wait(ticks: number) {
  for (let tick = 0; tick < ticks; tick++) {
    await vi.advanceTimersByTimeAsync(10_000)
    await waitUntilSettled()
  }
}

test.each([
  ['at 100 %', (tick: number) => ({ done: 45 * tick, total: '90' }), 2],
  ['after five minutes', () => ({ done: 0, total: 0 }), 30],
])('polling ends %s', async (_, counts, checks) => {
  const bulk = await startedPreview(counts)
  await wait(33)
  expect([asked('checkpreviewcount').length, bulk.polled]).toEqual([checks, undefined])
})

test('a second start replaces the polling of the first, and it ends with the screen', async () => {
  const bulk = await startedPreview(() => ({ done: 45, total: 90 }))
  await bulk.startPreview()
  await wait(1)
  expect(bulk.percentage).toBe(50)
  bulk.end()
  await wait(2)
  expect(asked('checkpreviewcount')).toHaveLength(1)
})

test('a refused start is told and not polled', async () => {
  await startedPreview(() => ({}), { status: 'error', message: 'No cycle' })
  await wait(1)
  expect([told(), asked('checkpreviewcount')]).toEqual([['error: No cycle'], []])
})

test('previews are deleted once confirmed, for the chosen units only', async () => {
  const bulk = await startedPreview(() => ({ done: 0, total: 0 }))
  for (const answer of [undefined, {}]) {
    void bulk.deletePreview()
    await answerDialog(answer)
  }
  expect(asked('deletepreview').map(({ query }) => query.unit_like)).toEqual(['B'])
})
