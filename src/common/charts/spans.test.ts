import { expect, test } from 'vitest'
import { lanesOf } from './spans'
import { tipElement } from './tip'

test('spans that overlap get a lane each, in their row, and one without a date gets none', () => {
  const spans = [
    ['Lift', 'renewed', '2025-01-01', '2025-12-31'],
    ['Pump', 'pump', '2024-01-01', '2024-12-31'],
    ['Lift', 'first', '2024-01-01', '2024-12-31'],
    ['Lift', 'ropes', '2024-06-01', '2025-06-01'],
    ['Gate', 'open-ended', '2024-06-01', ''],
  ].map(([row = '', label = '', from, to]) => ({ row, label, from, to }))
  expect(lanesOf(spans).map(({ row, spans }) => [row, ...spans.map(({ label }) => label)])).toEqual([
    ['Lift', 'first', 'renewed'],
    ['Lift', 'ropes'],
    ['Pump', 'pump'],
  ])
})

test("a tip's names are text", () => {
  const tip = tipElement({ heading: '<img>', rows: [['<img>']] })
  expect([tip.querySelector('img'), tip.textContent]).toEqual([null, '<img><img>'])
})
