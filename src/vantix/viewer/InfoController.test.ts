import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { demo, startController } from '@/common/testing/harness'
import { signInOnSite } from '../api/testing/signInOnSite'
import { loadSite } from '../frame/loadSite'
import { site } from '../frame/siteCaches'
import type { PPMNode } from '../records/node'
import { InfoController } from './InfoController'

const permissions = { create: true, read: true, update: true, delete: true }

async function openInfo(type: string, values: object) {
  signInOnSite('admin')
  await loadSite()
  const updates: unknown[][] = []
  const formData = { uuid: demo.site.graph.getByName('WORKORDER', 'Test the fire alarm').uuid, ...values } as PPMNode
  const info = await startController(
    new InfoController({ formData, type, permissions }, (...update) => updates.push(update)),
  )
  return { info, updates }
}

test.each([
  ['ASSET_FORM', { Make: 'x', Name: 'x', _ID: 1, constructor: 'x', location: 'x' }, ['Make', 'location'], []],
  ['WORK_ORDER_FORM', { Name: 'x', Type: 'PLANNED', Shift: '', Make: 'x' }, ['Shift'], ['Name']],
  ['VENDOR_FORM', { Name: 'x', Email: 'x', Address: 'x' }, ['Address'], ['Name', 'Email']],
])('shows the fields of a record of %s', async (type, values, rows, headerKeys) => {
  const { info } = await openInfo(type, values)
  expect([info.rowFields.map(({ name }) => name), info.headerKeys]).toEqual([rows, headerKeys])
})

test('passes an edited field to the host with its definition, but added and removed fields without', async () => {
  const { info, updates } = await openInfo('ASSET_FORM', { Make: 'Voltara' })
  const { Make, Condition } = site.allForms.ASSET_FORM!.mf
  info.onBlur('Make', 'Voltara', Make)
  info.onBlur('Make', 'Skyrise', Make)
  info.attachField(Condition!)
  info.detachField(Make!)
  expect(updates).toEqual([[{ Make: 'Skyrise' }, Make], [{ Condition: '' }], [{ Make: null }]])
})

test('shows another asset for a work order only when the service has accepted it', async () => {
  const { info, updates } = await openInfo('WORK_ORDER_FORM', {})
  const lift = { uuid: demo.site.graph.getByName('ASSET', 'Lift A').uuid, Name: 'Lift A' }
  const restoreReply = demo.setReply('PUT ppm/v3/workorder/associate/asset', refusal('No.'))
  await info.associateAsset(lift)
  expect([info.selectedAsset?.Name, updates]).toEqual(['Fire alarm panel', []])

  restoreReply()
  await info.associateAsset(lift)
  expect([info.selectedAsset, updates]).toEqual([lift, [[{ asset_uuid: lift.uuid, Asset: 'Lift A' }]]])
})
