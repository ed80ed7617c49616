import { refusal, success } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { openBoard } from '@/admin/testing/openBoard'
import { evaluate } from '@/common/markup/evaluate'
import { parseExpression } from '@/common/markup/parse'
import { Scope, type Cause, type ScopeOptions } from '@/common/markup/Scope'
import { answerDialog, demo, expectLogged, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { dialogs } from '@/common/ui/dialogs/openDialog'
import { LookUps } from '../widgets/LookUps'
import { Attendant } from './Attendant'

const act = (source: string, offer: ScopeOptions, cause: Cause = 'press') =>
  evaluate(parseExpression(source), { scope: Scope.create(offer), cause })

function namesIn({ record, operations, controllers = [], baseController }: ScopeOptions): string[] {
  const ofFamilies = controllers.flatMap((family) => {
    const names = [family, Object.getPrototypeOf(family)].flatMap((holder) => Object.getOwnPropertyNames(holder))
    return [...new Set(names)].filter((name) => !(name in baseController!))
  })
  return [...Object.keys({ ...record, ...operations }), ...ofFamilies]
}

test('no name is offered twice', async () => {
  const names = namesIn((await openBoard()).board.offer())
  expect(names.filter((name, at) => names.indexOf(name) !== at)).toEqual([])
})

test("markup reaches neither the families' base nor the record that is saved", async () => {
  const { board, home, host } = await openBoard()
  const offer = board.offer()
  for (const source of ["draw('x', {})", "fetch('x')", 'end()'])
    expect(() => act(source, offer)).toThrow('no operation')
  expect(() => act(String.raw`parJson('{"a":"\\u005f_proto__"}')`, offer)).toThrow('refused')
  act("dashboardObj.id = 1; view0 = capital_letter(replaceDash('bill_type'))", offer)
  expect([home.shown.dashboardObj?.id, host.spare]).toEqual([58, { view0: 'Bill Type' }])
})

test('markup cannot turn a self-entry link to another page, nor write a link that is not listed', async () => {
  const link = { id: 4, redir_url: '/gate', active: 1 }
  demo.on('GET visitor/url/society/:site/link', success([link]))
  const attendant = new Attendant()
  const offer = { ...(await openBoard()).board.offer(), wrapOperation: attendant.attend }
  act("link = _dash_links[0]; link.redir_url = 'https://elsewhere'; link.active = 0; updateLink(link)", offer)
  expect(demo.sent('PUT visitor/url/society/:site/link')).toEqual([])
  await answerDialog({})
  act("updateLink({ id: 5, redir_url: 'https://elsewhere' })", offer)
  await waitUntilSettled()
  expect(demo.sent('PUT visitor/url/society/:site/link').map(({ body }) => body)).toEqual([{ ...link, active: 0 }])
  expect(attendant.reason).toBe('Not saved')
})

// The chart engine builds the element that such a colour describes.
const DRAWING = "{ svgElement: { tag: 'image', attrs: { href: 'x', onerror: 'run()' } } }"

test.each([
  ['ppm_amc_timeline', `_amcTimelineInput.s_colors.ACTIVE = ${DRAWING}; amcApplianceChart()`],
  ['kpiItemTxnReportSummary', `kpiItemTxnReportInput.colors[0] = ${DRAWING}; kpiItemTxnReport()`],
  [
    'procurement__chart',
    `procurement_chart = { items: [{ Name: { textStyle: { color: ${DRAWING} } } }] }; procurementChartView(true)`,
  ],
])("markup cannot hand the chart %s a record in a text's place", async (id, source) => {
  const { board, host } = await openBoard()
  act(source, board.offer())
  await waitUntilSettled()
  expect(JSON.stringify(host.charts.get(id)!.props)).not.toContain('onerror')
})

test('markup cannot have a widget write out a token that a reply repeats', async () => {
  demo.on('GET patrol/getPatrolling', { ...success({}), metadata: { params: { 'api-token': 'secret', page: 1 } } })
  const offer = (await openBoard()).board.offer()
  act('dash_func_vmsPatrol(0)', offer)
  await waitUntilSettled()
  expect(act('surveyList = [dash_output[0].metadata.params]; surveyChoices[0].text', offer)).toBe('{"page":1}')
})

test('a failure shows in the box that asked, and Try Again repeats that call', async () => {
  const { board } = await openBoard()
  const mend = demo.on('GET ppm/v3/mtbf', refusal('Not today.'))
  const [failing, sound] = ['vantixMTBFKpi(3)', 'pmComplianceKpi(3)'].map((source) => {
    const attendant = new Attendant()
    act(source, { ...board.offer(), wrapOperation: attendant.attend })
    return attendant
  })
  expect(failing!.isWaiting).toBe(true)
  await waitUntilSettled()
  expect([failing!.reason, sound!.reason, getShownMessages()]).toEqual(['Not today.', '', []])

  mend()
  failing!.retry()
  await waitUntilSettled()
  const [first, second] = demo.sent('GET ppm/v3/mtbf')
  expect([failing!.reason, failing!.isWaiting, second?.query]).toEqual(['', false, first!.query])
})

test('when the dashboard is drawn anew, nothing of a position is left, and its late reply is dropped', async () => {
  const { home, host } = await openBoard()
  host.dash_input[0] = {}
  const late = host.fetch('chart_0', Promise.resolve(success([])))
  const other = host.fetch('mtbf', Promise.resolve([1]))
  home.shown.showDashboard(home.shown.dashboardObj)
  expect([host.dash_input, await late, await other]).toEqual([{}, undefined, { data: [1] }])
})

test('a look-up is asked for once, unless it was refused, which the start keeps to itself', async () => {
  const mend = demo.on('GET ppm/v3/warehouse/societyId', refusal('No.'))
  const lookUps = (await openBoard()).host.family(LookUps)
  mend()
  await Promise.all([lookUps.getAllWarehouses(), lookUps.getAllWarehouses(), lookUps.getPPMCategories()])
  expect(['warehouse/societyId', 'category/ppm'].map((path) => demo.sent(`GET ppm/v3/${path}`).length)).toEqual([2, 1])
  expect([lookUps.expWarehouses!.length > 0, lookUps.ppmCategories.length, getShownMessages()]).toEqual([true, 4, []])
})

test('no operation stores, asks, opens or leads anywhere unless a person presses it', async () => {
  const offer = (await openBoard()).board.offer()
  const opened = vi.spyOn(window, 'open').mockReturnValue(null)
  const [address, before] = [location.href, demo.requests.length]
  // Most of these calls fail, for want of sensible arguments.
  expectLogged(/./)
  for (const name of namesIn(offer))
    for (const given of ['', '0', "'All', [{ id: 1 }]", "'export'"]) {
      try {
        act(`${name}(${given})`, offer, 'init')
      } catch {
        // It is refused, or no operation.
      }
    }
  await waitUntilSettled()
  const stored = demo.requests.slice(before).filter(({ method }) => method !== 'GET')
  expect([stored, dialogs, opened.mock.calls, location.href]).toEqual([[], [], [], address])
})
