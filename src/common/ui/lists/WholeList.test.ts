import { expect, test, vi } from 'vitest'
import { startController } from '@/common/testing/harness'
import { WholeList } from './WholeList'

test('shows a part of a long list, searches all of it, and keeps the rows after a failed reload', async () => {
  const data = Array.from({ length: 70 }, (_, n) => ({ Name: `Pump ${n}` }))
  const load = vi.fn().mockResolvedValue({ status: 'success', data })
  const list = await startController(new WholeList(load))
  expect([list.rows.length, list.hasMore]).toEqual([50, true])

  list.search = 'pump 69'
  expect([list.rows, list.hasMore]).toEqual([[{ Name: 'Pump 69' }], false])

  list.search = ''
  load.mockResolvedValueOnce({ status: 'error' })
  await list.reload()
  expect([list.rows.length, list.hasMore, list.failed]).toEqual([50, true, true])
  // "Try again" loads the list, and the next press shows more rows.
  await list.showMore()
  expect([list.rows.length, list.hasMore, list.failed]).toEqual([50, true, false])
  await list.showMore()
  expect([list.rows.length, list.hasMore]).toEqual([70, false])
})
