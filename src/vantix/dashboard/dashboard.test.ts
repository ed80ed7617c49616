import { success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { demo } from '@/common/testing/harness'
import { signInOnSite } from '../api/testing/signInOnSite'
import { PeriodFigures, DATE_RANGE_GETTERS } from './PeriodFigures'
import { createAgeExpiryChart, createTaskTiles } from './summaryCharts'

test('tiles add up counts that are texts, and treat missing counts as 0', () => {
  const tiles = createTaskTiles({ all: { TOTAL: '30', ASSIGNED: '21', OPEN: '7', PENDING: '2' } })
  expect(tiles.map(({ value }) => value)).toEqual([0, 9, 9])
})

test('the first period of the age forecast is this month', () => {
  expect(createAgeExpiryChart({ forecast_exp: { Jan: 1, Mar: 4 } }).labels).toEqual(['This month', 'Till Mar'])
})

test.each([
  ['day', 1, '2028-02-01', '2028-02-01'],
  ['week', -1, '2028-01-24', '2028-01-30'],
  ['month', 1, '2028-02-01', '2028-02-29'],
] as const)('the %s with the offset %i, counted from Monday 31 January 2028', (period, step, start_date, end_date) => {
  expect(DATE_RANGE_GETTERS[period](step, new Date(2028, 0, 31))).toEqual({ start_date, end_date })
})

test('while one request is pending, no other is sent', async () => {
  signInOnSite('admin')
  demo.setReply('GET ppm/v1/society/12/assetreadings', success([{ id: 1 }]))
  const figures = new PeriodFigures()
  expect(await Promise.all([figures.loadAssetReadings(5), figures.loadTasksOfWeek()])).toEqual([[{ id: 1 }], undefined])
  expect(demo.requests.map(({ query }) => query)).toEqual([{ get_all: '1', asset_id: '5' }])
})
