import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { demo, started } from '@/common/testing/harness'
import { onSite } from '../api/testing/onSite'
import { loadSite } from '../frame/loadSite'
import { site } from '../frame/siteCaches'
import type { PPMNode } from '../records/node'
import { InfoController } from './InfoController'

const permissions = { create: true, read: true, update: true, delete: true }

async function open(type: string, values: object) {
  onSite('admin')
  await loadSite()
  const updates: unknown[][] = []
  const formData = { uuid: demo.site.graph.named('WORKORDER', 'Test the fire alarm').uuid, ...values } as PPMNode
  const info = await started(new InfoController({ formData, type, permissions }, (...given) => updates.push(given)))
  return { info, updates }
}

test.each([
  ['ASSET_FORM', { Make: 'x', Name: 'x', _ID: 1, constructor: 'x', location: 'x' }, ['Make', 'location'], []],
  ['WORK_ORDER_FORM', { Name: 'x', Type: 'PLANNED', Shift: '', Make: 'x' }, ['Shift'], ['Name']],
  ['VENDOR_FORM', { Name: 'x', Email: 'x', Address: 'x' }, ['Address'], ['Name', 'Email']],
])('the rows of a record of %s', async (type, values, rows, ownKeys) => {
  const { info } = await open(type, values)
  expect([info.rows.map(({ name }) => name), info.ownKeys]).toEqual([rows, ownKeys])
})

test('an edited field goes to the host with its definition; attaching and detaching without', async () => {
  const { info, updates } = await open('ASSET_FORM', { Make: 'Voltara' })
  const { Make, Condition } = site.allForms.ASSET_FORM!.mf
  info.onBlur('Make', 'Voltara', Make)
  info.onBlur('Make', 'Skyrise', Make)
  info.attachField(Condition!)
  info.detachField(Make!)
  expect(updates).toEqual([[{ Make: 'Skyrise' }, Make], [{ Condition: '' }], [{ Make: null }]])
})

test('a work order takes another asset only when the link is accepted', async () => {
  const { info, updates } = await open('WORK_ORDER_FORM', {})
  const lift = { uuid: demo.site.graph.named('ASSET', 'Lift A').uuid, Name: 'Lift A' }
  const mend = demo.on('PUT ppm/v3/workorder/associate/asset', refusal('No.'))
  await info.associateAsset(lift)
  expect([info.selectedAsset?.Name, updates]).toEqual(['Fire alarm panel', []])

  mend()
  await info.associateAsset(lift)
  expect([info.selectedAsset, updates]).toEqual([lift, [[{ asset_uuid: lift.uuid, Asset: 'Lift A' }]]])
})
