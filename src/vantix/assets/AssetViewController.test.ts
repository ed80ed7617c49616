import { NO_REPLY } from '@demo/createDemoSite'
import { refusal, success } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { deepCopy } from '@/common/screen/copy'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  signIn,
  started,
  waitOneTurn,
} from '@/common/testing/harness'
import { openPage, sitesOf } from '../frame/testing/openPage'
import { QrConfigController, type SaveAccess } from '../qr/QrConfigController'
import type { Asset } from '../records/asset'
import type { PPMField } from '../records/form'
import { AssetViewController } from './AssetViewController'

const PUT = 'PUT ppm/v3/asset'
const COUNT = 'GET ppm/v3/asset/activebreakdowncount'
const MAKE = { id: 1, name: 'Make' } as PPMField
const CONDITION = { id: 2, name: 'Condition' } as PPMField

const bodies = () => demo.bodies(PUT)

async function openViewer() {
  signIn('admin')
  openPage('vantix/#!/site/12/location', sitesOf({ 3: true, 12: true }))
  const stored = demo.site.graph.named('ASSET', 'Fire pump')
  const hooks = { saved: vi.fn(), deleted: vi.fn() }
  const viewer = await started(new AssetViewController({ asset: deepCopy(stored) as Asset }, hooks))
  return { viewer, stored, hooks }
}

test('info fields are collected, outlast an edit of the name and a refusal, and go out with the whole record', async () => {
  const { viewer, stored } = await openViewer()
  const before = deepCopy(stored)
  await viewer.updateObject({ Make: 'Hydra' }, MAKE)
  await viewer.updateObject({ Condition: 'Poor' }, CONDITION)
  expect(bodies()).toEqual([])

  await viewer.editor.save({ Name: 'Main pump' })
  const withEach = { site_uuid: 'site-12', _fields: [MAKE, CONDITION] }
  expect(bodies()).toEqual([{ uuid: stored.uuid, Name: 'Main pump', ...withEach }])

  const mend = demo.on(PUT, refusal('No.'))
  await viewer.updateObject({})
  expect(viewer.showSaveButton).toBe(true)

  mend()
  await viewer.updateObject({})
  expect(bodies().at(-1)).toEqual({
    ...before,
    updated_at: expect.any(String),
    Name: 'Main pump',
    Make: 'Hydra',
    Condition: 'Poor',
    ...withEach,
  })
  expect(viewer.showSaveButton).toBe(false)

  await viewer.editor.save({ Description: 'New' })
  expect(bodies().at(-1)).toEqual({
    ...withEach,
    uuid: stored.uuid,
    Name: 'Main pump',
    Description: 'New',
    _fields: [],
  })
})

test("the whole record goes out with a colleague's values, pictures and settings", async () => {
  const { viewer, stored } = await openViewer()
  Object.assign(stored, {
    Make: 'Voltara',
    Photos: [...stored.Photos, 'theirs'],
    _custom_field_config: '{"1":{"accessability":"Private"}}',
  })
  const Photos = [...(viewer.asset.Photos as string[]), 'mine']
  await viewer.updateObject({ Photos }, { id: 3, name: 'Photos' } as PPMField)
  await viewer.updateObject({ _custom_field_config: { 2: { accessability: 'Public' } } })
  expect(stored).toMatchObject({ Make: 'Voltara', Photos: [...Photos, 'theirs'] })
  expect(JSON.parse(stored._custom_field_config)).toEqual({
    1: { accessability: 'Private' },
    2: { accessability: 'Public' },
  })
})

test("a switch keeps a colleague's new name, though the name goes with it", async () => {
  const { viewer, stored } = await openViewer()
  stored.Name = 'Main pump'
  await viewer.editor.saveChange({ _track_uptime: true })
  expect(stored).toMatchObject({ Name: 'Main pump', _track_uptime: true })
})

test('a change whose answer was lost is shown as it was stored, beside what is not saved yet', async () => {
  const { viewer } = await openViewer()
  await viewer.updateObject({ Make: 'Hydra' }, MAKE)
  expectLogged(/unreachable/)
  demo.on(PUT, (_, usual) => (usual(), NO_REPLY))
  await viewer.editor.saveChange({ _access_config_accessibility: 'public' })
  await waitUntilSettled()
  expect(viewer.asset).toMatchObject({ _access_config_accessibility: 'public', Make: 'Hydra' })
})

test('a viewer that opens while the one before still saves shows what was saved', async () => {
  const { viewer, stored } = await openViewer()
  const asset = deepCopy(stored) as Asset
  const release = demo.hold(PUT)
  const saving = viewer.editor.save({ Description: 'New' })
  await waitOneTurn()
  const next = new AssetViewController({ asset }, {})
  const shown = started(next)
  release()
  await Promise.all([saving, shown])
  expect(next.asset.Description).toBe('New')
})

test('a detached field, a new location and a picture are saved at once', async () => {
  const { viewer, stored } = await openViewer()
  await viewer.updateObject({ Make: null })
  await viewer.updateObject({ location: demo.site.graph.named('LOCATION', 'Basement').uuid })
  await viewer.uploadImage(new File(['x'], 'new pump.png'))
  await waitUntilSettled()
  expect(stored).not.toHaveProperty('Make')
  expect(stored['Display Image']).toContain('uploads/')
  expect(viewer.standing.location?.Name).toBe('Basement')
})

test('a picture that comes once its viewer was left brings nothing along that was discarded', async () => {
  const { viewer, stored } = await openViewer()
  const { Make } = stored
  const arrive = demo.hold('POST document/v1/society/:id/publicupload')
  const uploading = viewer.uploadImage(new File(['x'], 'new pump.png'))
  await viewer.updateObject({ Make: 'Hydra' }, MAKE)
  viewer.end()
  arrive()
  await uploading
  expect([stored.Make, bodies()[0]?._fields, stored['Display Image']]).toEqual([
    Make,
    [],
    expect.stringContaining('uploads/'),
  ])
})

test('a refused delete leaves no mark that the next save would carry', async () => {
  const { viewer, stored, hooks } = await openViewer()
  const mend = demo.on(PUT, refusal('No.'))
  void viewer.deleteAsset()
  await answerDialog({})
  mend()
  await viewer.updateObject({ Make: null })
  expect([stored.flag_deleted, hooks.deleted.mock.calls]).toEqual([undefined, []])

  void viewer.deleteAsset()
  await answerDialog({})
  expect([stored.flag_deleted, hooks.deleted.mock.calls.length]).toEqual([true, 1])
})

test('access settings keep the order of the features, and are not taken for stored when refused', async () => {
  const { viewer, stored } = await openViewer()
  void viewer.openAccessSettings()
  const config = new QrConfigController(viewer.asset, getTopmostDialogProps()!.onSave as SaveAccess)
  config.accessibility = 'public'
  config.allowed.push('workorders', 'complaints')

  const mend = demo.on(PUT, refusal('No.'))
  expect(await config.save()).toBe(false)
  expect(viewer.asset._access_config_accessibility).toBeUndefined()

  mend()
  await config.save()
  expect(stored).toMatchObject({
    _access_config_accessibility: 'public',
    _access_config_allowed: ['info', 'complaints', 'workorders'],
  })
})

test('a refused count leaves the last one', async () => {
  demo.on(COUNT, success([2]))
  const { standing } = (await openViewer()).viewer
  demo.on(COUNT, refusal('No.'))
  await standing.getActiveBreakdowns()
  expect(standing.activeBreakdowns).toBe(2)
})

test('the shared link leads to this site, not to the first one of whoever opens it', async () => {
  const { viewer } = await openViewer()
  expect(viewer.shareLink).toMatch(/vantix\/#!\/site\/12\/ast\/AST-1001$/)
})
