import { expect, test, vi } from 'vitest'
import { signIn } from '@/common/testing/harness'
import { amountColumn } from './amountColumn'
import type { Column } from './Column'
import { getFileRows, createPrintout } from './exportList'
import { describeMissingRows, type ServerPages } from './paging'
import { Table } from './Table'
import { createTotalsRow } from './totals'

const rows = [
  { unit: 'A-1', due: '1,200.10', litres: 0.1 },
  { unit: 'A-2', due: '-900.3', litres: 0.2 },
  { unit: 'A-3', due: null, litres: 0 },
  { unit: 'A-4', due: '999', litres: 0 },
]
type Row = (typeof rows)[number]
const unit: Column<Row> = { key: 'unit', label: 'Unit' }
const columns: Column<Row>[] = [
  unit,
  amountColumn('due', 'Due', undefined, { total: true }),
  amountColumn('used', 'Used', (row) => row.litres, { total: true, decimals: 3 }),
]
const list = { title: 'Dues', columns, rows, totals: createTotalsRow(columns, rows, false), headingLines: ['March'] }
const limits = { filter: 'A-', missingRowsText: 'Only 4 of 9 rows are loaded.' }

test('an exported file has amounts without commas, the totals, and lines about the filter and missing rows', () => {
  expect(getFileRows({ ...list, ...limits })).toEqual([
    ['March'],
    ['Unit', 'Due', 'Used'],
    ['A-1', '1200.10', '0.100'],
    ['A-2', '-900.30', '0.200'],
    ['A-3', '', '0.000'],
    ['A-4', '999.00', '0.000'],
    ['Total of 4 row(s)', '1298.80', '0.300'],
    ['Filter: A-'],
    [limits.missingRowsText],
  ])
})

test('a print names the site, the date and the search, and shows amounts as the screen does', () => {
  const { society_name } = signIn('admin')
  vi.useFakeTimers({ now: new Date(2025, 2, 9, 14, 5) })
  const paper = createPrintout({ ...list, ...limits, searchDescription: 'Tower: <A>' })
  const texts = (selector: string) => [...paper.querySelectorAll(selector)].map(({ textContent }) => textContent)
  expect(texts('header p')).toEqual([
    `${society_name} · 09-Mar-2025 14:05`,
    'March',
    'Tower: <A>',
    'Filter: A-',
    limits.missingRowsText,
  ])
  expect(texts('.totals .amount')).toEqual(['1,298.80', '0.300'])

  const [first, due, used] = columns as [Column<Row>, Column<Row>, Column<Row>]
  const part = createPrintout({ ...list, columns: [first, { ...due, printed: false }, used] })
  expect([...part.querySelectorAll('.totals td')].map(({ textContent }) => textContent)).toEqual([
    'Total of 4 row(s)',
    '0.300',
  ])
})

test('a total from the service is not called partial, and the first column can also have a total', () => {
  expect(createTotalsRow([unit, { key: 'due', label: 'Due', total: '9,000.00' }], rows, false)).toEqual([
    'Total',
    '9,000.00',
  ])
  expect(createTotalsRow([{ key: 'due', label: 'Due', total: true }], rows, true)).toEqual(['Total: 1,298.80'])
  expect(createTotalsRow([unit], rows, true)).toBeUndefined()
})

test('amounts are sorted as numbers, by the latest columns of the list', () => {
  const table = new Table(() => rows)
  table.setShownColumns([unit, amountColumn('due', 'Due', () => 0), columns[2]!])
  table.setShownColumns(columns)
  table.sortBy('due')
  expect(table.rows.map(({ unit }) => unit)).toEqual(['A-2', 'A-3', 'A-4', 'A-1'])
})

test.each([
  [{ page: 1, hasMore: true, count: 9 }, 'Only 4 of 9 rows are loaded.'],
  [{ page: 3, hasMore: false, count: 24 }, 'Only 4 of 24 rows are loaded.'],
  [{ page: 1, hasMore: true }, 'Only 4 rows are loaded. There may be more.'],
  [{ page: 3, hasMore: false, isAppending: true }, ''],
  [{ page: 1, hasMore: false, count: 4 }, ''],
])('pages at %j say %j', (state, said) => {
  expect(describeMissingRows({ rows, ...state } as ServerPages<Row>)).toBe(said)
})
