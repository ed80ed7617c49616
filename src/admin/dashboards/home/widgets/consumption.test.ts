import { success } from '@demo/core/route'
import { times } from '@demo/core/sampleHelpers'
import { afterEach, expect, test, vi } from 'vitest'
import { openBoard } from '@/admin/testing/openBoard'
import type { Series } from '@/common/charts/seriesOption'
import { demo, waitUntilSettled } from '@/common/testing/harness'
import { AmmoniaWidgets } from './AmmoniaWidgets'
import { ConsumptionWidgets } from './ConsumptionWidgets'

const [POWER, WATER] = ['GET iot/iot1/v1/readings', 'GET iot/iot1/v1/waterreadings']

async function openConsumptionBoard() {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 0, 31, 12) })
  const opened = await openBoard()
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: Date.now() })
  return { ...opened, widgets: opened.host.getWidgets(ConsumptionWidgets) }
}

async function waitSeconds(seconds: number) {
  for (let second = 0; second < seconds; second++)
    await waitUntilSettled().then(() => vi.advanceTimersByTimeAsync(1000))
  await waitUntilSettled()
}

afterEach(() => void vi.useRealTimers())

test('in January, December means that of last year, and the entries are merged and sorted by day', async () => {
  const { widgets, chart } = await openConsumptionBoard()
  const compared = ['10', 2, 1].map((at) => ({ 'Start Time': at, _min: '1', _max: 3, _avg: 2 }))
  const actual = [10, '1', 7].map((at) => ({ 'Start Time': at, _sum: `${at}0` }))
  demo.setReply(POWER, ({ query }) =>
    success({ efficiency: query._group_by_agg.startsWith('sum') ? actual : compared }),
  )
  widgets.electricityUsageInput.type = 'Dg'
  await widgets.electricityConsumptionChart()

  expect(
    demo.getRequests(POWER).map(({ query }) => [query._group_by_agg, new Date(+query.from).toISOString()]),
  ).toEqual([
    ['min:Dg Total Unit,max:Dg Total Unit,avg:Dg Total Unit', '2024-01-01T00:00:01.000Z'],
    ['sum:Dg Total Unit', '2023-12-01T00:00:01.000Z'],
  ])
  const { title, labels, series } = chart('electricity__consumption__chart')!
  expect([title, labels]).toEqual([
    'MONTH (Dec) Wise Comparision Data Between (01 Jan 2024 - 31 Jan 2024)',
    ['1', '2', '10'],
  ])
  const values = (series as Series[]).map(({ points }) => points.map(({ value }) => value).join())
  expect([values, widgets.electricity__consumption_data]).toEqual([['10,,100', '3,3,3', '2,2,2', '1,1,1'], true])
})

test('a comparison without figures is requested three more times, but only for the latest call', async () => {
  const { widgets, chart } = await openConsumptionBoard()
  demo.setReply(WATER, success())
  const first = widgets.waterConsumptionChart()
  await waitUntilSettled()
  const second = widgets.waterConsumptionChart()
  await waitUntilSettled()
  widgets.waterUsageInput.actual = { type: 'DATE', val: '2024-01-05' }
  await waitSeconds(6)
  await Promise.all([first, second])
  expect(demo.getRequests(WATER).map(({ query }) => query._group_by.slice(-2))).toEqual(['dd', 'dd', 'HH', 'HH', 'HH'])
  expect([chart('water__consumption__chart')?.labels, widgets.water__consumption_loading]).toEqual([[], false])
})

test('the replay adds one minute every ten seconds, and stops after its last minute or when the home is closed', async () => {
  const { host, board, chart } = await openConsumptionBoard()
  const shown = () => (chart('ammonia_footfall')?.labels as string[]).length
  const { ammoniaFootfall } = host.getWidgets(AmmoniaWidgets)
  demo.setReply('GET ppm/v3/footfallammonia', success(times(42, (key) => ({ key, footfall: 1, ammonia: 2 }))))
  await ammoniaFootfall()
  await ammoniaFootfall()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(shown()).toBe(41)
  await vi.advanceTimersByTimeAsync(10_000)
  expect([shown(), vi.getTimerCount()]).toEqual([42, 0])

  await ammoniaFootfall()
  board.end()
  expect([shown(), vi.getTimerCount()]).toEqual([40, 0])
})
