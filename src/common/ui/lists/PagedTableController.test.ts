import { expect, test, vi } from 'vitest'
import { DataService } from '@/common/http/DataService'
import { demo, waitUntilSettled, started } from '@/common/testing/harness'
import { PagedTableController, type PagedTableOptions } from './PagedTableController'

const filters = { status: { type: 'text', label: 'Status', initialValue: 'failed' } } as const
type Options = PagedTableOptions<{ id: number }, typeof filters>

function openLog(options: Partial<Options> = {}) {
  const load: Options['load'] = ({ status, units }, page) => DataService.getRequest('log', { status, ...units, page })
  return started(new PagedTableController({ heading: 'Log', columns: [], filters, size: 2, load, ...options }))
}

const asked = () => demo.requests.map(({ query }) => [query.status, query.unit, query.page])

test('changed filters search once, from the first page; an action that did something reads the page again', async () => {
  demo.on('GET main/log', { objects: [{ id: 1 }, { id: 2 }], count: 6 })
  const run = vi.fn(async ({ id }) => id === 2)
  const log = await openLog({ action: { label: 'Repeat', run } })
  await log.pages.goTo(2)
  await log.act({ id: 1 })
  await Promise.all([log.act({ id: 2 }), log.act({ id: 2 })])
  expect(run).toHaveBeenCalledTimes(2)

  vi.useFakeTimers()
  log.change({ status: 'done' })
  log.change({ units: { unit: 'A-101' } })
  await vi.runAllTimersAsync()
  await waitUntilSettled()
  expect(asked()).toEqual([
    ['failed', undefined, '1'],
    ['failed', undefined, '2'],
    ['failed', undefined, '2'],
    ['done', 'A-101', '1'],
  ])
})

test('a list that comes whole is cut into pages here, and promises no more', async () => {
  demo.on('GET main/log', () => Array.from({ length: 15 }, (_, id) => ({ id })))
  const { pages, table } = await openLog({ isLoadedWhole: true })
  expect([table?.pageCount, pages.hasMore]).toEqual([8, false])
})
