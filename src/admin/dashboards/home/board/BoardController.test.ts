import { refusal, success } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { openBoard } from '@/admin/testing/openBoard'
import { evaluate } from '@/common/markup/evaluate'
import { parseExpression } from '@/common/markup/parseExpression'
import { Scope, type Trigger, type ScopeOptions } from '@/common/markup/Scope'
import { answerDialog, demo, expectLogged, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { dialogs } from '@/common/ui/dialogs/openDialog'
import { LookUps } from '../widgets/LookUps'
import { OperationTracker } from './OperationTracker'

const runMarkup = (source: string, scopeOptions: ScopeOptions, trigger: Trigger = 'press') =>
  evaluate(parseExpression(source), { scope: Scope.create(scopeOptions), trigger })

function getOfferedNames({ record, operations, controllers = [], baseController }: ScopeOptions): string[] {
  const widgetNames = controllers.flatMap((widget) => {
    const names = [widget, Object.getPrototypeOf(widget)].flatMap((owner) => Object.getOwnPropertyNames(owner))
    return [...new Set(names)].filter((name) => !(name in baseController!))
  })
  return [...Object.keys({ ...record, ...operations }), ...widgetNames]
}

test('markup cannot reach two different members by the same name', async () => {
  const names = getOfferedNames((await openBoard()).board.getScopeOptions())
  expect(names.filter((name, at) => names.indexOf(name) !== at)).toEqual([])
})

test('markup can access neither the members of the base class nor the record that is saved', async () => {
  const { board, home, host } = await openBoard()
  const scopeOptions = board.getScopeOptions()
  for (const source of ["drawChart('x', {})", "getReplyOrThrow('x')", 'end()'])
    expect(() => runMarkup(source, scopeOptions)).toThrow('no operation')
  expect(() => runMarkup(String.raw`parJson('{"a":"\\u005f_proto__"}')`, scopeOptions)).toThrow('refused')
  runMarkup("dashboardObj.id = 1; view0 = capital_letter(replaceDash('bill_type'))", scopeOptions)
  expect([home.dashboardViewer.dashboardObj?.id, host.markupVariables]).toEqual([58, { view0: 'Bill Type' }])
})

test('markup cannot change the address of a self-entry link, nor update a link that is not in the list', async () => {
  const link = { id: 4, redir_url: '/gate', active: 1 }
  demo.setReply('GET visitor/url/society/:site/link', success([link]))
  const tracker = new OperationTracker()
  const scopeOptions = { ...(await openBoard()).board.getScopeOptions(), wrapOperation: tracker.runAndTrackOperation }
  runMarkup(
    "link = _dash_links[0]; link.redir_url = 'https://elsewhere'; link.active = 0; updateLink(link)",
    scopeOptions,
  )
  expect(demo.getRequests('PUT visitor/url/society/:site/link')).toEqual([])
  await answerDialog({})
  runMarkup("updateLink({ id: 5, redir_url: 'https://elsewhere' })", scopeOptions)
  await waitUntilSettled()
  expect(demo.getRequests('PUT visitor/url/society/:site/link').map(({ body }) => body)).toEqual([
    { ...link, active: 0 },
  ])
  expect(tracker.failureReason).toBe('Not saved')
})

// If a chart got this record as a colour, the chart library would create the element that the record describes.
const DRAWING = "{ svgElement: { tag: 'image', attrs: { href: 'x', onerror: 'run()' } } }"

test.each([
  ['ppm_amc_timeline', `_amcTimelineInput.s_colors.ACTIVE = ${DRAWING}; amcApplianceChart()`],
  ['kpiItemTxnReportSummary', `kpiItemTxnReportInput.colors[0] = ${DRAWING}; kpiItemTxnReport()`],
  [
    'procurement__chart',
    `procurement_chart = { items: [{ Name: { textStyle: { color: ${DRAWING} } } }] }; procurementChartView(true)`,
  ],
])('markup cannot pass a record instead of a text to the chart %s', async (id, source) => {
  const { board, host } = await openBoard()
  runMarkup(source, board.getScopeOptions())
  await waitUntilSettled()
  expect(JSON.stringify(host.charts.get(id)!.props)).not.toContain('onerror')
})

test('a widget does not show markup a token that a reply contains', async () => {
  demo.setReply('GET patrol/getPatrolling', {
    ...success({}),
    metadata: { params: { 'api-token': 'secret', page: 1 } },
  })
  const scopeOptions = (await openBoard()).board.getScopeOptions()
  runMarkup('dash_func_vmsPatrol(0)', scopeOptions)
  await waitUntilSettled()
  expect(runMarkup('surveyList = [dash_output[0].metadata.params]; surveyChoices[0].text', scopeOptions)).toBe(
    '{"page":1}',
  )
})

test('a failure is shown in the component that made the call, and Try Again repeats this call', async () => {
  const { board } = await openBoard()
  const restoreReply = demo.setReply('GET ppm/v3/mtbf', refusal('Not today.'))
  const [failing, succeeding] = ['vantixMTBFKpi(3)', 'pmComplianceKpi(3)'].map((source) => {
    const tracker = new OperationTracker()
    runMarkup(source, { ...board.getScopeOptions(), wrapOperation: tracker.runAndTrackOperation })
    return tracker
  })
  expect(failing!.hasPendingCalls).toBe(true)
  await waitUntilSettled()
  expect([failing!.failureReason, succeeding!.failureReason, getShownMessages()]).toEqual(['Not today.', '', []])

  restoreReply()
  failing!.retry()
  await waitUntilSettled()
  const [first, second] = demo.getRequests('GET ppm/v3/mtbf')
  expect([failing!.failureReason, failing!.hasPendingCalls, second?.query]).toEqual(['', false, first!.query])
})

test('when the dashboard is drawn anew, the data of all positions is removed, and late replies for them are ignored', async () => {
  const { home, host } = await openBoard()
  host.dash_input[0] = {}
  const lateReply = host.getReplyOrThrow('chart_0', Promise.resolve(success([])))
  const otherReply = host.getReplyOrThrow('mtbf', Promise.resolve([1]))
  home.dashboardViewer.showDashboard(home.dashboardViewer.dashboardObj)
  expect([host.dash_input, await lateReply, await otherReply]).toEqual([{}, undefined, { data: [1] }])
})

test('a look-up is loaded only once, unless it was refused, and a refusal at the start shows no message', async () => {
  const restoreReply = demo.setReply('GET ppm/v3/warehouse/societyId', refusal('No.'))
  const lookUps = (await openBoard()).host.getWidgets(LookUps)
  restoreReply()
  await Promise.all([lookUps.getAllWarehouses(), lookUps.getAllWarehouses(), lookUps.getPPMCategories()])
  expect(['warehouse/societyId', 'category/ppm'].map((path) => demo.getRequests(`GET ppm/v3/${path}`).length)).toEqual([
    2, 1,
  ])
  expect([lookUps.expWarehouses!.length > 0, lookUps.ppmCategories.length, getShownMessages()]).toEqual([true, 4, []])
})

test('without a press, no operation sends a write, opens a dialog or window, or leaves the page', async () => {
  const scopeOptions = (await openBoard()).board.getScopeOptions()
  const opened = vi.spyOn(window, 'open').mockReturnValue(null)
  const [address, earlierRequestCount] = [location.href, demo.requests.length]
  // Most of these calls fail, because their arguments make no sense.
  expectLogged(/./)
  for (const name of getOfferedNames(scopeOptions))
    for (const markupArguments of ['', '0', "'All', [{ id: 1 }]", "'export'"]) {
      try {
        runMarkup(`${name}(${markupArguments})`, scopeOptions, 'init')
      } catch {
        // The name is not an operation, or the operation is refused without a press.
      }
    }
  await waitUntilSettled()
  const writes = demo.requests.slice(earlierRequestCount).filter(({ method }) => method !== 'GET')
  expect([writes, dialogs, opened.mock.calls, location.href]).toEqual([[], [], [], address])
})
