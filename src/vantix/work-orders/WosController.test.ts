import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { deepCopy } from '@/common/screen/deepCopy'
import { answerDialog, demo, waitUntilSettled, startController } from '@/common/testing/harness'
import type { PPMNode } from '../records/node'
import { openSiteAs } from './testing/openSiteAs'
import { WorkOrderViewController } from './WorkOrderViewController'
import { WosController } from './WosController'

const getNode = (label: string, name: string) => deepCopy(demo.site.graph.getByName(label, name)) as unknown as PPMNode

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
  const [{ query } = { query: {} }] = demo.getRequests(`GET ppm/v3/workorder/${path}`)
  const expectedQuery = { [`${label.toLowerCase()}_uuid`]: formData.uuid, ...(user && { user_id: user }) }
  expect(query).toMatchObject({ ...expectedQuery, breakdown: 'false', Status: 'OPEN', page_no: '1', per_page: '5' })
})

test('a moved, detached or deleted work order is removed from the list, but not if the service refused the change', async () => {
  await openSiteAs('admin')
  const list = await startController(
    new WosController({ formData: getNode('LOCATION', 'Pump room'), config: { parent_type: 'LOCATION' } }),
  )
  const [moved, relinked, detached, deleted] = list.pages.rows.map(({ wo }) => wo)
  const isListed = (wo = moved) => list.pages.rows.some((row) => row.wo.uuid === wo!.uuid)

  const openViewer = (wo = moved) =>
    startController(new WorkOrderViewController({ formData: wo!, type: 'WORK_ORDER_FORM' }))
  await (await openViewer(moved)).statusController.changeStatus('HOLD')
  await (await openViewer(relinked)).details.associateAsset(getNode('ASSET', 'Lift A'))
  await waitUntilSettled()
  expect([isListed(moved), isListed(relinked)]).toEqual([false, false])

  const restoreReply = demo.setReply('POST ppm/v3/workorder/dissociate/asset', refusal('No.'))
  await Promise.all([list.dissociateWorkOrder(detached!), answerDialog({})])
  expect(isListed(detached)).toBe(true)
  restoreReply()
  await Promise.all([list.dissociateWorkOrder(detached!), answerDialog({})])
  await Promise.all([list.deleteWorkOrder(deleted!), answerDialog({})])
  expect([isListed(detached), isListed(deleted)]).toEqual([false, false])
})
