import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { today } from '@/common/format/dates'
import { answerDialog, demo, waitUntilSettled, started, told } from '@/common/testing/harness'
import type { Values } from '@/vantix/forms/fieldValues'
import { site } from '@/vantix/frame/siteCaches'
import type { PPMNode } from '@/vantix/records/node'
import { atSite } from '../testing/atSite'
import { WorkOrderMultiViewController } from '../WorkOrderMultiViewController'
import { AddWorkOrderController, type AddProps } from './AddWorkOrderController'

const ADD = 'POST ppm/v3/workorder'
const named = (label: string, name: string) => demo.site.graph.named(label, name) as unknown as PPMNode

async function filled(props: AddProps, values: Values = {}) {
  const form = await started(new AddWorkOrderController(props))
  const all = { Name: 'Oil the gate', 'Due Date': today(), Type: 'PLANNED', Status: 'HOLD', Priority: 'Low', ...values }
  for (const [key, value] of Object.entries(all)) form.onBlur(key, value)
  return form
}

test.each([
  [false, { Name: ' ', Status: '' }, 'Fill these fields: Name, Status'],
  [false, { 'Due Date': '2020-01-01' }, "Due date can be today's date Or Greater than today!"],
  [true, { Type: '' }, 'Fill these fields: Breakdown Hours'],
])('breakdown %s with %j is not sent', async (breakdown, values, text) => {
  await atSite('admin')
  expect(await (await filled({ breakdown }, values)).submit()).toBeUndefined()
  expect(told()).toEqual([`warning: ${text}`])
})

test('a work order outlasts a refusal, is sent as open, and its list counts and opens it', async () => {
  await atSite('admin')
  const list = await started(new WorkOrderMultiViewController({ type: 'WORK_ORDER_FORM' }))
  const open = list.counts!.OPEN!
  const adding = list.add()
  const form = await filled({})
  form.updateEmployee({ user_id: 3, name: 'Ravi', uuid: 'node' })
  const mend = demo.on(ADD, refusal('No.'))
  expect(await form.submit()).toBeUndefined()
  mend()
  await answerDialog(await form.submit())
  await adding
  await waitUntilSettled(list)

  const status_uuid = site.PPMSTATUS.OPEN!.uuid
  expect(demo.sent(ADD)[1]!.body).toMatchObject({ Status: 'OPEN', status_uuid, Assigned: [3], user_id: 'node' })
  expect([list.openRow?.wo.Name, list.counts?.OPEN]).toEqual(['Oil the gate', open + 1])
  list.close()
})

test.each([
  ['ASSET', 'Lift A', 'Lift A', false],
  ['TEAM', 'Electrical', 'Fire pump', true],
  ['LOCATION', 'Basement', 'Fire pump', false],
])('a breakdown of the past, added at a %s', async (label, name, asset, hasTeam) => {
  await atSite('admin')
  const parentObj = named(label, name)
  const form = await filled(
    { breakdown: true, parentObj },
    { Type: '', 'Due Date': '2020-01-01', 'Breakdown Hours': 0 },
  )
  form.associateAsset(named('ASSET', 'Fire pump'))
  await form.submit()
  const { body } = demo.sent('POST ppm/v3/breakdown')[0]!
  expect(body).toMatchObject({ 'Breakdown Hours': 0, Type: 'UNPLANNED', asset_uuid: named('ASSET', asset).uuid })
  expect(body.team_uuid).toBe(hasTeam ? parentObj.uuid : undefined)
})

test("an asset's PMs are read once, and one of them makes a work order", async () => {
  await atSite('admin')
  const form = await started(new AddWorkOrderController({ parentObj: named('ASSET', 'Lift A') }))
  for (const tab of ['pms', 'manual', 'pms'] as const) await form.showTab(tab)
  expect(demo.sent('GET ppm/v3/asset/pm')).toHaveLength(1)
  expect(form.pms.rows).toMatchObject([{ ass: 'Lift A', cat: 'Mechanical' }])

  form.selectedPm = form.pms.rows[0]
  expect(await form.submit()).toMatchObject({ Name: 'Service the lift of tower A', Status: 'OPEN' })
})
