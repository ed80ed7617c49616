import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, started, told } from '@/common/testing/harness'
import { atSite, storedOrder } from '../work-orders/testing/atSite'
import { AssociatePartsController } from './AssociatePartsController'
import { Procurement } from './Procurement'
import { PurchaseOrderViewController } from './PurchaseOrderViewController'

async function openParts() {
  await atSite('admin')
  const procurement = await started(new Procurement(storedOrder('Weekly check of the fire pump').uuid))
  await Promise.all([procurement.woParts.load(), procurement.orders.load()])
  const picker = await started(new AssociatePartsController(procurement.addPart))
  picker.search = 'insulation TAPE'
  picker.chosen = picker.shown[0]
  return { procurement, picker }
}

test('a part is added once and on top; a refused quantity stays marked, and a refused delete keeps the row', async () => {
  const { procurement, picker } = await openParts()
  const parts = procurement.woParts
  const before = parts.value!.length
  picker.search = 'bulb'
  await picker.addPart()
  expect(told()).toEqual(['error: Please choose a part.'])
  picker.search = ''
  await Promise.all([picker.addPart(), picker.addPart()])
  const row = parts.value![0]!
  expect([parts.value!.length, row.values.Name, row.values.qty]).toEqual([before + 1, 'Insulation tape', 1])

  demo.on('PUT ppm/v3/part', refusal('Locked'))
  demo.on('DELETE ppm/v3/part', refusal('Locked'))
  await row.save({ qty: 4 })
  expect(demo.requests.at(-1)!.body).toMatchObject({ uuid: row.record.uuid, Name: 'Insulation tape', qty: 4 })
  await parts.remove(row)
  expect(parts.unsaved.map(({ values }) => values.qty)).toEqual([4])
})

test('a new order opens, and its total follows its own items', async () => {
  const { procurement, picker } = await openParts()
  void procurement.startOrder()
  await waitUntilSettled()
  const order = procurement.orders.value![0]!
  expect(getTopmostDialogProps()?.order).toBe(order)
  await answerDialog()

  const view = await started(new PurchaseOrderViewController(order.record.uuid))
  const [first, second] = [(await view.addItem(picker.chosen))!, (await view.addItem(picker.chosen))!]
  expect(view.total).toBe(25.4)
  await Promise.all([view.editItem(first, { qty: 3 }), view.editItem(first, { price: 12.5 })])
  await view.editItem(second, { qty: null })
  await view.items.load()
  expect(view.items.value!.map(({ record }) => record.total)).toEqual([0, 37.5])

  const theirs = await started(new PurchaseOrderViewController(order.record.uuid))
  await theirs.items.load()
  await theirs.editItem(theirs.items.value![1]!, { price: 20 })
  await view.editItem(first, { qty: 2 })
  expect([view.total, first.record.total]).toEqual([40, 40])

  await view.items.remove(first)
  expect(view.total).toBe(0)
})
