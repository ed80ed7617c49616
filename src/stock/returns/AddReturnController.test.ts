import { refusal } from '@demo/core/route'
import { getLines } from '@demo/stock/ledger'
import { expect, test } from 'vitest'
import {
  answerDialog,
  demo,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { openStockPage } from '../testing/openStockPage'
import { getDemoStock, getSentBodies } from '../testing/movements'
import { AddReturnController } from './AddReturnController'

/** Opens a return for the first issue. Its only line has 4 pieces, of which 1 has already been returned. */
async function openReturn() {
  const [issue] = demo.site.graph.findAll('ISSUE')
  const line = getLines(demo.site.graph, issue!)[0]!
  const form = await startController(new AddReturnController(issue!.uuid))
  form.lines.chooseItem(form.lines.rows[0]!, line.uuid)
  const type = (quantity: number) => form.lines.updateAmount(form.lines.rows[0]!, quantity)
  return { form, line, type }
}

test.each([
  [4, undefined],
  [25, 2],
  [999, undefined],
])('if 3 pieces can be returned, a quantity of %i becomes %s', async (typed, expected) => {
  openStockPage()
  const { form, type } = await openReturn()
  type(typed)
  expect(getTopmostDialogProps()?.lines).toEqual(['Return quantity is above Returnable Quantity.'])
  expect(form.lines.rows[0]!.Quantity).toBe(expected)
})

test('a return increases the stock and the returned quantity of the issue, and the next return is limited to the rest', async () => {
  openStockPage()
  const { form, line, type } = await openReturn()
  const availableStock = getDemoStock('Main store', line.Name)
  type(2)
  await form.returnStock()
  const row = { _ID: line._ID, item_id: line.item_uuid, Quantity: 2, Returnable: 3, Amount: line.Amount / 2 }
  expect(getSentBodies('stock/return')).toMatchObject([{ line_items: [row], 'Total Amount': row.Amount }])
  expect([line.Return, getDemoStock('Main store', line.Name)]).toEqual([3, availableStock + 2])

  const next = await openReturn()
  next.type(2)
  expect(next.form.totals['Total Quantity']).toBe(0)
})

test("goods that a colleague has returned meanwhile can't be returned again", async () => {
  openStockPage()
  const { form, line, type } = await openReturn()
  type(2)
  line.Return = 3
  await form.returnStock()
  expect([getShownMessages(), getSentBodies('stock/return')]).toEqual([
    ['warning: Return quantity is above Returnable Quantity.'],
    [],
  ])

  type(1)
  demo.setReply('POST ppm/v3/stock/return', () => {
    line.Return = 2
    return { status: 'success', data: { uuid: 'stored' } }
  })
  await form.returnStock()
  expect(line.Return).toBe(3)
})

test('a refused return does not change the issue, and an issued line whose update failed is listed', async () => {
  openStockPage()
  const { form, line, type } = await openReturn()
  type(1)
  demo.setReply('POST ppm/v3/stock/return', refusal('Closed'))
  expect([await form.returnStock(), getSentBodies('lineitem')]).toEqual([undefined, []])

  demo.setReply('POST ppm/v3/stock/return', () => ({ status: 'success', data: { uuid: 'stored' } }))
  demo.setReply('PUT ppm/v3/lineitem', refusal('Locked'))
  const stored = form.returnStock()
  await waitUntilSettled()
  expect(getTopmostDialogProps()?.lines).toContain(line.Name)
  await answerDialog()
  expect(await stored).toEqual({ uuid: 'stored' })
})

test('choosing a different issue removes the lines of the first one', async () => {
  openStockPage()
  const { form, type } = await openReturn()
  type(1)
  form.issueOrderSelected(demo.site.graph.findAll('ISSUE')[1]!.uuid)
  await form.returnStock()
  expect(getSentBodies('stock/return')).toEqual([])
})

test('if two issued items have the same name, the choices contain their prices', async () => {
  openStockPage()
  const issue = demo.site.graph.findAll('ISSUE').find((one) => getLines(demo.site.graph, one).length === 2)!
  for (const [at, line] of getLines(demo.site.graph, issue).entries())
    Object.assign(line, { Name: 'Bolt', Price: at + 5 })
  const form = await startController(new AddReturnController(issue.uuid))
  expect(form.lines.choices.map(({ label }) => label)).toEqual(['Bolt · 5.00', 'Bolt · 6.00'])
})
