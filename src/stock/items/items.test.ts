import { refusal } from '@demo/core/route'
import { addMovement } from '@demo/stock/ledger'
import { expect, test, vi } from 'vitest'
import { demo, waitUntilSettled, startController, getShownMessages } from '@/common/testing/harness'
import { AddItemController } from '@/vantix/items/AddItemController'
import { BATCH_FIELDS } from '@/vantix/items/batch'
import { AddAdjustmentController } from '../adjustments/AddAdjustmentController'
import { MovementList } from '../lists/MovementList'
import { siteStockItems } from '../lookups/itemLists'
import { defaultWarehouse, setDefaultWarehouse } from '../lookups/warehouses'
import { openStockPage, getDemoRecord } from '../testing/openStockPage'
import { getDemoStock } from '../testing/movements'
import { ItemFormController } from './form/ItemFormController'
import { ItemsController } from './ItemsController'
import { createHistories } from './view/histories'
import { ViewItemController } from './view/ViewItemController'

const findRequests = (path: string) => demo.requests.filter((call) => call.path === `ppm/v3/${path}`)

async function loadStockItem(name: string) {
  openStockPage()
  await siteStockItems.loadIfNeeded()
  return siteStockItems.findByUuid(getDemoRecord('ITEM', name).uuid)!
}

test('the next page is loaded with the current filter', async () => {
  openStockPage()
  const list = await startController(new ItemsController())
  await list.filterItemByAvialability('available')
  await list.pages.goToPage(2)
  expect(findRequests('items/available/warehouse').map(({ query }) => query.page_no)).toEqual(['1', '2'])
})

test('all warehouses are only searched once a text was entered', async () => {
  openStockPage()
  const list = await startController(new ItemsController())
  const before = demo.requests.length
  list.setSearchInAllWarehouses(true)
  await waitUntilSettled()
  expect(demo.requests.length).toBe(before)
  list.search('LED')
  await vi.waitFor(() => expect(findRequests('item/all/warehouse').map(({ query }) => query.str)).toEqual(['LED']))
})

test("a copied item has each warehouse's own levels in new stock records, a complete batch or none, and is stored once", async () => {
  const source = await loadStockItem('LED tube 20 W')
  const form = await startController(new ItemFormController({ ...source, stock: [source.stock![1]!] }))
  form.batch['Manufacturer Batch'] = 'B-1'
  expect(await form.addNewItem()).toBe(false)
  form.batch['Manufacturer Batch'] = ''
  await Promise.all([form.addNewItem(), form.addNewItem()])

  const [{ body }, secondRequest] = findRequests('itemnobatch') as [(typeof demo.requests)[number], unknown]
  expect([body.Name, body.batch, secondRequest]).toEqual(['LED tube 20 W_COPY', undefined, undefined])
  expect(body.inv.map(({ Stock, uuid }: Record<string, unknown>) => [Stock, uuid])).toEqual(
    [0, 12, 0].map((availableStock) => [availableStock, undefined]),
  )
})

test('a new item keeps the typed values and the warehouse of its save, even if its form is closed during an upload', async () => {
  const source = await loadStockItem('LED tube 20 W')
  const releaseWarehouses = demo.holdReplies('GET ppm/v3/warehouse')
  const form = new ItemFormController(source)
  void startController(form)
  form.inv[0]!['Initial Stock'] = 7
  releaseWarehouses()
  await waitUntilSettled()
  Object.assign(form.batch, Object.fromEntries(Object.keys(BATCH_FIELDS).map((key) => [key, '2030-01-01'])))
  const finishUpload = demo.holdReplies('POST document/v1/society/:id/publicupload')
  void form.uploadImage(new File(['x'], 'tube.png'))
  const saving = form.addNewItem()
  const { uuid: warehouse } = defaultWarehouse()!
  setDefaultWarehouse({ ...getDemoRecord('WAREHOUSE', 'Plant room') } as never)
  form.end()
  finishUpload()
  expect(await saving).toBe(true)
  const [{ body }] = findRequests('item') as [(typeof demo.requests)[number]]
  expect([body.batch[0].warehouse, body['Item Image'].length]).toEqual([warehouse, 1])
  const levels = body.inv.map((stock: Record<string, number>) => [stock.Stock, stock['Min Stock']])
  expect(levels).toEqual(Array(3).fill([7, 5]))
})

test('a first value counts as a change while it is still being typed, so that Back asks before it is lost', async () => {
  openStockPage()
  const form = await startController(new ItemFormController())
  const states = [form.hasChanges]
  for (const typed of ['P', '']) {
    form.onChangeField('Name', typed)
    states.push(form.hasChanges)
  }
  expect(states).toEqual([false, true, false])
})

test('the view stores values as they were typed, but limits only when they agree with each other', async () => {
  const view = await startController(new ViewItemController(await loadStockItem('V-belt B52'), () => {}))
  await view.onBlur('Sales Price', 12.7)
  await view.onBlur('HSN Code', '0123')
  expect(getDemoRecord('ITEM', 'V-belt B52')).toMatchObject({ 'Sales Price': 12.7, 'HSN Code': '0123' })

  await view.stock!.updateStock('Min Stock', 120)
  expect(findRequests('stock/uuid')).toEqual([])
  await view.stock!.updateStock('Max Stock', 150)
  expect(findRequests('stock/uuid').map(({ body }) => body)).toMatchObject([
    { 'Min Stock': 120, 'Max Stock': 150, 'Reorder Level': 10 },
  ])
  for (const limit of ['Reorder Level', 'Max Stock'] as const) await view.stock!.updateStock(limit, 0)
  await view.stock!.updateStock('Reorder Level', 200)
  expect(findRequests('stock/uuid').at(-1)!.body).toMatchObject({
    'Min Stock': 120,
    'Max Stock': 0,
    'Reorder Level': 200,
  })
})

test('saving a limit does not undo a change of the stock that was made meanwhile', async () => {
  const view = await startController(new ViewItemController(await loadStockItem('V-belt B52'), () => {}))
  const availableStock = getDemoStock('Main store', 'V-belt B52')
  const { uuid: item_uuid, site_uuid } = getDemoRecord('ITEM', 'V-belt B52')
  const warehouse_id = getDemoRecord('WAREHOUSE', 'Main store').uuid
  addMovement(demo.site.graph, 'ISSUE', site_uuid, { warehouse_id, line_items: [{ item_uuid, Quantity: 3 }] })
  await view.stock!.updateStock('Reorder Level', 12)
  expect(getDemoStock('Main store', 'V-belt B52')).toBe(availableStock - 3)
})

test("a history's period includes its last day", async () => {
  const { item } = await loadStockItem('V-belt B52')
  const list = await startController(new MovementList(createHistories(item.uuid).Issue.requests))
  await list.filterByDates({ from: '2025-03-01', to: '2025-03-31' })
  expect(findRequests('item/issue/dates')[0]!.query).toMatchObject({
    item_id: item.uuid,
    from: '2025-03-01',
    to: '2025-04-01',
  })
})

test("a reduction can't be larger than the stock, and a refused one can be sent again", async () => {
  const form = await startController(new AddAdjustmentController(await loadStockItem('LED bulb 9 W')))
  form.type = 'reduce'
  const [row] = form.lines.rows
  form.lines.updateAmount(row!, 24)
  expect(row!.Quantity).toBe(2)

  demo.setReply('POST ppm/v3/stock/adjust/reduce', () => refusal('The store is closed.'))
  expect(await form.adjustStock()).toBeUndefined()
  await waitUntilSettled()
  expect(getShownMessages().join()).toContain('The store is closed.')
  await form.adjustStock()
  expect(findRequests('stock/adjust/reduce')[1]!.body.line_items).toMatchObject([
    { Available: 3, 'Updated Quantity': 1, Value: 145 },
  ])
})

test('the quick dialog reports each added item and is empty afterwards', async () => {
  openStockPage()
  const added: string[] = []
  const form = await startController(new AddItemController(({ Name }) => added.push(Name)))
  form.item.Name = 'Gasket'
  await form.addItem()
  await form.addItem()
  expect(added).toEqual(['Gasket'])
})
