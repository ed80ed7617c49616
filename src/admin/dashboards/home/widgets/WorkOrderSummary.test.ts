import { success } from '@demo/core/route'
import { afterEach, expect, test, vi } from 'vitest'
import { openBoard } from '@/admin/testing/openBoard'
import { demo, getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { getCellText } from '@/common/ui/lists/Column'
import type { PagedTableOptions } from '@/common/ui/lists/PagedTableController'
import { WorkOrderSummary } from './WorkOrderSummary'

const SUMMARY = 'GET ppm/v3/workordertypesummarydates'
const LIST = 'GET ppm/v3/workorderlistbetweendates'

async function openWidgets() {
  const { host, chart } = await openBoard()
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 2, 31, 12) })
  return { widgets: host.getWidgets(WorkOrderSummary), chart: () => chart('kpiWorkordersSummary7Column') }
}

afterEach(() => void vi.useRealTimers())

test.each<[count: number | string | undefined, unit: string | undefined, from: string]>([
  [undefined, undefined, '2024-02-29'],
  [3, undefined, '2024-02-29'],
  [0, 'days', '2024-02-29'],
  ['2', 'weeks', '2024-03-17'],
  [1, 'y', '2023-03-31'],
])('a period of %s %s begins on %s', async (count, unit, from) => {
  await (await openWidgets()).widgets.kpiWorkordersSummary7(count, unit)
  expect(demo.getRequests(SUMMARY)[0]!.query).toMatchObject({ from, to: '2024-03-31' })
})

test('the days are shown as lines or columns, and a reply in an unexpected format throws an error', async () => {
  const { widgets, chart } = await openWidgets()
  demo.setReply(SUMMARY, success({ summary: { total: 3 }, data: [{ DT: '2024-03-05', PR: '1', PV: 2, R: null }] }))
  await widgets.kpiWorkordersSummary7()
  const series = [1, 2, 0].map((value) => ({ points: [{ value }] }))
  expect(chart()).toMatchObject({ kind: 'lines', labels: ['5 Mar'], series })

  widgets.kpi7type = 'column'
  await widgets.kpiWorkordersSummary7()
  demo.setReply(SUMMARY, success({}))
  await expect(widgets.kpiWorkordersSummary7()).rejects.toThrow()
  expect([chart()?.kind, widgets.kpi7loading]).toEqual(['columns', false])
})

test("the list is requested for the summary's period, and no dialog opens for an empty list", async () => {
  const { widgets } = await openWidgets()
  await widgets.kpiWorkordersSummary7(7, 'days')
  const row = { Nm: 'Pump', Ast: null, St: 'OPEN', As: '', Cr: '2024-03-29 20:00:00' }
  demo.setReply(LIST, success([row]))
  await widgets.kpiAssetBreakdown7GetData('reactive')
  const { columns } = getTopmostDialogProps()!.options as PagedTableOptions<object>
  expect(columns.map((column) => getCellText(column, row))).toEqual(['Pump', '-', '-', 'OPEN', '-', '30-Mar-2024'])

  demo.setReply(LIST, success())
  await widgets.kpiAssetBreakdown7GetData()
  expect(demo.getRequests(LIST).map(({ query }) => [query.from, query.criteria])).toEqual([
    ['2024-03-24', 'reactive=true'],
    ['2024-03-24', undefined],
  ])
  expect(getShownMessages()).toEqual(['info: No data found'])
})
