import { refusal, success } from '@demo/core/route'
import { growSite } from '@demo/maintenance/sampleGraph'
import { expect, test } from 'vitest'
import { deepCopy } from '@/common/screen/copy'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  started,
  told,
} from '@/common/testing/harness'
import { onSite } from '../api/testing/onSite'
import { site } from '../frame/siteCaches'
import type { Asset } from '../records/asset'
import type { Location } from '../records/location'
import { AssetMultiViewController } from './AssetMultiViewController'
import { ImportAssetController } from './ImportAssetController'
import { AssetRemoval } from './relations/AssetRemoval'
import { AssetTabViewController } from './relations/AssetTabViewController'
import { ChildAssetController } from './relations/ChildAssetController'

const ADD = 'POST ppm/v3/asset'
const named = <T = Asset>(Name: string, label = 'ASSET') => deepCopy(demo.site.graph.named(label, Name)) as T
const namesOf = (assets: Asset[] = []) => assets.map(({ Name }) => Name)

function openList() {
  onSite('admin')
  return started(new AssetMultiViewController())
}

async function withNewPump() {
  const list = await openList()
  const { adding } = list
  Object.assign(adding, { form: { Name: 'Pump' }, location: named<Location>('Basement', 'LOCATION') })
  const pump = (await adding.addAsset())!
  void adding.open()
  adding.isCopy = true
  return { adding, pump }
}

test('the list pages to its end, adds up its filters and clears them', async () => {
  growSite(demo.site.graph, { assets: 50, workOrders: 0, pms: 0 })
  const list = await openList()
  const { pages } = list
  expect(pages.rows).toHaveLength(20)
  while (pages.hasMore) await pages.showMore()
  expect(pages.rows).toHaveLength(pages.count!)

  const category = named('Pumps', 'CATEGORY').uuid
  list.text = ' sump '
  await list.search()
  await list.search({ category })
  await list.clearFilters()
  const first = { site_id: '12', per_page: '20', page_no: '1' }
  const queries = demo.sent('GET ppm/v3/asset/parents').map(({ query }) => query)
  expect(queries.slice(-3)).toEqual([{ ...first, name: 'sump' }, { ...first, name: 'sump', category }, first])
})

test('a blank asset needs a name and a location, outlasts a refusal, and reaches the list and the pickers', async () => {
  const list = await openList()
  const { adding } = list
  void list.addAsset()
  await adding.addAsset()
  adding.form.Name = 'Pump'
  await adding.addAsset()
  expect(told()).toEqual(['warning: Name is required.', 'warning: Location is mandotory'])

  const location = (adding.location = named<Location>('Basement', 'LOCATION'))
  const mend = demo.on(ADD, refusal('No.'))
  expect(await adding.addAsset()).toBeUndefined()
  mend()
  await answerDialog(await adding.addAsset())
  const body = { Name: 'Pump', location: location.uuid, created_by: 1, site_uuid: location.site_uuid }
  expect(demo.bodies(ADD)).toEqual([body, body])
  expect([list.pages.rows[0]?.asset.Name, site.ASSETS_DISP?.at(-1)?.Name]).toEqual(['Pump', 'Pump'])
})

test('a copy takes the vendors of its source, and nothing of its identity', async () => {
  const { adding, pump } = await withNewPump()
  await adding.addAsset()
  expect(told()).toContain('warning: Select an Asset to copy.')

  demo.on('GET ppm/v3/vendor/asset', success([{ uuid: 'v1' }, { uuid: 'v2' }]))
  adding.updateNewObject(pump)
  adding.updateNewObject((await adding.addAsset())!)
  const { site_uuid } = pump
  expect(demo.sent(ADD).at(-1)!.body).toEqual({
    Name: 'Pump COPY',
    vendor_uuid: ['v1', 'v2'],
    created_by: 1,
    site_uuid,
  })
  expect(adding.form.Name).toBe('Pump COPY 1')

  adding.isCopy = true
  adding.form.Name = ' '
  expect((await adding.addAsset())?.Name).toBe('Pump COPY')
})

test('vendors that cannot be read do not stop a copy, and that is told', async () => {
  const { adding, pump } = await withNewPump()
  demo.on('GET ppm/v3/vendor/asset', refusal('No.'))
  adding.updateNewObject(pump)
  expect(await adding.addAsset()).toMatchObject({ Name: 'Pump COPY' })
  expect(told()).toContain('warning: The asset was copied without its vendors.')
})

test('children are linked and unlinked, the list follows, and no relative is offered', async () => {
  const list = await openList()
  const listed = () => namesOf(list.pages.rows.find(({ asset }) => asset.Name === 'Diesel generator')?._children)
  const family = await started(new ChildAssetController({ formData: named('Diesel generator') }))
  void family.addChild()
  await answerDialog(named('Transformer'))
  expect(listed()).toEqual(['Generator engine', 'Transformer'])
  await family.dissociate(named('Transformer'))
  await waitUntilSettled()
  expect([listed(), namesOf(family.children.allRows)]).toEqual([['Generator engine'], ['Generator engine']])

  const engine = await started(new ChildAssetController({ formData: named('Generator engine') }))
  void engine.addChild()
  const offered = getTopmostDialogProps()!.list as (text: string) => Promise<Asset[]>
  expect([await offered('generator'), await offered('battery')]).toEqual([[], []])
  expect(namesOf(await offered('transformer'))).toEqual(['Transformer'])
  await answerDialog()

  // It lies in the engine, which lies in the generator: as its child, the generator would take all three off the list.
  const battery = await started(new ChildAssetController({ formData: named('Starter battery') }))
  void battery.addChild()
  await waitUntilSettled()
  expect(await (getTopmostDialogProps()!.list as typeof offered)('generator')).toEqual([])

  // A colleague may have made it one of the line since it was offered.
  expectLogged(/Look at it again/)
  await answerDialog(named('Diesel generator'))
  expect(demo.sent('POST ppm/v3/asset/child')).toHaveLength(1)
})

test.each([
  ['parent', '', ['Fire pump motor', 'Jockey pump']],
  ['all', '', []],
  ['all', 'Jockey pump', ['Fire pump', 'Jockey pump']],
])('deleting "%s" while "%s" is refused leaves %j', async (scope, refused, left) => {
  onSite('admin')
  const { graph } = demo.site
  const family = ['Fire pump', 'Fire pump motor', 'Jockey pump'].map((name) => named(name))
  demo.on('PUT ppm/v3/asset', ({ body }) =>
    body.Name === refused ? refusal('No.') : success(graph.update(graph.get('ASSET', body.uuid)!, body)),
  )
  const isGone = new AssetRemoval().deleteAsset(family[0]!)
  await answerDialog({ scope })
  expect([await isGone, namesOf(family.filter(({ uuid }) => graph.get('ASSET', uuid)))]).toEqual([!refused, left])
})

test('a vendor takes an asset once, and keeps one whose unlinking is refused', async () => {
  onSite('admin')
  const vendor = demo.site.graph.add('VENDOR', 'site', { Name: 'Acme' })
  const tab = await started(new AssetTabViewController(vendor))
  await tab.associate(named('Sump pump'))
  await tab.associate(named('Sump pump'))
  const mend = demo.on('POST ppm/v3/vendor/dissociate/asset', refusal('No.'))
  await tab.dissociate(named('Sump pump'))
  expect(namesOf(tab.linked.allRows)).toEqual(['Sump pump'])
  mend()
  await tab.dissociate(named('Sump pump'))
  expect([tab.linked.allRows, demo.site.graph.linked(vendor, 'ASSET')]).toEqual([[], []])
})

test('"All" replaces the labels unless it is refused, and names need labels of some size', async () => {
  const { labels } = await openList()
  labels.add(named('Lift A'))
  labels.category = named('Pumps', 'CATEGORY').uuid
  const mend = demo.on('GET ppm/v3/asset/search/display', refusal('No.'))
  await labels.takeCategory()
  expect(labels.printList).toHaveLength(1)
  mend()
  await labels.takeCategory()
  expect(labels.printList.map(({ Name }) => Name)).toEqual(['Booster pump set', 'Sump pump'])

  Object.assign(labels, { masked: true, wantedPerRow: 12 })
  expect(labels.perRow).toBe(12)
  labels.masked = false
  expect(labels.perRow).toBe(8)
})

test.each([
  [{ ...refusal('No.'), data: ['Row 3', 'Row 7'] }, 'error', ['Row 3', 'Row 7']],
  [refusal('Too large.'), 'error', ['Too large.']],
  [success([{ data: {} }, { data: {} }]), 'success', ['Assets imported: 2']],
])('an upload that is answered %j', async (reply, tone, lines) => {
  onSite('admin')
  demo.on('POST ppm/v3/asset/import', reply)
  const upload = new ImportAssetController()
  upload.take(new File(['x'], 'assets.xlsx'))
  await upload.submit()
  await waitUntilSettled()
  expect([upload.outcome, Boolean(upload.file)]).toEqual([{ tone, lines }, tone === 'error'])
})
