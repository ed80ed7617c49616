import { NO_REPLY } from '@demo/createDemoSite'
import { refusal, success } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { deepCopy } from '@/common/screen/deepCopy'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  signIn,
  startController,
  waitOneTurn,
} from '@/common/testing/harness'
import { site } from '../frame/siteCaches'
import { openPage, createLinkedSites } from '../frame/testing/openPage'
import { QrConfigController, type SaveAccess } from '../qr/QrConfigController'
import type { Asset } from '../records/asset'
import type { PPMField } from '../records/form'
import { AssetViewController } from './AssetViewController'
import type { AssetLabelsController } from './labels/AssetLabelsController'

const PUT = 'PUT ppm/v3/asset'
const COUNT = 'GET ppm/v3/asset/activebreakdowncount'
const MAKE = { id: 1, name: 'Make' } as PPMField
const CONDITION = { id: 2, name: 'Condition' } as PPMField

const getSentBodies = () => demo.getBodies(PUT)

async function openViewer() {
  signIn('admin')
  openPage('vantix/#!/site/12/location', createLinkedSites({ 3: true, 12: true }))
  const stored = demo.site.graph.getByName('ASSET', 'Fire pump')
  const hooks = { onSaved: vi.fn(), onDeleted: vi.fn() }
  const viewer = await startController(new AssetViewController({ asset: deepCopy(stored) as Asset }, hooks))
  return { viewer, stored, hooks }
}

test('edited info fields are kept after a renaming and a refusal, until they are sent with the whole record', async () => {
  const { viewer, stored } = await openViewer()
  const before = deepCopy(stored)
  await viewer.updateObject({ Make: 'Hydra' }, MAKE)
  await viewer.updateObject({ Condition: 'Poor' }, CONDITION)
  expect(getSentBodies()).toEqual([])

  await viewer.editor.save({ Name: 'Main pump' })
  const alwaysSent = { site_uuid: 'site-12', _fields: [MAKE, CONDITION] }
  expect(getSentBodies()).toEqual([{ uuid: stored.uuid, Name: 'Main pump', ...alwaysSent }])

  const restoreReply = demo.setReply(PUT, refusal('No.'))
  await viewer.updateObject({})
  expect(viewer.showSaveButton).toBe(true)

  restoreReply()
  await viewer.updateObject({})
  expect(getSentBodies().at(-1)).toEqual({
    ...before,
    updated_at: expect.any(String),
    Name: 'Main pump',
    Make: 'Hydra',
    Condition: 'Poor',
    ...alwaysSent,
  })
  expect(viewer.showSaveButton).toBe(false)

  await viewer.editor.save({ Description: 'New' })
  expect(getSentBodies().at(-1)).toEqual({
    ...alwaysSent,
    uuid: stored.uuid,
    Name: 'Main pump',
    Description: 'New',
    _fields: [],
  })
})

test('an update of the whole record contains values, pictures and settings that a colleague has changed meanwhile', async () => {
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

test('changing a switch sends the name too, but keeps the new name that a colleague has saved', async () => {
  const { viewer, stored } = await openViewer()
  stored.Name = 'Main pump'
  await viewer.editor.saveThenShowEdits({ _track_uptime: true })
  expect(stored).toMatchObject({ Name: 'Main pump', _track_uptime: true })
})

test('if the reply to a change is lost, the viewer shows the stored change and keeps unsaved edits', async () => {
  const { viewer } = await openViewer()
  await viewer.updateObject({ Make: 'Hydra' }, MAKE)
  expectLogged(/unreachable/)
  demo.setReply(PUT, (_, usual) => (usual(), NO_REPLY))
  await viewer.editor.saveThenShowEdits({ _access_config_accessibility: 'public' })
  await waitUntilSettled()
  expect(viewer.asset).toMatchObject({ _access_config_accessibility: 'public', Make: 'Hydra' })
})

test('a viewer that opens while the previous viewer is still saving shows the saved values', async () => {
  const { viewer, stored } = await openViewer()
  const asset = deepCopy(stored) as Asset
  const release = demo.holdReplies(PUT)
  const saving = viewer.editor.save({ Description: 'New' })
  await waitOneTurn()
  const next = new AssetViewController({ asset }, {})
  const shown = startController(next)
  release()
  await Promise.all([saving, shown])
  expect(next.asset.Description).toBe('New')
})

test('removing a field, changing the location and uploading a picture are saved at once', async () => {
  const { viewer, stored } = await openViewer()
  await viewer.updateObject({ Make: null })
  await viewer.updateObject({ location: demo.site.graph.getByName('LOCATION', 'Basement').uuid })
  await viewer.uploadImage(new File(['x'], 'new pump.png'))
  await waitUntilSettled()
  expect(stored).not.toHaveProperty('Make')
  expect(stored['Display Image']).toContain('uploads/')
  expect(viewer.assetState.location?.Name).toBe('Basement')
})

test('the label dialog of an asset that was opened outside the list of assets shows the current location and loads the categories', async () => {
  const { viewer, stored } = await openViewer()
  site.ASSETS_DISP = [{ uuid: stored.uuid, Name: 'Fire pump', loc: 'An earlier location' }]
  void viewer.openLabelDialog()
  await waitUntilSettled()
  const { recordsToPrint } = getTopmostDialogProps()!.labelsController as AssetLabelsController
  expect(recordsToPrint).toMatchObject([{ uuid: stored.uuid, loc: 'Pump room' }])
  expect(site.assetCategory).toBeDefined()
})

test('a picture that is uploaded after the viewer was closed is saved without the discarded edits', async () => {
  const { viewer, stored } = await openViewer()
  const { Make } = stored
  const arrive = demo.holdReplies('POST document/v1/society/:id/publicupload')
  const uploading = viewer.uploadImage(new File(['x'], 'new pump.png'))
  await viewer.updateObject({ Make: 'Hydra' }, MAKE)
  viewer.end()
  arrive()
  await uploading
  expect([stored.Make, getSentBodies()[0]?._fields, stored['Display Image']]).toEqual([
    Make,
    [],
    expect.stringContaining('uploads/'),
  ])
})

test('if the service refuses to delete an asset, the next save does not mark it as deleted', async () => {
  const { viewer, stored, hooks } = await openViewer()
  const restoreReply = demo.setReply(PUT, refusal('No.'))
  void viewer.deleteAsset()
  await answerDialog({})
  restoreReply()
  await viewer.updateObject({ Make: null })
  expect([stored.flag_deleted, hooks.onDeleted.mock.calls]).toEqual([undefined, []])

  void viewer.deleteAsset()
  await answerDialog({})
  expect([stored.flag_deleted, hooks.onDeleted.mock.calls.length]).toEqual([true, 1])
})

test('access settings are sent in the order of the features, and are not shown as saved if the service refuses them', async () => {
  const { viewer, stored } = await openViewer()
  void viewer.openAccessSettings()
  const config = new QrConfigController(viewer.asset, getTopmostDialogProps()!.onSave as SaveAccess)
  config.accessType = 'public'
  config.allowedFeatures.push('workorders', 'complaints')

  const restoreReply = demo.setReply(PUT, refusal('No.'))
  expect(await config.save()).toBe(false)
  expect(viewer.asset._access_config_accessibility).toBeUndefined()

  restoreReply()
  await config.save()
  expect(stored).toMatchObject({
    _access_config_accessibility: 'public',
    _access_config_allowed: ['info', 'complaints', 'workorders'],
  })
})

test("if the breakdown count can't be loaded, the previous count stays", async () => {
  demo.setReply(COUNT, success([2]))
  const { assetState } = (await openViewer()).viewer
  demo.setReply(COUNT, refusal('No.'))
  await assetState.loadActiveBreakdownCount()
  expect(assetState.activeBreakdownCount).toBe(2)
})

test('the shared link opens the current site, not the first site of the person who follows it', async () => {
  const { viewer } = await openViewer()
  expect(viewer.shareLink).toMatch(/vantix\/#!\/site\/12\/ast\/AST-1001$/)
})
