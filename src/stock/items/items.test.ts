import { refusal } from '@demo/core/route'
import { addMovement } from '@demo/stock/ledger'
import { expect, test, vi } from 'vitest'
import { demo, waitUntilSettled, started, told } from '@/common/testing/harness'
import { AddItemController } from '@/vantix/items/AddItemController'
import { BATCH_FIELDS } from '@/vantix/items/batch'
import { AddAdjustmentController } from '../adjustments/AddAdjustmentController'
import { MovementList } from '../lists/MovementList'
import { siteEntries } from '../lookups/itemLists'
import { defaultWarehouse, setDefaultWarehouse } from '../lookups/warehouses'
import { openStockPage, named } from '../testing/inStock'
import { heldAt } from '../testing/movements'
import { ItemFormController } from './form/ItemFormController'
import { ItemsController } from './ItemsController'
import { historiesOf } from './view/histories'
import { ViewItemController } from './view/ViewItemController'

const calls = (path: string) => demo.requests.filter((call) => call.path === `ppm/v3/${path}`)

async function entryOf(name: string) {
  openStockPage()
  await siteEntries.loadIfNeeded()
  return siteEntries.findByUuid(named('ITEM', name).uuid)!
}

test('paging stays within the filter that is shown', async () => {
  openStockPage()
  const list = await started(new ItemsController())
  await list.filterItemByAvialability('available')
  await list.pages.goTo(2)
  expect(calls('items/available/warehouse').map(({ query }) => query.page_no)).toEqual(['1', '2'])
})

test('all warehouses are searched once there is a text to find', async () => {
  openStockPage()
  const list = await started(new ItemsController())
  const before = demo.requests.length
  list.setAllWarehouse(true)
  await waitUntilSettled()
  expect(demo.requests.length).toBe(before)
  list.search('LED')
  await vi.waitFor(() => expect(calls('item/all/warehouse').map(({ query }) => query.str)).toEqual(['LED']))
})

test("a copy takes a warehouse's levels to no other, without their identity, needs a whole batch or none, and is stored once", async () => {
  const source = await entryOf('LED tube 20 W')
  const form = await started(new ItemFormController({ ...source, stock: [source.stock![1]!] }))
  form.batch['Manufacturer Batch'] = 'B-1'
  expect(await form.addNewItem()).toBe(false)
  form.batch['Manufacturer Batch'] = ''
  await Promise.all([form.addNewItem(), form.addNewItem()])

  const [{ body }, twin] = calls('itemnobatch') as [(typeof demo.requests)[number], unknown]
  expect([body.Name, body.batch, twin]).toEqual(['LED tube 20 W_COPY', undefined, undefined])
  expect(body.inv.map(({ Stock, uuid }: Record<string, unknown>) => [Stock, uuid])).toEqual(
    [0, 12, 0].map((held) => [held, undefined]),
  )
})

test('a new item goes where it was saved with what was typed, also when its form is left while a picture is on its way', async () => {
  const source = await entryOf('LED tube 20 W')
  const listed = demo.hold('GET ppm/v3/warehouse')
  const form = new ItemFormController(source)
  void started(form)
  form.inv[0]!['Initial Stock'] = 7
  listed()
  await waitUntilSettled()
  Object.assign(form.batch, Object.fromEntries(Object.keys(BATCH_FIELDS).map((key) => [key, '2030-01-01'])))
  const arrive = demo.hold('POST document/v1/society/:id/publicupload')
  void form.uploadImage(new File(['x'], 'tube.png'))
  const saving = form.addNewItem()
  const { uuid: warehouse } = defaultWarehouse()!
  setDefaultWarehouse({ ...named('WAREHOUSE', 'Plant room') } as never)
  form.end()
  arrive()
  expect(await saving).toBe(true)
  const [{ body }] = calls('item') as [(typeof demo.requests)[number]]
  expect([body.batch[0].warehouse, body['Item Image'].length]).toEqual([warehouse, 1])
  const levels = body.inv.map((stock: Record<string, number>) => [stock.Stock, stock['Min Stock']])
  expect(levels).toEqual(Array(3).fill([7, 5]))
})

test('a first value counts as a change while it is typed, so that Back asks before dropping it', async () => {
  openStockPage()
  const form = await started(new ItemFormController())
  const states = [form.changed]
  for (const typed of ['P', '']) {
    form.onChangeField('Name', typed)
    states.push(form.changed)
  }
  expect(states).toEqual([false, true, false])
})

test('the view stores values as typed, and limits only once they fit', async () => {
  const view = await started(new ViewItemController(await entryOf('V-belt B52'), () => {}))
  await view.onBlur('Sales Price', 12.7)
  await view.onBlur('HSN Code', '0123')
  expect(named('ITEM', 'V-belt B52')).toMatchObject({ 'Sales Price': 12.7, 'HSN Code': '0123' })

  await view.stock!.updateStock('Min Stock', 120)
  expect(calls('stock/uuid')).toEqual([])
  await view.stock!.updateStock('Max Stock', 150)
  expect(calls('stock/uuid').map(({ body }) => body)).toMatchObject([
    { 'Min Stock': 120, 'Max Stock': 150, 'Reorder Level': 10 },
  ])
  for (const limit of ['Reorder Level', 'Max Stock'] as const) await view.stock!.updateStock(limit, 0)
  await view.stock!.updateStock('Reorder Level', 200)
  expect(calls('stock/uuid').at(-1)!.body).toMatchObject({ 'Min Stock': 120, 'Max Stock': 0, 'Reorder Level': 200 })
})

test('a limit is saved over the stock that is there by then', async () => {
  const view = await started(new ViewItemController(await entryOf('V-belt B52'), () => {}))
  const held = heldAt('Main store', 'V-belt B52')
  const { uuid: item_uuid, site_uuid } = named('ITEM', 'V-belt B52')
  const warehouse_id = named('WAREHOUSE', 'Main store').uuid
  addMovement(demo.site.graph, 'ISSUE', site_uuid, { warehouse_id, line_items: [{ item_uuid, Quantity: 3 }] })
  await view.stock!.updateStock('Reorder Level', 12)
  expect(heldAt('Main store', 'V-belt B52')).toBe(held - 3)
})

test("a history's period includes its last day", async () => {
  const { item } = await entryOf('V-belt B52')
  const list = await started(new MovementList(historiesOf(item.uuid).Issue.calls))
  await list.filterByDates({ from: '2025-03-01', to: '2025-03-31' })
  expect(calls('item/issue/dates')[0]!.query).toMatchObject({
    item_id: item.uuid,
    from: '2025-03-01',
    to: '2025-04-01',
  })
})

test('a reduction cannot pass the stock, and a refused one can be sent again', async () => {
  const form = await started(new AddAdjustmentController(await entryOf('LED bulb 9 W')))
  form.type = 'reduce'
  const [row] = form.lines.rows
  form.lines.updateAmount(row!, 24)
  expect(row!.Quantity).toBe(2)

  demo.on('POST ppm/v3/stock/adjust/reduce', () => refusal('The store is closed.'))
  expect(await form.adjustStock()).toBeUndefined()
  await waitUntilSettled()
  expect(told().join()).toContain('The store is closed.')
  await form.adjustStock()
  expect(calls('stock/adjust/reduce')[1]!.body.line_items).toMatchObject([
    { Available: 3, 'Updated Quantity': 1, Value: 145 },
  ])
})

test('the quick dialog hands each item on, and starts empty for the next', async () => {
  openStockPage()
  const added: string[] = []
  const form = await started(new AddItemController(({ Name }) => added.push(Name)))
  form.item.Name = 'Gasket'
  await form.addItem()
  await form.addItem()
  expect(added).toEqual(['Gasket'])
})
