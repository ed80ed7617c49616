import { NO_REPLY } from '@demo/createDemoSite'
import { times } from '@demo/core/sampleHelpers'
import { expect, test } from 'vitest'
import { ref } from 'vue'
import { DataService } from '@/common/http/DataService'
import { demo, expectLogged } from '@/common/testing/harness'
import { Pages } from './Pages'
import { createPaging } from './paging'
import { Table } from './Table'

const createBills = (count: number) => times(count, (n) => ({ id: n + 1, unit: `A-${n + 1}`, plan: n % 2 }))
type Bill = ReturnType<typeof createBills>[number]
const getIds = ({ rows }: Table<Bill>) => rows.map(({ id }) => id)

test('pages follow the list as it is replaced, and never lie beyond its end', () => {
  const list = ref(createBills(25))
  const table = new Table(() => list.value)
  table.goToPage(3)
  expect(getIds(table)).toEqual([21, 22, 23, 24, 25])

  list.value = createBills(12)
  expect(getIds(table)).toEqual([11, 12])
  table.pageSize = Infinity
  expect(table.rows).toHaveLength(12)
})

test('the filter finds what the columns show, and puts all of it on one page', () => {
  const table = new Table(() => createBills(25))
  table.setShownColumns([{ key: 'plan', label: 'Plan', text: ({ plan }) => (plan ? 'Power' : 'Water') }])
  table.goToPage(2)
  table.setFilter('water')
  expect(table.rows).toHaveLength(13)
  table.setFilter('A-1')
  expect(table.rows).toEqual([])
  table.setShownColumns([{ key: 'due', label: 'Due', text: () => '1,281.84' }])
  for (const typed of ['1,', '1,2', '1281.84']) {
    table.setFilter(typed)
    expect(table.rows).toHaveLength(25)
  }
  table.setFilter('')
  expect([table.page, table.pageCount]).toEqual([1, 3])
})

test('a ticked row no longer counts when a filter hides it or the list is replaced', () => {
  const list = ref(createBills(5))
  const table = new Table(() => list.value)
  table.picked = [table.rows[3]!, table.rows[0]!]
  expect(table.picked.map(({ id }) => id)).toEqual([4, 1])
  table.setFilter('A-1')
  expect(table.picked.map(({ id }) => id)).toEqual([1])
  list.value = createBills(5)
  expect(table.picked).toEqual([])
})

test.each([
  [
    ['A-10', 'a-9', null, 'B-1'],
    [null, 'a-9', 'A-10', 'B-1'],
  ],
  [
    ['10.25', '-3', '10.5', 9],
    ['-3', 9, '10.25', '10.5'],
  ],
])('%j sorts as a person would, and the list itself keeps its order', (values, sorted) => {
  const list = values.map((value) => ({ value }))
  const table = new Table(() => list)
  table.sortBy('value')
  expect(table.rows.map(({ value }) => value)).toEqual(sorted)
  table.sortBy('value')
  expect(table.rows.map(({ value }) => value)).toEqual(sorted.toReversed())
  expect(list.map(({ value }) => value)).toEqual(values)
})

test('the rows of a group are together, and sorted inside the group', () => {
  expect(getIds(new Table(() => createBills(5), { groupBy: 'plan', sort: { key: 'id', descending: true } }))).toEqual([
    5, 3, 1, 4, 2,
  ])
})

test("the pager goes through the table's pages and then loads the service's next page", async () => {
  demo.setReply('GET main/bills', ({ query }) => ({
    objects: createBills(7).splice((Number(query.page) - 1) * 4, 4),
    count: 7,
  }))
  const pages = new Pages<Bill>((_, page) => DataService.getRequest('bills', { page }), { size: 4 })
  const table = new Table(() => pages.rows, { pageSize: 2 })
  const step = async (by: 1 | -1) => {
    await createPaging(table, pages).goToNeighbourPage(by)
    return getIds(table)
  }
  await pages.search()

  expect([await step(1), await step(1), await step(1)]).toEqual([[3, 4], [5, 6], [7]])
  expect(createPaging(table, pages)).toMatchObject({ from: 7, to: 7, count: 7, hasNext: false })
  expect([await step(-1), await step(-1)]).toEqual([
    [5, 6],
    [3, 4],
  ])

  expectLogged(/unreachable/)
  demo.setReply('GET main/bills', NO_REPLY)
  expect(await step(1)).toEqual([3, 4])
})
