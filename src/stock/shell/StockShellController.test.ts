import { refusal, type AnyRecord } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { LAKEVIEW_UUID } from '@demo/maintenance/sites'
import { expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import {
  answerDialog,
  demo,
  expectLogged,
  openedAddresses,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { createMenu } from '../frame/menu'
import { SiteShell } from '../frame/SiteShell'
import { defaultWarehouse } from '../lookups/warehouses'
import { MENU } from '../routes'
import { GetStartedController } from '../setup/GetStartedController'
import { openStockPage, getDemoRecord, openApp } from '../testing/openStockPage'
import { WarehouseSetupController } from '../warehouses/WarehouseSetupController'
import { StockShellController } from './StockShellController'

const getRecords = (label: string) => demo.site.graph.findAll(label, { site_uuid: LAKEVIEW_UUID })

test('on a first visit, the site is loaded and its last active warehouse becomes the default', async () => {
  openApp()
  getDemoRecord('WAREHOUSE', 'Main store').Active = false
  const shell = new StockShellController()
  const starting = startController(shell)
  const detours: unknown[] = []
  watch(
    () => shell.redirectPath,
    (to) => to && detours.push(to),
  )
  await starting
  expect(detours).toEqual([])
  expect([shell.canShowScreen(), defaultWarehouse()?.Name]).toEqual([true, 'Plant room'])
  const read = demo.requests.find(({ path }) => path === 'ppm/v3/warehouse')!
  expect([read.query.site_id, JSON.parse(read.headers['dwl-auth']!)['site-id']]).toEqual([LAKEVIEW_UUID, 12])
})

test.each<[string, () => unknown, string?]>([
  ['no site record', () => (demo.site.siteRecords = []), '/get-started'],
  ['no warehouse', () => getRecords('WAREHOUSE').forEach((one) => demo.site.graph.remove(one)), '/get-started'],
  ['no active warehouse', () => getRecords('WAREHOUSE').forEach((one) => (one.Active = false)), '/setup/warehouse'],
  ['a failed read of the site', () => demo.setReply('GET ppm/v3/site', refusal('Down')), undefined],
  ['a failed read of the warehouses', () => demo.setReply('GET ppm/v3/warehouse', refusal('Down')), undefined],
])('with %s no screen is shown', async (_, arrange, detour) => {
  openApp()
  arrange()
  const shell = await startController(new StockShellController())
  expect([shell.canShowScreen(), shell.redirectPath, shell.failure]).toEqual([
    false,
    detour,
    detour ? undefined : 'Down',
  ])
})

test('a person without the read right for locations sees no screen, and the menu shows only permitted entries', async () => {
  const { permissions } = openStockPage('stock', ['INV_ITM.R', 'PPM_LOC.C'])
  const shell = await startController(new StockShellController())
  expect([shell.canShowScreen({ worksWithout: 'site' }), demo.requests]).toEqual([false, []])
  const links = createMenu(MENU, permissions).flatMap(({ items }) => items.flatMap((item) => item.links))
  expect(links.map(({ title }) => title)).toEqual(['Dashboard', 'Item List'])
})

test('a person without any permission is sent away from the purchase app', async () => {
  vi.useFakeTimers()
  openApp('purchase', [])
  await startController(new SiteShell())
  await vi.advanceTimersByTimeAsync(5000)
  expect([openedAddresses, demo.requests]).toEqual([['http://localhost/'], []])
})

test('only an empty warehouse can be deleted, and another one takes the place of a deleted default warehouse', async () => {
  openStockPage()
  expectLogged(/Not authorised/)
  const setup = await startController(new WarehouseSetupController(() => {}))
  const { Name } = defaultWarehouse()!
  void setup.deleteWarehouse(defaultWarehouse()!)
  await answerDialog({})
  expect(getShownMessages()).toEqual([`warning: ${insertValues(LANG.WAREHOUSE_HOLDS_STOCK, { name: Name })}`])
  for (const message of ['Not authorised', 'No items found !']) {
    expect(defaultWarehouse()).toMatchObject({ Name })
    demo.setReply('GET ppm/v3/item/availability/count/warehouse', refusal(message))
    void setup.deleteWarehouse(defaultWarehouse()!)
    await answerDialog({})
  }
  expect(getShownMessages().filter((text) => /found/.test(text))).toEqual([])
  expect(defaultWarehouse()?.Name).toBe('Plant room')
})

test('the first set-up creates the site, the warehouse, and the sequences and categories that are missing', async () => {
  openApp()
  demo.site.siteRecords = []
  demo.site.graph.remove(getDemoRecord('ITEM_CATEGORY', 'Mechanical'))
  void new GetStartedController(() => {}).getStarted()
  await answerDialog({ Name: 'Depot' })

  expect(defaultWarehouse()).toMatchObject({ Name: 'Depot', Active: true, site_id: LAKEVIEW_UUID, created_by: 1 })
  const sequences = demo.requests.filter(({ path }) => path === 'ppm/site/12/createsequence')
  expect(sequences.map(({ body }) => body.initial).join()).toBe('REC,ISS,TRA,ADJ,RET,PRO,PRQ,Mec')
})

test('sequences and categories that could not be created can be tried again, and nothing is created twice', async () => {
  openApp()
  demo.site.graph.remove(getDemoRecord('ITEM_CATEGORY', 'Mechanical'))
  const isTransferSequence = ({ body }: { body?: AnyRecord }) => body?.initial === 'TRA'
  const stops = [
    demo.setReply('PUT ppm/site/12/createsequence', (call, usual) =>
      isTransferSequence(call) ? refusal('Busy') : usual(),
    ),
    demo.setReply('POST ppm/v3/category/item', (_, usual) => usual() && NO_REPLY),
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
  expect(getRecords('ITEM_CATEGORY').filter(({ Name }) => Name === 'Mechanical')).toHaveLength(1)
  const sequences = demo.requests.filter(({ path }) => path === 'ppm/site/12/createsequence')
  expect(sequences.map(({ body }) => body.initial).join()).toBe('REC,ISS,TRA,ADJ,RET,PRO,PRQ,TRA,Mec')
})

test('no number sequence is created for an item category that was refused', async () => {
  openApp()
  demo.site.graph.remove(getDemoRecord('ITEM_CATEGORY', 'Mechanical'))
  demo.setReply('POST ppm/v3/category/item', refusal('Locked'))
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
