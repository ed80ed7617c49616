import { refusal } from '@demo/core/route'
import { linesOf } from '@demo/stock/ledger'
import { expect, test } from 'vitest'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, started, told } from '@/common/testing/harness'
import { openStockPage } from '../testing/inStock'
import { heldAt, sent } from '../testing/movements'
import { AddReturnController } from './AddReturnController'

/** Against the first issue, whose one line gave out 4, of which 1 is back. */
async function openReturn() {
  const [issue] = demo.site.graph.all('ISSUE')
  const line = linesOf(demo.site.graph, issue!)[0]!
  const form = await started(new AddReturnController(issue!.uuid))
  form.lines.choose(form.lines.rows[0]!, line.uuid)
  const type = (quantity: number) => form.lines.updateAmount(form.lines.rows[0]!, quantity)
  return { form, line, type }
}

test.each([
  [4, undefined],
  [25, 2],
  [999, undefined],
])('of 3 that can come back, %i becomes %s', async (typed, left) => {
  openStockPage()
  const { form, type } = await openReturn()
  type(typed)
  expect(getTopmostDialogProps()?.lines).toEqual(['Return quantity is above Returnable Quantity.'])
  expect(form.lines.rows[0]!.Quantity).toBe(left)
})

test('a return raises the stock and the issued line, and the next one is offered only the rest', async () => {
  openStockPage()
  const { form, line, type } = await openReturn()
  const held = heldAt('Main store', line.Name)
  type(2)
  await form.returnStock()
  const row = { _ID: line._ID, item_id: line.item_uuid, Quantity: 2, Returnable: 3, Amount: line.Amount / 2 }
  expect(sent('stock/return')).toMatchObject([{ line_items: [row], 'Total Amount': row.Amount }])
  expect([line.Return, heldAt('Main store', line.Name)]).toEqual([3, held + 2])

  const next = await openReturn()
  next.type(2)
  expect(next.form.totals['Total Quantity']).toBe(0)
})

test('what a colleague has returned meanwhile is not returned again', async () => {
  openStockPage()
  const { form, line, type } = await openReturn()
  type(2)
  line.Return = 3
  await form.returnStock()
  expect([told(), sent('stock/return')]).toEqual([['warning: Return quantity is above Returnable Quantity.'], []])

  type(1)
  demo.on('POST ppm/v3/stock/return', () => {
    line.Return = 2
    return { status: 'success', data: { uuid: 'stored' } }
  })
  await form.returnStock()
  expect(line.Return).toBe(3)
})

test('a refused return leaves the issue alone, and a line that could not be raised is named', async () => {
  openStockPage()
  const { form, line, type } = await openReturn()
  type(1)
  demo.on('POST ppm/v3/stock/return', refusal('Closed'))
  expect([await form.returnStock(), sent('lineitem')]).toEqual([undefined, []])

  demo.on('POST ppm/v3/stock/return', () => ({ status: 'success', data: { uuid: 'stored' } }))
  demo.on('PUT ppm/v3/lineitem', refusal('Locked'))
  const stored = form.returnStock()
  await waitUntilSettled()
  expect(getTopmostDialogProps()?.lines).toContain(line.Name)
  await answerDialog()
  expect(await stored).toEqual({ uuid: 'stored' })
})

test('the lines of one issue are not returned against another', async () => {
  openStockPage()
  const { form, type } = await openReturn()
  type(1)
  form.issueOrderSelected(demo.site.graph.all('ISSUE')[1]!.uuid)
  await form.returnStock()
  expect(sent('stock/return')).toEqual([])
})
