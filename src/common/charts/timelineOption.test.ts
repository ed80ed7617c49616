import { expect, test } from 'vitest'
import { separateOverlappingSpans } from './timelineOption'
import { createTooltip } from './tooltip'

test('overlapping spans of a row get separate lanes, and a span without an end date is left out', () => {
  const spans = [
    ['Lift', 'renewed', '2025-01-01', '2025-12-31'],
    ['Pump', 'pump', '2024-01-01', '2024-12-31'],
    ['Lift', 'first', '2024-01-01', '2024-12-31'],
    ['Lift', 'ropes', '2024-06-01', '2025-06-01'],
    ['Gate', 'open-ended', '2024-06-01', ''],
  ].map(([row = '', label = '', from, to]) => ({ row, label, from, to }))
  expect(separateOverlappingSpans(spans).map(({ row, spans }) => [row, ...spans.map(({ label }) => label)])).toEqual([
    ['Lift', 'first', 'renewed'],
    ['Lift', 'ropes'],
    ['Pump', 'pump'],
  ])
})

test('a tooltip shows markup in names as text', () => {
  const tip = createTooltip({ heading: '<img>', rows: [['<img>']] })
  expect([tip.querySelector('img'), tip.textContent]).toEqual([null, '<img><img>'])
})
