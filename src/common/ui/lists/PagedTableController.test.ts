import { expect, test, vi } from 'vitest'
import { DataService } from '@/common/http/DataService'
import { demo, waitUntilSettled, startController } from '@/common/testing/harness'
import { PagedTableController, type PagedTableOptions } from './PagedTableController'

const filters = { status: { type: 'text', label: 'Status', initialValue: 'failed' } } as const
type Options = PagedTableOptions<{ id: number }, typeof filters>

function openLog(options: Partial<Options> = {}) {
  const load: Options['load'] = ({ status, units }, page) => DataService.getRequest('log', { status, ...units, page })
  return startController(new PagedTableController({ heading: 'Log', columns: [], filters, size: 2, load, ...options }))
}

const getRequestedPages = () => demo.requests.map(({ query }) => [query.status, query.unit, query.page])

test('quick changes of filters cause one search from the first page, and a successful action reloads the page', async () => {
  demo.setReply('GET main/log', { objects: [{ id: 1 }, { id: 2 }], count: 6 })
  const run = vi.fn(async ({ id }) => id === 2)
  const log = await openLog({ action: { label: 'Repeat', run } })
  await log.pages.goToPage(2)
  await log.runAction({ id: 1 })
  await Promise.all([log.runAction({ id: 2 }), log.runAction({ id: 2 })])
  expect(run).toHaveBeenCalledTimes(2)

  vi.useFakeTimers()
  log.changeSearch({ status: 'done' })
  log.changeSearch({ units: { unit: 'A-101' } })
  await vi.runAllTimersAsync()
  await waitUntilSettled()
  expect(getRequestedPages()).toEqual([
    ['failed', undefined, '1'],
    ['failed', undefined, '2'],
    ['failed', undefined, '2'],
    ['done', 'A-101', '1'],
  ])
})

test('a list that the service sends as a whole is divided into pages here, and has no further pages to load', async () => {
  demo.setReply('GET main/log', () => Array.from({ length: 15 }, (_, id) => ({ id })))
  const { pages, table } = await openLog({ isLoadedWhole: true })
  expect([table?.pageCount, pages.hasMore]).toEqual([8, false])
})
