import { refusal, success } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { openBoard } from '@/admin/testing/openBoard'
import type { Series } from '@/common/charts/seriesOption'
import { today } from '@/common/format/dates'
import { demo } from '@/common/testing/harness'
import { ItemTransactions } from './ItemTransactions'
import { ProcurementWidgets } from './ProcurementWidgets'
import { UpkeepWidgets } from './UpkeepWidgets'

const REPORT = 'GET ppm/v3/itemtransactionreport'

const getSeriesValues = (chart?: Record<string, unknown>) =>
  (chart?.series as Series[]).map(({ points }) => points.map(({ value }) => value).join())

test('the report covers the first warehouse and the whole month, and exporting it keeps the shown data', async () => {
  const { host, chart } = await openBoard()
  const report = host.getWidgets(ItemTransactions)
  demo.setReply(REPORT, { ...success([{ name: 'Tape', s: { RECEIVE: '2' } }]), metadata: { summary: { ISSUE: 3 } } })
  Object.assign(report.kpiItemTxnReportInput, { month: '2', year: '2024', category: '7' })
  await report.kpiItemTxnReport()
  const warehouse = demo.site.graph.findAll('WAREHOUSE')[0]!.uuid
  expect(demo.getRequests(REPORT)[0]!.query).toMatchObject({
    warehouse,
    from: '2024-02-01',
    to: '2024-02-29',
    categories: ['7'],
  })
  expect(chart('kpiItemTxnReportSummary')?.slices).toMatchObject([3, 0, 0, 0, 0, 0].map((value) => ({ value })))
  expect(getSeriesValues(chart('kpiItemTxnReportItems')).join()).toBe('0,2,0,0,0,0')

  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  await report.kpiItemTxnReport('export')
  expect(open.mock.calls[0]![0]).toMatch(/view=export.*api-token=/)
  expect([demo.getRequests(REPORT).length, report.kpiItemTxnReportData?.d.length]).toEqual([1, 1])
})

test('no report is requested for a site without a warehouse', async () => {
  demo.setReply('GET ppm/v3/warehouse/societyId', success([]))
  await (await openBoard()).host.getWidgets(ItemTransactions).kpiItemTxnReport()
  expect(demo.getRequests(REPORT)).toEqual([])
})

test.each([
  [30, '50', [20, 60, 40, 100]],
  ['80', 50, [0, 100, 0, 62.5]],
  [0, null, [0, 0, 0, 0]],
])('the figures are correct for a stock of %s and a reorder level of %s', async (Stock, level, figures) => {
  const { host, chart } = await openBoard()
  const procurement = host.getWidgets(ProcurementWidgets)
  const items = [{ Name: 'Tape', stock: { Stock, 'Reorder Level': level } }]
  demo.setReply('GET ppm/v3/inventorysummary', success({ items, category_available: [{ category: 'Tools' }] }))
  await procurement.procurementChart(undefined, 'category')
  const { req_reorder, available_per, req_reorder_per, reorder_per } = procurement.invItem!.stock!
  expect([req_reorder, available_per, req_reorder_per, reorder_per]).toEqual(figures)
  expect(chart('procurement__chart')?.labels).toEqual(['Tape'])
})

test('the uptime chart starts with all assets, and finds each asset by its key in every period', async () => {
  const { host, chart } = await openBoard()
  const upkeep = host.getWidgets(UpkeepWidgets)
  const createFigures = (uptime_per: number | string) => ({ asset_name: 'Lift', uptime_per })
  const periods = {
    one: { a: createFigures(100), b: createFigures('100'), c: createFigures(99) },
    two: { new: createFigures(0), c: createFigures(50), a: createFigures(100) },
    three: {},
  }
  demo.setReply('GET ppm/v3/equipmentstatus', success(periods))
  const requestStatus = () =>
    upkeep.criticalEquipmentStatus(
      'custom',
      { startdate: '2024-03-05', lastdate: '2024-03-07' },
      { type: 'ASSET', uuid: 'u' },
    )
  await requestStatus()
  const chartProps = chart('critical_equipment_chart')
  expect(chartProps?.title).toBe("Uptime % Tracking of All: 'All'  from 5 March 2024 to 7 March 2024")
  expect(getSeriesValues(chartProps)).toEqual(['100,100,', '100,,', '99,50,', '99.7,75,'])
  await requestStatus()
  expect(demo.getRequests('GET ppm/v3/equipmentstatus').map(({ query }) => query.asset_uuid)).toEqual([undefined, 'u'])
})

test('if no generator is specified, the first one is loaded, and the list of generators is kept', async () => {
  const upkeep = (await openBoard()).host.getWidgets(UpkeepWidgets)
  const { _ID } = demo.site.graph.getByName('ASSET', 'Diesel generator')
  await upkeep.dgUsageStatus('month', 1)
  expect(upkeep.dgUsageAsset).toBe(String(_ID))
  expect(upkeep.dg_usage).toMatchObject({ asset_list: [{ _ID }], asset_efficiency: expect.any(Object) })

  demo.setReply('GET ppm/v3/dgefficiencystock', refusal('No.'))
  await expect(upkeep.dgUsageStatus('week', 7, _ID)).rejects.toThrow('No.')
  expect(upkeep.dg_usage).toEqual({})
})

test('checklists are requested up to today, and the chart shows the completed and the pending tasks', async () => {
  const { host, chart } = await openBoard()
  const order = {
    'Sequence No': 'WO-1',
    Name: 'Pump',
    Type: 'PLANNED',
    _completed: '3',
    _total: 4,
    _completed_percent: 75,
  }
  demo.setReply('GET ppm/v3/workordercompletion', success([order]))
  const upkeep = host.getWidgets(UpkeepWidgets)
  await upkeep.checklistCompletion('custom')
  expect(demo.requests.at(-1)!.query.date).toBe(today())
  expect(chart('checklist_completion_chart')).toMatchObject({
    labels: ['WO-1 | Pump (PLANNED) '],
    series: [{ points: [{ value: 3 }] }, { points: [{ value: 1, note: '75% (3/4)' }] }],
  })
  upkeep.date.startdate = '' // A cleared date input has this value.
  await expect(upkeep.checklistCompletion('custom')).rejects.toThrow('Please enter the dates.')
  expect(upkeep.checklist_completion_chart).toHaveLength(1)
})
