import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { addOpenView } from '@/common/ui/dialogs/backStack'
import { prefetchOwnWorkOrders } from './list/firstPage'
import { openSiteAs, getStoredWorkOrder } from './testing/openSiteAs'
import { WorkOrderMultiViewController, type WorkOrderListProps } from './WorkOrderMultiViewController'
import { WorkOrderViewController } from './WorkOrderViewController'

const ROWS = 'GET ppm/v3/workorder/filter'
const COUNTS = 'GET ppm/v3/workorder/stats'
const OWN_WORK_ORDERS: WorkOrderListProps = { type: 'WORK_ORDER_FORM', viewObject: { self: true } }

const getSentQueries = (route: string) => demo.getRequests(route).map(({ query }) => query)
const startList = (props: WorkOrderListProps, onFirstPage?: () => void) =>
  startController(new WorkOrderMultiViewController(props, onFirstPage))

test.each([
  [{ type: 'WORK_ORDER_FORM' }, 'false', {}],
  [{ type: 'BREAKDOWN_FORM' }, 'true', {}],
  [OWN_WORK_ORDERS, 'false', { user_id: '2' }],
] as const)('%j requests rows and counts of its own kind', async (props, breakdown, own) => {
  await openSiteAs('supervisor')
  await startList(props)
  const shared = { site_id: '12', ...own }
  expect(getSentQueries(ROWS)).toEqual([
    { breakdown1: breakdown, breakdown2: breakdown, page_no: '1', Status: 'OPEN', ...shared },
  ])
  expect(getSentQueries(COUNTS)).toEqual([{ breakdown, ...shared }])
})

test('the list uses the prefetched first page, and loads the further pages itself', async () => {
  await openSiteAs('groundstaff')
  prefetchOwnWorkOrders()
  const list = await startList(OWN_WORK_ORDERS)
  expect(list.pages.rows).toHaveLength(10)

  await list.pages.showMore()
  expect(getSentQueries(ROWS).map(({ page_no, user_id }) => [page_no, user_id])).toEqual([
    ['1', '3'],
    ['2', '3'],
  ])
  expect([list.pages.rows.length, list.pages.hasMore]).toEqual([list.counts?.OPEN, false])
})

test('the list shows a new work order when its tab is selected again', async () => {
  await openSiteAs('groundstaff')
  const props = reactive({ ...OWN_WORK_ORDERS, isInactive: true })
  const list = await startList(props)
  const { uuid, ...order } = getStoredWorkOrder('Weekly check of the fire pump')
  demo.site.graph.add('WORKORDER', order.site_uuid!, { ...order, Name: 'Leak in the lobby' })
  const before = list.counts!.OPEN!
  props.isInactive = false
  await waitUntilSettled()
  expect([list.pages.rows[0]!.wo.Name, list.counts!.OPEN]).toEqual(['Leak in the lobby', before + 1])
})

test('when the person returns, the open work order is updated, but without a network no error is shown', async () => {
  expectLogged(/unreachable/)
  await openSiteAs('groundstaff')
  const props = reactive({ ...OWN_WORK_ORDERS, isInactive: false })
  const list = await startList(props)
  const formData = list.pages.rows[0]!.wo
  const order = reactive({ formData, type: OWN_WORK_ORDERS.type, isInactive: false })
  const viewer = await startController(new WorkOrderViewController(order))
  const leaveAndReturn = async () => {
    for (const isInactive of [true, false]) {
      props.isInactive = order.isInactive = isInactive
      await waitUntilSettled()
    }
  }
  const reconnect = demo.setReply('GET ppm/*', NO_REPLY)
  await leaveAndReturn()
  expect(getShownMessages()).toEqual([])

  reconnect()
  getStoredWorkOrder(formData.Name).Priority = 'Emergency'
  await leaveAndReturn()
  expect(viewer.wo.Priority).toBe('Emergency')
})

test('a failed prefetch is only shown in the list, where it can be repeated', async () => {
  expectLogged(/unreachable/)
  await openSiteAs('groundstaff')
  const restoreReply = demo.setReply(ROWS, NO_REPLY)
  prefetchOwnWorkOrders()
  await waitUntilSettled()
  const onFirstPage = vi.fn()
  const list = await startList(OWN_WORK_ORDERS, onFirstPage)
  expect([list.pages.failed, getShownMessages().length, onFirstPage.mock.calls.length]).toEqual([true, 0, 1])

  restoreReply()
  await list.pages.showMore()
  expect(list.pages.rows).toHaveLength(10)
})

test('a change of the status filter only reloads the rows, other filters also reload the counts', async () => {
  await openSiteAs('supervisor')
  const list = await startList({ type: 'WORK_ORDER_FORM' })
  await list.filterWorkOrder({ Status: 'HOLD' })
  expect(getSentQueries(COUNTS)).toHaveLength(1)

  const number = getStoredWorkOrder('Test the transformer oil')['Sequence No']
  await list.filterWorkOrder({ seq_str: ` ${number} ` })
  expect(list.pages.rows.map(({ wo }) => wo['Sequence No'])).toEqual([number])
  expect(list.counts).toEqual({ HOLD: 1 })

  await list.filterWorkOrder({ flag_delay: true })
  expect(getSentQueries(COUNTS).at(-1)).toMatchObject({ seq_str: number, flag_delay: 'true' })

  await list.clearFilters()
  expect([getSentQueries(ROWS).at(-1), getSentQueries(COUNTS).at(-1)]).toEqual([
    getSentQueries(ROWS)[0],
    getSentQueries(COUNTS)[0],
  ])
})

test('a new search closes the open work order, unless it has unsaved changes', async () => {
  await openSiteAs('supervisor')
  const list = await startList({ type: 'WORK_ORDER_FORM' })
  const { wo } = list.pages.rows[0]!
  await list.open(wo)
  const unsavedForm = addOpenView(list.close, { hasChanges: () => true })
  await list.filterWorkOrder({ Status: 'HOLD' })
  expect(list.openRecord).toEqual(wo)
  unsavedForm.remove()
  await list.filterWorkOrder({ Status: 'STARTED' })
  expect(list.openRecord).toBeUndefined()
})

test('a new work order is opened, unless the person is already adding the next one', async () => {
  await openSiteAs('supervisor')
  const list = await startList({ type: 'WORK_ORDER_FORM' })
  const { wo } = list.pages.rows[0]!
  for (const isNextBegun of [true, false]) {
    void list.addAndOpenWorkOrder()
    const next = isNextBegun && addOpenView(() => {}, { hasChanges: () => true })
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
] as const)(
  'a delayed work order with a time limit is locked, except for an admin: %s, %s',
  async (role, name, isOpened) => {
    await openSiteAs(role)
    const list = await startList(OWN_WORK_ORDERS)
    void list.open(getStoredWorkOrder(name))
    expect(Boolean(list.openRecord)).toBe(isOpened)
    history.replaceState(null, '')
  },
)

test('after changes in a viewer, a moved row stays, a deleted one is removed, and the next page skips no rows', async () => {
  await openSiteAs('groundstaff')
  const list = await startList(OWN_WORK_ORDERS)
  const open = list.counts!.OPEN!
  const openViewer = (at: number) =>
    startController(new WorkOrderViewController({ formData: list.pages.rows[at]!.wo, type: 'WORK_ORDER_FORM' }))
  const [moved, deleted] = [await openViewer(0), await openViewer(1)]
  await moved.statusController.changeStatus('STARTED')
  await moved.editor.saveThenShowEdits({ Priority: 'Lowest' })
  await Promise.all([deleted.deleteWorkOrder(), answerDialog({})])
  await waitUntilSettled(list)
  expect(list.pages.rows[0]).toMatchObject({ wo: { Priority: 'Lowest' }, as: { Name: 'Fire pump' } })
  expect([list.counts?.OPEN, getSentQueries(ROWS).length]).toEqual([open - 2, 1])

  while (list.pages.hasMore) await list.pages.showMore()
  expect(list.pages.rows.map(({ wo }) => wo.Status)).toEqual(['STARTED', ...Array(open - 2).fill('OPEN')])
})
