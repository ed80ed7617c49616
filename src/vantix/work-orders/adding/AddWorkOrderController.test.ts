import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { today } from '@/common/format/dates'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { storedLinkedSites } from '@/vantix/api/AuthService'
import type { Values } from '@/vantix/forms/fieldValues'
import { site } from '@/vantix/frame/siteCaches'
import type { PPMNode } from '@/vantix/records/node'
import { openSiteAs } from '../testing/openSiteAs'
import { WorkOrderMultiViewController } from '../WorkOrderMultiViewController'
import { AddWorkOrderController, type AddWorkOrderProps } from './AddWorkOrderController'

const ADD = 'POST ppm/v3/workorder'
const getNode = (label: string, name: string) => demo.site.graph.getByName(label, name) as unknown as PPMNode

async function createFilledForm(props: AddWorkOrderProps, values: Values = {}) {
  const form = await startController(new AddWorkOrderController(props))
  const all = { Name: 'Oil the gate', 'Due Date': today(), Type: 'PLANNED', Status: 'HOLD', Priority: 'Low', ...values }
  for (const [key, value] of Object.entries(all)) form.onBlur(key, value)
  return form
}

test.each([
  [false, { Name: ' ', Status: '' }, 'Fill these fields: Name, Status'],
  [false, { 'Due Date': '2020-01-01' }, "Due date can be today's date Or Greater than today!"],
  [true, { Type: '' }, 'Fill these fields: Breakdown Hours'],
])('breakdown %s with %j is not sent', async (breakdown, values, text) => {
  await openSiteAs('admin')
  expect(await (await createFilledForm({ breakdown }, values)).createWorkOrder()).toBeUndefined()
  expect(getShownMessages()).toEqual([`warning: ${text}`])
})

test('a refused work order can be sent again, gets the status "OPEN", and is then counted and opened by its list', async () => {
  await openSiteAs('admin')
  const list = await startController(new WorkOrderMultiViewController({ type: 'WORK_ORDER_FORM' }))
  const open = list.counts!.OPEN!
  const adding = list.addAndOpenWorkOrder()
  const form = await createFilledForm({})
  form.updateEmployee({ user_id: 3, name: 'Ravi', uuid: 'node' })
  const restoreReply = demo.setReply(ADD, refusal('No.'))
  expect(await form.createWorkOrder()).toBeUndefined()
  restoreReply()
  await answerDialog(await form.createWorkOrder())
  await adding
  await waitUntilSettled(list)

  const status_uuid = site.PPMSTATUS.OPEN!.uuid
  expect(demo.getRequests(ADD)[1]!.body).toMatchObject({ Status: 'OPEN', status_uuid, Assigned: [3], user_id: 'node' })
  expect([list.openRow?.wo.Name, list.counts?.OPEN]).toEqual(['Oil the gate', open + 1])
  list.close()
})

test('if the linked sites could not be loaded at the start, a work order waits for them', async () => {
  await openSiteAs('admin')
  storedLinkedSites.remove()
  const form = await createFilledForm({})
  expectLogged(/could not be loaded/)
  const restoreReply = demo.setReply('GET main/linkedsites', refusal('Not now.'))
  expect(await form.createWorkOrder()).toBeUndefined()
  expect(demo.getRequests(ADD)).toEqual([])
  restoreReply()
  await form.createWorkOrder()
  expect(demo.getBodies(ADD)).toMatchObject([{ site_uuid: getNode('ASSET', 'Lift A').site_uuid }])
})

test.each([
  ['ASSET', 'Lift A', 'Lift A', false],
  ['TEAM', 'Electrical', 'Fire pump', true],
  ['LOCATION', 'Basement', 'Fire pump', false],
])(
  'a breakdown with a past due date can be added from the list of an object: %s',
  async (label, name, asset, hasTeam) => {
    await openSiteAs('admin')
    const parentObj = getNode(label, name)
    const form = await createFilledForm(
      { breakdown: true, parentObj },
      { Type: '', 'Due Date': '2020-01-01', 'Breakdown Hours': 0 },
    )
    form.associateAsset(getNode('ASSET', 'Fire pump'))
    await form.createWorkOrder()
    const { body } = demo.getRequests('POST ppm/v3/breakdown')[0]!
    expect(body).toMatchObject({ 'Breakdown Hours': 0, Type: 'UNPLANNED', asset_uuid: getNode('ASSET', asset).uuid })
    expect(body.team_uuid).toBe(hasTeam ? parentObj.uuid : undefined)
  },
)

test('the PMs of an asset are loaded once, and a work order can be created from one of them', async () => {
  await openSiteAs('admin')
  const form = await startController(new AddWorkOrderController({ parentObj: getNode('ASSET', 'Lift A') }))
  for (const tab of ['pms', 'manual', 'pms'] as const) await form.showTab(tab)
  expect(demo.getRequests('GET ppm/v3/asset/pm')).toHaveLength(1)
  expect(form.pms.rows).toMatchObject([{ ass: 'Lift A', cat: 'Mechanical' }])

  form.selectedPm = form.pms.rows[0]
  expect(await form.createWorkOrder()).toMatchObject({ Name: 'Service the lift of tower A', Status: 'OPEN' })
})
