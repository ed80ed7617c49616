import { expect, test } from 'vitest'
import { createSeriesChartOption } from './seriesOption'

test('a percent stack shows shares of 100 %, and an empty stack shows zeros', () => {
  const of = (...values: number[]) => ({ points: values.map((value) => ({ value })) })
  const { series } = createSeriesChartOption({
    kind: 'bars',
    stacked: 'percent',
    labels: ['a', 'b'],
    series: [of(3, 0), of(1, 0)],
  })
  expect(series.flatMap(({ data }) => data.map(({ value }) => value))).toEqual([75, 0, 25, 0])
  expect(series[0]!.tooltip?.valueFormatter(75, 0)).toBe('3 (75%)')
})
