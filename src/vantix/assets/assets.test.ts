import { refusal, success } from '@demo/core/route'
import { growSite } from '@demo/maintenance/sampleGraph'
import { expect, test } from 'vitest'
import { deepCopy } from '@/common/screen/deepCopy'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { signInOnSite } from '../api/testing/signInOnSite'
import { site } from '../frame/siteCaches'
import type { Asset } from '../records/asset'
import type { Location } from '../records/location'
import { AssetMultiViewController } from './AssetMultiViewController'
import { ImportAssetController } from './ImportAssetController'
import { AssetRemoval } from './relations/AssetRemoval'
import { AssetTabViewController } from './relations/AssetTabViewController'
import { ChildAssetController } from './relations/ChildAssetController'

const ADD = 'POST ppm/v3/asset'
const getByName = <T = Asset>(Name: string, label = 'ASSET') => deepCopy(demo.site.graph.getByName(label, Name)) as T
const getNames = (assets: Asset[] = []) => assets.map(({ Name }) => Name)

function openList() {
  signInOnSite('admin')
  return startController(new AssetMultiViewController())
}

async function openCopyDialog() {
  const list = await openList()
  const { addDialog } = list
  Object.assign(addDialog, { form: { Name: 'Pump' }, location: getByName<Location>('Basement', 'LOCATION') })
  const pump = (await addDialog.addAsset())!
  void addDialog.open()
  addDialog.isCopy = true
  return { addDialog, pump }
}

test('the list loads all its pages, combines its filters and clears them', async () => {
  growSite(demo.site.graph, { assets: 50, workOrders: 0, pms: 0 })
  const list = await openList()
  const { pages } = list
  expect(pages.rows).toHaveLength(20)
  while (pages.hasMore) await pages.showMore()
  expect(pages.rows).toHaveLength(pages.count!)

  const category = getByName('Pumps', 'CATEGORY').uuid
  list.text = ' sump '
  await list.search()
  await list.search({ category })
  await list.clearFilters()
  const first = { site_id: '12', per_page: '20', page_no: '1' }
  const queries = demo.getRequests('GET ppm/v3/asset/parents').map(({ query }) => query)
  expect(queries.slice(-3)).toEqual([{ ...first, name: 'sump' }, { ...first, name: 'sump', category }, first])
})

test('a new asset needs a name and a location, can be saved after a refusal, and then appears in the list and in choices', async () => {
  const list = await openList()
  const { addDialog } = list
  void list.addAsset()
  await addDialog.addAsset()
  addDialog.form.Name = 'Pump'
  await addDialog.addAsset()
  expect(getShownMessages()).toEqual(['warning: Name is required.', 'warning: Location is mandotory'])

  const location = (addDialog.location = getByName<Location>('Basement', 'LOCATION'))
  const restoreReply = demo.setReply(ADD, refusal('No.'))
  expect(await addDialog.addAsset()).toBeUndefined()
  restoreReply()
  await answerDialog(await addDialog.addAsset())
  const body = { Name: 'Pump', location: location.uuid, created_by: 1, site_uuid: location.site_uuid }
  expect(demo.getBodies(ADD)).toEqual([body, body])
  expect([list.pages.rows[0]?.asset.Name, site.ASSETS_DISP?.at(-1)?.Name]).toEqual(['Pump', 'Pump'])
})

test('a copied asset has the vendors of its source, but not its ids', async () => {
  const { addDialog, pump } = await openCopyDialog()
  await addDialog.addAsset()
  expect(getShownMessages()).toContain('warning: Select an Asset to copy.')

  demo.setReply('GET ppm/v3/vendor/asset', success([{ uuid: 'v1' }, { uuid: 'v2' }]))
  addDialog.updateNewObject(pump)
  addDialog.updateNewObject((await addDialog.addAsset())!)
  const { site_uuid } = pump
  expect(demo.getRequests(ADD).at(-1)!.body).toEqual({
    Name: 'Pump COPY',
    vendor_uuid: ['v1', 'v2'],
    created_by: 1,
    site_uuid,
  })
  expect(addDialog.form.Name).toBe('Pump COPY 1')

  addDialog.isCopy = true
  addDialog.form.Name = ' '
  expect((await addDialog.addAsset())?.Name).toBe('Pump COPY')
})

test("an asset is copied without its vendors if they can't be loaded, and a warning says so", async () => {
  const { addDialog, pump } = await openCopyDialog()
  demo.setReply('GET ppm/v3/vendor/asset', refusal('No.'))
  addDialog.updateNewObject(pump)
  expect(await addDialog.addAsset()).toMatchObject({ Name: 'Pump COPY' })
  expect(getShownMessages()).toContain('warning: The asset was copied, but its vendors were not copied.')
})

test("linking and unlinking children updates the list, and relatives of the asset can't be chosen as children", async () => {
  const list = await openList()
  const getListedChildren = () =>
    getNames(list.pages.rows.find(({ asset }) => asset.Name === 'Diesel generator')?._children)
  const family = await startController(new ChildAssetController({ formData: getByName('Diesel generator') }))
  void family.addChild()
  await answerDialog(getByName('Transformer'))
  expect(getListedChildren()).toEqual(['Generator engine', 'Transformer'])
  await family.dissociate(getByName('Transformer'))
  await waitUntilSettled()
  expect([getListedChildren(), getNames(family.children.allRows)]).toEqual([['Generator engine'], ['Generator engine']])

  const engine = await startController(new ChildAssetController({ formData: getByName('Generator engine') }))
  void engine.addChild()
  const searchOffered = getTopmostDialogProps()!.list as (text: string) => Promise<Asset[]>
  expect([await searchOffered('generator'), await searchOffered('battery')]).toEqual([[], []])
  expect(getNames(await searchOffered('transformer'))).toEqual(['Transformer'])
  await answerDialog()

  // The battery is a child of the engine, and the engine is a child of the generator. If the generator became a child
  // of the battery, the list would show none of the three.
  const battery = await startController(new ChildAssetController({ formData: getByName('Starter battery') }))
  void battery.addChild()
  await waitUntilSettled()
  expect(await (getTopmostDialogProps()!.list as typeof searchOffered)('generator')).toEqual([])

  // A colleague may have made the generator an ancestor after it was offered.
  expectLogged(/Check the record/)
  await answerDialog(getByName('Diesel generator'))
  expect(demo.getRequests('POST ppm/v3/asset/child')).toHaveLength(1)
})

test.each([
  ['parent', '', ['Fire pump motor', 'Jockey pump']],
  ['all', '', []],
  ['all', 'Jockey pump', ['Fire pump', 'Jockey pump']],
])('deleting "%s" while the service refuses to delete "%s" leaves %j', async (scope, refused, left) => {
  signInOnSite('admin')
  const { graph } = demo.site
  const family = ['Fire pump', 'Fire pump motor', 'Jockey pump'].map((name) => getByName(name))
  demo.setReply('PUT ppm/v3/asset', ({ body }) =>
    body.Name === refused ? refusal('No.') : success(graph.update(graph.get('ASSET', body.uuid)!, body)),
  )
  const isGone = new AssetRemoval().deleteAsset(family[0]!)
  await answerDialog({ scope })
  expect([await isGone, getNames(family.filter(({ uuid }) => graph.get('ASSET', uuid)))]).toEqual([!refused, left])
})

test('an asset is linked to a vendor only once, and stays linked if the service refuses to unlink it', async () => {
  signInOnSite('admin')
  const vendor = demo.site.graph.add('VENDOR', 'site', { Name: 'Acme' })
  const tab = await startController(new AssetTabViewController(vendor))
  await tab.associate(getByName('Sump pump'))
  await tab.associate(getByName('Sump pump'))
  const restoreReply = demo.setReply('POST ppm/v3/vendor/dissociate/asset', refusal('No.'))
  await tab.dissociate(getByName('Sump pump'))
  expect(getNames(tab.linkedAssets.allRows)).toEqual(['Sump pump'])
  restoreReply()
  await tab.dissociate(getByName('Sump pump'))
  expect([tab.linkedAssets.allRows, demo.site.graph.getLinked(vendor, 'ASSET')]).toEqual([[], []])
})

test('"All" replaces the labels unless the service refuses, and labels with names have a minimum size', async () => {
  const { labelsController } = await openList()
  labelsController.add(getByName('Lift A'))
  labelsController.categoryUuid = getByName('Pumps', 'CATEGORY').uuid
  const restoreReply = demo.setReply('GET ppm/v3/asset/search/display', refusal('No.'))
  await labelsController.selectAllOfCategory()
  expect(labelsController.recordsToPrint).toHaveLength(1)
  restoreReply()
  await labelsController.selectAllOfCategory()
  expect(labelsController.recordsToPrint.map(({ Name }) => Name)).toEqual(['Booster pump set', 'Sump pump'])

  Object.assign(labelsController, { hidesNames: true, chosenPerRow: 12 })
  expect(labelsController.perRow).toBe(12)
  labelsController.hidesNames = false
  expect(labelsController.perRow).toBe(8)
})

test.each([
  [{ ...refusal('No.'), data: ['Row 3', 'Row 7'] }, 'error', ['Row 3', 'Row 7']],
  [refusal('Too large.'), 'error', ['Too large.']],
  [success([{ data: {} }, { data: {} }]), 'success', ['Assets imported: 2']],
])('the import shows the result of the reply %j', async (reply, tone, lines) => {
  signInOnSite('admin')
  demo.setReply('POST ppm/v3/asset/import', reply)
  const upload = new ImportAssetController()
  upload.selectFile(new File(['x'], 'assets.xlsx'))
  await upload.submit()
  await waitUntilSettled()
  expect([upload.uploadResult, Boolean(upload.file)]).toEqual([{ tone, lines }, tone === 'error'])
})
