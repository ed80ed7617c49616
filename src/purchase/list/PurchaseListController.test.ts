import { LAKEVIEW } from '@demo/accounts/people'
import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  getShownMessages,
  waitOneTurn,
} from '@/common/testing/harness'
import { dialogs } from '@/common/ui/dialogs/openDialog'
import { ALL_ORDERS_LIST_OPTIONS, APPROVED_REQUESTS_LIST_OPTIONS } from '../orders/orderLists'
import { ALL_REQUESTS_LIST_OPTIONS, OWN_REQUESTS_LIST_OPTIONS } from '../requests/requestLists'
import { openList, getSentBodies } from '../testing/openList'
import { createColumns } from './columns'

test.each([
  ['Reject', ALL_REQUESTS_LIST_OPTIONS, 'request', 'pr', 'REJECTED', 'rejected_by'],
  ['Cancel', OWN_REQUESTS_LIST_OPTIONS, 'request', 'pr', 'CANCELLED', 'cancelled_by'],
  ['Release', ALL_ORDERS_LIST_OPTIONS, 'order', 'po', 'RELEASED', 'released_by'],
])('%s changes the status, then the timeline', async (label, kind, path, short, to, by) => {
  const { list, clickAction } = await openList(kind)
  const row = list.pages.rows[0]!
  clickAction(label, row)
  await answerDialog({ Comment: 'As agreed' })

  const [body] = getSentBodies(`purchase/${path}/status`)
  const { uuid } = row.head
  expect(body).toMatchObject({ uuid, Status: to, [by]: 1, user_id: 1, site_id: LAKEVIEW, Vendor: row.vendor!.Name })
  expect(body).not.toHaveProperty('Requested By')
  const change = { type: 'UPDATED', property: 'Status', from: 'NEW', to, comment: 'As agreed', attachment: '' }
  expect(getSentBodies(`${short}/history`)).toMatchObject([{ ...change, [`${short}_uuid`]: uuid }])
  expect([row.head.Status, row.details!.history[0]]).toMatchObject([to, change])
})

test('a refused change keeps the row and the dialog; if only its history entry fails, that can be sent again', async () => {
  const { list, clickAction } = await openList(ALL_REQUESTS_LIST_OPTIONS)
  const row = list.pages.rows[0]!
  const replies = [refusal('Locked'), { data: {} }]
  demo.setReply('PUT ppm/v3/purchase/request/status', () => replies.shift())
  demo.setReply('POST ppm/v3/pr/history', refusal('Busy'))
  clickAction('Reject', row)
  await answerDialog({ Comment: '' })
  expect([row.head.Status, getTopmostDialogProps()?.heading, getSentBodies('pr/history')]).toEqual([
    'NEW',
    'Reject Request',
    [],
  ])

  void answerDialog({ Comment: '' })
  await waitUntilSettled()
  await waitUntilSettled()
  expect([row.head.Status, row.details!.history.length, getTopmostDialogProps()?.okLabel]).toEqual([
    'REJECTED',
    1,
    'Try Again',
  ])
})

test('an empty comment is not sent; another one is sent with its attachment, and keeps the status', async () => {
  const { list, clickAction } = await openList(ALL_ORDERS_LIST_OPTIONS)
  const row = list.pages.rows[0]!
  clickAction('Write a comment', row)
  await answerDialog({ Comment: ' ' })
  await answerDialog({ Comment: 'Quote', file: new File(['x'], 'quote.png', { type: 'image/png' }) })
  const comment = { Comment: 'Quote', Attachment: expect.stringMatching(/./), commented_by: 1 }
  expect(getSentBodies('purchase/order/comment')).toMatchObject([{ ...comment, Status: 'NEW' }])
  expect([row.details!.comments[0], getSentBodies('po/history')]).toMatchObject([comment, []])
})

test('"Cancel" during the upload of the attachment prevents the release', async () => {
  const { list, clickAction } = await openList(ALL_ORDERS_LIST_OPTIONS)
  const releaseReplies = demo.holdReplies('POST document/v1/society/:id/publicupload')
  clickAction('Release', list.pages.rows[0]!)
  await waitOneTurn()
  const dialog = dialogs.at(-1)!
  const save = dialog.props.onSave as (answers: object) => Promise<boolean>
  const saved = save({ Comment: '', file: new File(['x'], 'quote.png', { type: 'image/png' }) })
  await waitOneTurn()
  await dialog.askAndClose(true)
  releaseReplies()
  expect([await saved, getSentBodies('purchase/order/status'), dialogs.length]).toEqual([false, [], 0])
})

test('a comment keeps the status that a colleague has set, and nobody can change a status that they have not seen', async () => {
  const { list, clickAction } = await openList(ALL_ORDERS_LIST_OPTIONS)
  const row = list.pages.rows[0]!
  const stored = demo.site.graph.get('PURCHASE_ORDER', row.head.uuid)!
  stored.Status = 'RELEASED'
  expectLogged(/Check the record/)
  clickAction('Cancel', row)
  await answerDialog({ Comment: '' })
  expect([getShownMessages(), getSentBodies('purchase/order/status'), list.pages.rows[0]!.head.Status]).toEqual([
    [expect.stringContaining('Check the record')],
    [],
    'RELEASED',
  ])
  await answerDialog()

  stored.Status = 'CANCELLED'
  clickAction('Write a comment', list.pages.rows[0]!)
  await answerDialog({ Comment: 'Why?' })
  expect([stored.Status, list.pages.rows[0]!.head.Status]).toEqual(['CANCELLED', 'CANCELLED'])
})

test('a change of status whose response was lost is not sent again, and gets its entry in the timeline', async () => {
  const { list, clickAction } = await openList(ALL_REQUESTS_LIST_OPTIONS)
  await list.filterByStatus('NEW')
  demo.setReply('PUT ppm/v3/purchase/request/status', (_, usual) => usual() && NO_REPLY)
  expectLogged(/unreachable/)
  clickAction('Reject', list.pages.rows[0]!)
  await answerDialog({ Comment: 'Too dear' })
  await answerDialog({ Comment: 'Too dear' })
  const change = { from: 'NEW', to: 'REJECTED', comment: 'Too dear' }
  expect(getSentBodies('pr/history')).toMatchObject([change])
  expect([getSentBodies('purchase/request/status').length, getTopmostDialogProps(), getShownMessages()]).toEqual([
    1,
    undefined,
    [],
  ])
})

test('a release that succeeds on the second try is shown, though the list was reloaded after the first', async () => {
  const { list, clickAction } = await openList(ALL_ORDERS_LIST_OPTIONS)
  const restoreReply = demo.setReply('PUT ppm/v3/purchase/order/status', NO_REPLY)
  expectLogged(/unreachable/)
  clickAction('Release', list.pages.rows[0]!)
  await answerDialog({ Comment: '' })
  await waitUntilSettled()
  restoreReply()
  await answerDialog({ Comment: '' })
  expect([getSentBodies('purchase/order/status').length, list.pages.rows[0]!.head.Status]).toEqual([2, 'RELEASED'])
})

test('a row that no longer matches the filter after its change still accepts comments, and shows current data', async () => {
  const { list, clickAction } = await openList(ALL_REQUESTS_LIST_OPTIONS)
  await list.filterByStatus('NEW')
  const row = list.pages.rows[0]!
  clickAction('Reject', row)
  await answerDialog({ Comment: '' })
  clickAction('Write a comment', row)
  await answerDialog({ Comment: 'Why?' })
  expect(getSentBodies('purchase/request/comment')).toMatchObject([{ Comment: 'Why?', Status: 'REJECTED' }])

  const { uuid } = row.details!.lines[0]!
  demo.site.graph.get('LINE_ITEM', uuid)!.Quantity = 7
  expect((await list.reloadRecord(row))?.details.lines[0]!.Quantity).toBe(7)
})

test('in a list filtered by status, a row with an outdated status can still be changed', async () => {
  const { list, clickAction } = await openList(ALL_REQUESTS_LIST_OPTIONS)
  const { uuid } = list.pages.rows.find(({ head }) => head.Status === 'APPROVED')!.head
  const match = { request: { uuid, Title: 'Taps', Status: 'NEW' } }
  demo.setReply('GET ppm/v3/purchase/request/filter', { status: 'success', data: [match] })
  await list.filterByStatus('APPROVED')
  clickAction('Reject', list.pages.rows[0]!)
  await answerDialog({ Comment: '' })
  expect(getSentBodies('purchase/request/status')).toMatchObject([{ uuid, Status: 'REJECTED' }])
})

test('a rejected request disappears from the list of approved requests', async () => {
  const { list, clickAction } = await openList(APPROVED_REQUESTS_LIST_OPTIONS)
  const row = list.pages.rows[0]!
  clickAction('Reject', row)
  await answerDialog({ Comment: '' })
  expect(list.pages.rows.map(({ head }) => head.uuid)).not.toContain(row.head.uuid)
})

test('a list filtered by status has one page and loads the lines on demand; "All" returns to the page shown before', async () => {
  const { list } = await openList(ALL_REQUESTS_LIST_OPTIONS)
  await list.pages.goToPage(2)
  await list.filterByStatus('APPROVED')
  expect([list.pages.rows.length, list.pages.hasMore]).toEqual([11, false])
  const row = await list.reloadRecord(list.pages.rows.at(-1)!)
  expect(row?.details.lines.map(({ Name }) => Name)).toEqual(['Chlorine tablets', 'Alum'])
  await list.filterByStatus()
  expect([list.pages.page, list.pages.rows.length]).toEqual([2, 4])
})

test('the search also finds text in the lines', async () => {
  const { list } = await openList(ALL_ORDERS_LIST_OPTIONS)
  list.table.setShownColumns(createColumns(ALL_ORDERS_LIST_OPTIONS.documentKind))
  list.table.setFilter('bearing')
  expect(list.table.rows.map(({ head }) => head.Title)).toEqual(['Pump overhaul'])
})
