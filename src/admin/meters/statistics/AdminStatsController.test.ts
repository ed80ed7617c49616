import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo } from '@/common/testing/harness'
import { AdminStatsController } from './AdminStatsController'
import {
  createAmountSlices,
  createConsumptionChart,
  createSocietyConsumptionChart,
  createPaymentStatusSlices,
} from './charts'

const getValues = (points: readonly { value: number }[]) => points.map(({ value }) => value)

test("the pie charts count a month's units by how much of the bill they have paid", async () => {
  const stats = await openScreen(AdminStatsController)
  const detail = [
    { total: '100.10', payment: 100.1 },
    { total: 100, payment: '40' },
    { total: 100 },
    { total: 100, payment: 120 },
    { total: null, payment: null },
  ]
  demo.setReply('GET main/reportDetail/202503/B/B-101', { detail })
  stats.chosenUnits = { unit: 'B-101' }
  await stats.searchItems('YearMonth', ['2025-03'])
  expect(getValues(createAmountSlices(stats.unitBills.rows))).toEqual([260.1, 140])
  expect(getValues(createPaymentStatusSlices(stats.unitBills.rows))).toEqual([2, 1, 1])
})

test('charts scale their values and leave out rows without a month', () => {
  const society = createSocietyConsumptionChart([{ readingMonth: 202501, gridUnit: '12340' }, { gridUnit: 5 }])
  expect([society.labels, ...society.series.map(({ points }) => getValues(points))]).toEqual([['Jan'], [12.34], [0]])

  const readings = { grid_reading_prev: 10, grid_reading_curr: '25.5', dg_reading_prev: 1, dg_reading_curr: 3 }
  const own = createConsumptionChart([
    { billing_month: 202501, ...readings },
    { billing_month: 202502, grid_reading_curr: 90 },
  ])
  expect(getValues(own.series[0]!.points)).toEqual([17.5, 0])
})
