import { refusal, type Loose } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { LAKEVIEW_UUID } from '@demo/maintenance/sites'
import { expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import {
  answerDialog,
  demo,
  expectLogged,
  openedAddresses,
  waitUntilSettled,
  getTopmostDialogProps,
  started,
  told,
} from '@/common/testing/harness'
import { menuFor } from '../frame/contents'
import { SiteShell } from '../frame/SiteShell'
import { defaultWarehouse } from '../lookups/warehouses'
import { MENU } from '../routes'
import { GetStartedController } from '../setup/GetStartedController'
import { openStockPage, named, openApp } from '../testing/inStock'
import { WarehouseSetupController } from '../warehouses/WarehouseSetupController'
import { StockShellController } from './StockShellController'

const all = (label: string) => demo.site.graph.all(label, { site_uuid: LAKEVIEW_UUID })

test('a first visit finds the site and takes its last active warehouse', async () => {
  openApp()
  named('WAREHOUSE', 'Main store').Active = false
  const shell = new StockShellController()
  const starting = started(shell)
  const detours: unknown[] = []
  watch(
    () => shell.detour,
    (to) => to && detours.push(to),
  )
  await starting
  expect(detours).toEqual([])
  expect([shell.canShow(), defaultWarehouse()?.Name]).toEqual([true, 'Plant room'])
  const read = demo.requests.find(({ path }) => path === 'ppm/v3/warehouse')!
  expect([read.query.site_id, JSON.parse(read.headers['dwl-auth']!)['site-id']]).toEqual([LAKEVIEW_UUID, 12])
})

test.each<[string, () => unknown, string?]>([
  ['no site record', () => (demo.site.siteRecords = []), '/get-started'],
  ['no warehouse', () => all('WAREHOUSE').forEach((one) => demo.site.graph.remove(one)), '/get-started'],
  ['no active warehouse', () => all('WAREHOUSE').forEach((one) => (one.Active = false)), '/setup/warehouse'],
  ['a failed read of the site', () => demo.on('GET ppm/v3/site', refusal('Down')), undefined],
  ['a failed read of the warehouses', () => demo.on('GET ppm/v3/warehouse', refusal('Down')), undefined],
])('with %s no screen is shown', async (_, arrange, detour) => {
  openApp()
  arrange()
  const shell = await started(new StockShellController())
  expect([shell.canShow(), shell.detour, shell.failure]).toEqual([false, detour, detour ? undefined : 'Down'])
})

test('who may not read locations sees no screen, and the menu follows the rights', async () => {
  const { permissions } = openStockPage('stock', ['INV_ITM.R', 'PPM_LOC.C'])
  const shell = await started(new StockShellController())
  expect([shell.canShow({ worksWithout: 'site' }), demo.requests]).toEqual([false, []])
  const links = menuFor(MENU, permissions).flatMap(({ items }) => items.flatMap((item) => item.links))
  expect(links.map(({ title }) => title)).toEqual(['Dashboard', 'Item List'])
})

test('somebody without any permission leaves the purchase app', async () => {
  vi.useFakeTimers()
  openApp('purchase', [])
  await started(new SiteShell())
  await vi.advanceTimersByTimeAsync(5000)
  expect([openedAddresses, demo.requests]).toEqual([['http://localhost/'], []])
})

test('a warehouse is deleted only when it is empty, and a default one gives way to another', async () => {
  openStockPage()
  expectLogged(/Not authorised/)
  const setup = await started(new WarehouseSetupController(() => {}))
  const { Name } = defaultWarehouse()!
  void setup.deleteWarehouse(defaultWarehouse()!)
  await answerDialog({})
  expect(told()).toEqual([`warning: ${fill(LANG.WAREHOUSE_HOLDS_STOCK, { name: Name })}`])
  for (const message of ['Not authorised', 'No items found !']) {
    expect(defaultWarehouse()).toMatchObject({ Name })
    demo.on('GET ppm/v3/item/availability/count/warehouse', refusal(message))
    void setup.deleteWarehouse(defaultWarehouse()!)
    await answerDialog({})
  }
  expect(told().filter((text) => /found/.test(text))).toEqual([])
  expect(defaultWarehouse()?.Name).toBe('Plant room')
})

test('the first set-up makes the site, the warehouse, the sequences and the categories that are missing', async () => {
  openApp()
  demo.site.siteRecords = []
  demo.site.graph.remove(named('ITEM_CATEGORY', 'Mechanical'))
  void new GetStartedController(() => {}).getStarted()
  await answerDialog({ Name: 'Depot' })

  expect(defaultWarehouse()).toMatchObject({ Name: 'Depot', Active: true, site_id: LAKEVIEW_UUID, created_by: 1 })
  const sequences = demo.requests.filter(({ path }) => path === 'ppm/site/12/createsequence')
  expect(sequences.map(({ body }) => body.initial).join()).toBe('REC,ISS,TRA,ADJ,RET,PRO,PRQ,Mec')
})

test('what a first warehouse still lacks is offered again, and nothing is made twice', async () => {
  openApp()
  demo.site.graph.remove(named('ITEM_CATEGORY', 'Mechanical'))
  const isOfTransfers = ({ body }: { body?: Loose }) => body?.initial === 'TRA'
  const stops = [
    demo.on('PUT ppm/site/12/createsequence', (call, usual) => (isOfTransfers(call) ? refusal('Busy') : usual())),
    demo.on('POST ppm/v3/category/item', (_, usual) => usual() && NO_REPLY),
  ]
  void new GetStartedController(() => {}).getStarted()
  void answerDialog({ Name: 'Depot' })
  await waitUntilSettled()
  for (const missing of ['TRA', 'Mechanical']) {
    await waitUntilSettled()
    expect(getTopmostDialogProps()?.lines).toContain(missing)
    stops.shift()!()
    void answerDialog({})
    await waitUntilSettled()
  }
  await waitUntilSettled()
  expect(all('ITEM_CATEGORY').filter(({ Name }) => Name === 'Mechanical')).toHaveLength(1)
  const sequences = demo.requests.filter(({ path }) => path === 'ppm/site/12/createsequence')
  expect(sequences.map(({ body }) => body.initial).join()).toBe('REC,ISS,TRA,ADJ,RET,PRO,PRQ,TRA,Mec')
})

test('an item category that was refused gets no numbers', async () => {
  openApp()
  demo.site.graph.remove(named('ITEM_CATEGORY', 'Mechanical'))
  demo.on('POST ppm/v3/category/item', refusal('Locked'))
  void new GetStartedController(() => {}).getStarted()
  void answerDialog({ Name: 'Depot' })
  await waitUntilSettled()
  await waitUntilSettled()
  await answerDialog()
  await waitUntilSettled()
  expect(demo.requests.filter(({ path, body }) => path.endsWith('createsequence') && body.initial === 'Mec')).toEqual(
    [],
  )
})
