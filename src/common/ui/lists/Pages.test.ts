import { refusal, success } from '@demo/core/route'
import { times } from '@demo/core/sampleHelpers'
import { expect, test } from 'vitest'
import { LANG } from '@/common/language/texts'
import { Pages } from './Pages'

const ROWS = Array.from({ length: 45 }, (_, at) => at)
const getPageRows = (page: number) => ROWS.slice((page - 1) * 20, page * 20)

test.each<[unknown, string | undefined]>([
  [refusal('Session expired'), 'Session expired'],
  [{ status: 'warning', message: 'Locked' }, 'Locked'],
  [success({ id: 1 }, 'Fetched'), LANG.COULD_NOT_LOAD],
  [success('text'), LANG.COULD_NOT_LOAD],
  [{}, LANG.COULD_NOT_LOAD],
  [success(null), undefined],
  [{ count: 0 }, undefined],
  [refusal('No Record found !'), undefined],
])('the reply %j fails for the reason %s', async (reply, reason) => {
  const pages = new Pages(async () => reply)
  await pages.search()
  expect([pages.rows, pages.reason]).toEqual([[], reason])
})

test.each<[string, (page: number) => unknown]>([
  ['stated', (page) => ({ data: getPageRows(page), metadata: { per_page: '20' } })],
  ['shown by the count', (page) => ({ data: getPageRows(page), totalCount: '45' })],
])('all rows are loaded even if the pages are smaller than requested, and their size is %s', async (_, reply) => {
  const pages = new Pages((_, page) => Promise.resolve(reply(page)), { size: 50, append: true })
  await pages.search()
  while (pages.hasMore) await pages.showMore()
  expect([pages.rows, pages.size]).toEqual([ROWS, 20])

  await pages.search()
  expect(await pages.loadAll()).toEqual(ROWS)
})

test('if one page fails, no rows are replaced, and the next try loads all pages', async () => {
  let isDown = true
  const pages = new Pages(async (_, page) =>
    page === 3 && isDown ? refusal('Busy') : { data: getPageRows(page), total: 45 },
  )
  await pages.search()
  expect([await pages.loadAll(), pages.rows, pages.reason]).toEqual([undefined, getPageRows(1), 'Busy'])
  isDown = false
  await pages.showMore()
  expect([pages.rows, pages.hasMore, pages.failed]).toEqual([ROWS, false, false])
})

test('a service that ignores the page number is not asked for ever', async () => {
  const pages = new Pages(async () => ROWS)
  await pages.search()
  expect(await pages.loadAll()).toEqual(ROWS)
})

test('a reload goes back one page if the last page has become empty', async () => {
  const rows = ROWS.slice(0, 21)
  const load = async (_: void, page: number) => ({ data: rows.slice((page - 1) * 20, page * 20), count: rows.length })
  const pages = new Pages(load, { size: 20 })
  await pages.search()
  await pages.showMore()
  rows.pop()
  await pages.reload()
  expect([pages.page, pages.rows.length, pages.hasMore]).toEqual([1, 20, false])
})

test('a count of 0 with a later page does not hide the remaining pages', async () => {
  const pages = new Pages(async (_, page) => ({ data: getPageRows(page), count: page === 1 ? 45 : 0 }), { size: 20 })
  await pages.search()
  await pages.showMore()
  expect([pages.count, pages.hasMore]).toEqual([45, true])
})

test('after `loadAll`, the current version of a row is found, although the service has only one page', async () => {
  const rows = times(30, (id) => ({ id }))
  const load = async (_: void, page: number, size: number) => ({
    data: page === 1 ? rows.slice(0, size) : [],
    count: 30,
  })
  const pages = new Pages<{ id: number }>(load)
  await pages.search()
  await pages.loadAll()
  expect(await pages.loadCurrentVersion(pages.rows[25]!)).toEqual({ id: 25 })
})

test('the current version of a row is found even if the row has moved to another page, and a missing row is an error', async () => {
  const rows = times(30, (id) => ({ id, status: 'Open' }))
  const pages = new Pages(async (_, page) => ({ data: rows.slice((page - 1) * 10, page * 10), count: rows.length }))
  await pages.search()
  const row = { ...pages.rows[9]! }
  rows[9] = { id: 9, status: 'Closed' }
  rows.unshift({ id: 31, status: 'Open' })
  expect(await pages.loadCurrentVersion(pages.rows[9]!)).toEqual({ id: 9, status: 'Closed' })

  rows.splice(10, 1)
  await expect(pages.loadCurrentVersion(row)).rejects.toThrow(LANG.RECORD_HAS_GONE)
})
