import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  started,
  told,
} from '@/common/testing/harness'
import { addLayer } from '@/common/ui/dialogs/backStack'
import { prefetchOwnWorkOrders } from './list/firstPage'
import { atSite, storedOrder } from './testing/atSite'
import { WorkOrderMultiViewController, type ListProps } from './WorkOrderMultiViewController'
import { WorkOrderViewController } from './WorkOrderViewController'

const ROWS = 'GET ppm/v3/workorder/filter'
const COUNTS = 'GET ppm/v3/workorder/stats'
const OWN: ListProps = { type: 'WORK_ORDER_FORM', viewObject: { self: true } }

const queries = (route: string) => demo.sent(route).map(({ query }) => query)
const listOf = (props: ListProps, stands?: () => void) => started(new WorkOrderMultiViewController(props, stands))

test.each([
  [{ type: 'WORK_ORDER_FORM' }, 'false', {}],
  [{ type: 'BREAKDOWN_FORM' }, 'true', {}],
  [OWN, 'false', { user_id: '2' }],
] as const)('%j asks for its kind of rows and counts', async (props, breakdown, own) => {
  await atSite('supervisor')
  await listOf(props)
  const shared = { site_id: '12', ...own }
  expect(queries(ROWS)).toEqual([
    { breakdown1: breakdown, breakdown2: breakdown, page_no: '1', Status: 'OPEN', ...shared },
  ])
  expect(queries(COUNTS)).toEqual([{ breakdown, ...shared }])
})

test('the list takes over the page that was asked for early, and pages on to the last', async () => {
  await atSite('groundstaff')
  prefetchOwnWorkOrders()
  const list = await listOf(OWN)
  expect(list.pages.rows).toHaveLength(10)

  await list.pages.showMore()
  expect(queries(ROWS).map(({ page_no, user_id }) => [page_no, user_id])).toEqual([
    ['1', '3'],
    ['2', '3'],
  ])
  expect([list.pages.rows.length, list.pages.hasMore]).toEqual([list.counts?.OPEN, false])
})

test('the list shows a new order once its tab is in front again', async () => {
  await atSite('groundstaff')
  const props = reactive({ ...OWN, behind: true })
  const list = await listOf(props)
  const { uuid, ...order } = storedOrder('Weekly check of the fire pump')
  demo.site.graph.add('WORKORDER', order.site_uuid!, { ...order, Name: 'Leak in the lobby' })
  const before = list.counts!.OPEN!
  props.behind = false
  await waitUntilSettled()
  expect([list.pages.rows[0]!.wo.Name, list.counts!.OPEN]).toEqual(['Leak in the lobby', before + 1])
})

test('coming back brings the open order up to date, and lays no message over it while the network is gone', async () => {
  expectLogged(/unreachable/)
  await atSite('groundstaff')
  const props = reactive({ ...OWN, behind: false })
  const list = await listOf(props)
  const formData = list.pages.rows[0]!.wo
  const order = reactive({ formData, type: OWN.type, behind: false })
  const viewer = await started(new WorkOrderViewController(order))
  const comeBack = async () => {
    for (const behind of [true, false]) {
      props.behind = order.behind = behind
      await waitUntilSettled()
    }
  }
  const reconnect = demo.on('GET ppm/*', NO_REPLY)
  await comeBack()
  expect(told()).toEqual([])

  reconnect()
  storedOrder(formData.Name).Priority = 'Emergency'
  await comeBack()
  expect(viewer.wo.Priority).toBe('Emergency')
})

test('an early request that failed is told in the list only, lets the page go on, and can be tried again', async () => {
  expectLogged(/unreachable/)
  await atSite('groundstaff')
  const mend = demo.on(ROWS, NO_REPLY)
  prefetchOwnWorkOrders()
  await waitUntilSettled()
  const stands = vi.fn()
  const list = await listOf(OWN, stands)
  expect([list.pages.failed, told().length, stands.mock.calls.length]).toEqual([true, 0, 1])

  mend()
  await list.pages.showMore()
  expect(list.pages.rows).toHaveLength(10)
})

test('a status reloads the rows alone; every other filter the counts too', async () => {
  await atSite('supervisor')
  const list = await listOf({ type: 'WORK_ORDER_FORM' })
  await list.filterWorkOrder({ Status: 'HOLD' })
  expect(queries(COUNTS)).toHaveLength(1)

  const number = storedOrder('Test the transformer oil')['Sequence No']
  await list.filterWorkOrder({ seq_str: ` ${number} ` })
  expect(list.pages.rows.map(({ wo }) => wo['Sequence No'])).toEqual([number])
  expect(list.counts).toEqual({ HOLD: 1 })

  await list.filterWorkOrder({ flag_delay: true })
  expect(queries(COUNTS).at(-1)).toMatchObject({ seq_str: number, flag_delay: 'true' })

  await list.clearFilters()
  expect([queries(ROWS).at(-1), queries(COUNTS).at(-1)]).toEqual([queries(ROWS)[0], queries(COUNTS)[0]])
})

test('another search closes the open work order, unless something is typed into it', async () => {
  await atSite('supervisor')
  const list = await listOf({ type: 'WORK_ORDER_FORM' })
  const { wo } = list.pages.rows[0]!
  await list.open(wo)
  const typed = addLayer(list.close, { hasChanges: () => true })
  await list.filterWorkOrder({ Status: 'HOLD' })
  expect(list.openRecord).toEqual(wo)
  typed.remove()
  await list.filterWorkOrder({ Status: 'STARTED' })
  expect(list.openRecord).toBeUndefined()
})

test('a new work order opens, unless the next one is being added by then', async () => {
  await atSite('supervisor')
  const list = await listOf({ type: 'WORK_ORDER_FORM' })
  const { wo } = list.pages.rows[0]!
  for (const isNextBegun of [true, false]) {
    void list.add()
    const next = isNextBegun && addLayer(() => {}, { hasChanges: () => true })
    await answerDialog(wo)
    expect([getTopmostDialogProps(), list.openRecord?.uuid]).toEqual([undefined, isNextBegun ? undefined : wo.uuid])
    if (next) next.remove()
  }
  list.close()
})

test.each([
  ['groundstaff', 'Test the fire alarm', false],
  ['admin', 'Test the fire alarm', true],
  ['groundstaff', 'Daily round of the treatment plant', true],
  ['groundstaff', 'Clean the roof tank of tower C', true],
] as const)('only a limited and delayed row is locked, and not for an admin: %s, %s', async (role, name, opens) => {
  await atSite(role)
  const list = await listOf(OWN)
  void list.open(storedOrder(name))
  expect(Boolean(list.openRecord)).toBe(opens)
  history.replaceState(null, '')
})

test('rows follow any viewer: a moved row stays in its place, a deleted one leaves, and the rows that move up are not skipped', async () => {
  await atSite('groundstaff')
  const list = await listOf(OWN)
  const open = list.counts!.OPEN!
  const viewerOf = (at: number) =>
    started(new WorkOrderViewController({ formData: list.pages.rows[at]!.wo, type: 'WORK_ORDER_FORM' }))
  const [moved, deleted] = [await viewerOf(0), await viewerOf(1)]
  await moved.moves.changeStatus('STARTED')
  await moved.editor.saveChange({ Priority: 'Lowest' })
  await Promise.all([deleted.deleteWorkOrder(), answerDialog({})])
  await waitUntilSettled(list)
  expect(list.pages.rows[0]).toMatchObject({ wo: { Priority: 'Lowest' }, as: { Name: 'Fire pump' } })
  expect([list.counts?.OPEN, queries(ROWS).length]).toEqual([open - 2, 1])

  while (list.pages.hasMore) await list.pages.showMore()
  expect(list.pages.rows.map(({ wo }) => wo.Status)).toEqual(['STARTED', ...Array(open - 2).fill('OPEN')])
})
