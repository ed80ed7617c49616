import { expect, test } from 'vitest'
import { formatServerTime } from '@/common/format/dates'
import { getCellText } from './Column'
import { createColumnsFromRows } from './columnsFromRows'

test.each([
  [['6621.93', null, '-19323.88'], ['6,621.93', '', '-19,323.88'], true],
  [['6621.93', 'none'], ['6621.93', 'none'], false],
  [[9, 12], ['9', '12'], true],
  [['9800000102'], ['9800000102'], false],
  [['2026-12-01', ''], ['01-Dec-2026', ''], false],
  [['2026-12-01 18:30:00'], [formatServerTime('2026-12-01 18:30:00')], false],
  [[{ unit: 'A-101', since: '2026-12-01' }], ['A-101, 01-Dec-2026'], false],
])('a field that holds %j is shown as %j', (values, texts, numeric) => {
  const rows = values.map((value) => ({ due_on: value }))
  const [column] = createColumnsFromRows<object>(rows)
  expect([column!.label, rows.map((row) => getCellText(column!, row)), column!.numeric]).toEqual([
    'Due On',
    texts,
    numeric,
  ])
})
