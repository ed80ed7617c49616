import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { deepCopy } from '@/common/screen/copy'
import { answerDialog, demo, waitUntilSettled, startController } from '@/common/testing/harness'
import type { PPMNode } from '../records/node'
import { openSiteAs } from './testing/atSite'
import { WorkOrderViewController } from './WorkOrderViewController'
import { WosController } from './WosController'

const getNode = (label: string, name: string) => deepCopy(demo.site.graph.named(label, name)) as unknown as PPMNode

test.each([
  ['supervisor', 'ASSET', 'Fire pump', 'asset', undefined],
  ['groundstaff', 'ASSET', 'Fire pump', 'assigned/asset', '3'],
  ['supervisor', 'LOCATION', 'Pump room', 'location', undefined],
  ['groundstaff', 'LOCATION', 'Pump room', 'assigned/location', '3'],
  ['groundstaff', 'TEAM', 'Electrical', 'team', undefined],
] as const)('a %s lists the work orders of a %s', async (role, label, name, path, user) => {
  await openSiteAs(role)
  const formData = getNode(label, name)
  await startController(new WosController({ formData, config: label === 'ASSET' ? {} : { parent_type: label } }))
  const [{ query } = { query: {} }] = demo.sent(`GET ppm/v3/workorder/${path}`)
  const ofObject = { [`${label.toLowerCase()}_uuid`]: formData.uuid, ...(user && { user_id: user }) }
  expect(query).toMatchObject({ ...ofObject, breakdown: 'false', Status: 'OPEN', page_no: '1', per_page: '5' })
})

test('a row leaves when it was moved, detached or deleted, and not when that was refused', async () => {
  await openSiteAs('admin')
  const wos = await startController(
    new WosController({ formData: getNode('LOCATION', 'Pump room'), config: { parent_type: 'LOCATION' } }),
  )
  const [moved, relinked, detached, deleted] = wos.pages.rows.map(({ wo }) => wo)
  const has = (wo = moved) => wos.pages.rows.some((row) => row.wo.uuid === wo!.uuid)

  const view = (wo = moved) => startController(new WorkOrderViewController({ formData: wo!, type: 'WORK_ORDER_FORM' }))
  await (await view(moved)).statusController.changeStatus('HOLD')
  await (await view(relinked)).details.associateAsset(getNode('ASSET', 'Lift A'))
  await waitUntilSettled()
  expect([has(moved), has(relinked)]).toEqual([false, false])

  const restoreReply = demo.on('POST ppm/v3/workorder/dissociate/asset', refusal('No.'))
  await Promise.all([wos.dissociateWorkOrder(detached!), answerDialog({})])
  expect(has(detached)).toBe(true)
  restoreReply()
  await Promise.all([wos.dissociateWorkOrder(detached!), answerDialog({})])
  await Promise.all([wos.deleteWorkOrder(deleted!), answerDialog({})])
  expect([has(detached), has(deleted)]).toEqual([false, false])
})
