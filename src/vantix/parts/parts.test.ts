import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import {
  answerDialog,
  demo,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { openSiteAs, getStoredWorkOrder } from '../work-orders/testing/openSiteAs'
import { AssociatePartsController } from './AssociatePartsController'
import { Procurement } from './Procurement'
import { PurchaseOrderViewController } from './PurchaseOrderViewController'

async function openParts() {
  await openSiteAs('admin')
  const procurement = await startController(new Procurement(getStoredWorkOrder('Weekly check of the fire pump').uuid))
  await Promise.all([procurement.woParts.load(), procurement.purchaseOrders.load()])
  const picker = await startController(new AssociatePartsController(procurement.addPart))
  picker.search = 'insulation TAPE'
  picker.chosenPart = picker.shownParts[0]
  return { procurement, picker }
}

test('a double click adds a part once at the top, and a refused quantity or deletion keeps the row', async () => {
  const { procurement, picker } = await openParts()
  const parts = procurement.woParts
  const before = parts.rows!.length
  picker.search = 'bulb'
  await picker.addChosenPart()
  expect(getShownMessages()).toEqual(['error: Please choose a part.'])
  picker.search = ''
  await Promise.all([picker.addChosenPart(), picker.addChosenPart()])
  const row = parts.rows![0]!
  expect([parts.rows!.length, row.values.Name, row.values.qty]).toEqual([before + 1, 'Insulation tape', 1])

  demo.setReply('PUT ppm/v3/part', refusal('Locked'))
  demo.setReply('DELETE ppm/v3/part', refusal('Locked'))
  await row.save({ qty: 4 })
  expect(demo.requests.at(-1)!.body).toMatchObject({ uuid: row.record.uuid, Name: 'Insulation tape', qty: 4 })
  await parts.deleteRow(row)
  expect(parts.unsavedRows.map(({ values }) => values.qty)).toEqual([4])
})

test('a new purchase order is opened, and its total is computed from its items', async () => {
  const { procurement, picker } = await openParts()
  void procurement.createPurchaseOrder()
  await waitUntilSettled()
  const order = procurement.purchaseOrders.rows![0]!
  expect(getTopmostDialogProps()?.order).toBe(order)
  await answerDialog()

  const view = await startController(new PurchaseOrderViewController(order.record.uuid))
  const [first, second] = [(await view.addItem(picker.chosenPart))!, (await view.addItem(picker.chosenPart))!]
  expect(view.total).toBe(25.4)
  await Promise.all([view.editItem(first, { qty: 3 }), view.editItem(first, { price: 12.5 })])
  await view.editItem(second, { qty: null })
  await view.items.load()
  expect(view.items.rows!.map(({ record }) => record.total)).toEqual([0, 37.5])

  const otherPersonsView = await startController(new PurchaseOrderViewController(order.record.uuid))
  await otherPersonsView.items.load()
  await otherPersonsView.editItem(otherPersonsView.items.rows![1]!, { price: 20 })
  await view.editItem(first, { qty: 2 })
  expect([view.total, first.record.total]).toEqual([40, 40])

  await view.items.deleteRow(first)
  expect(view.total).toBe(0)
})
