import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test, vi } from 'vitest'
import { addnoofdays, getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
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
import { loadSite } from '../frame/loadSite'
import type { Asset } from '../records/asset'
import { AddComplianceController } from './AddComplianceController'
import { ComplianceListController } from './ComplianceListController'
import { ComplianceViewController } from './ComplianceViewController'
import { ComplianceMultiViewController } from './masters/ComplianceMultiViewController'
import { exportMc } from './masters/exportMc'
import { McViewerController } from './masters/McViewerController'

const inDays = (days: number) => getYMD(addnoofdays(new Date(), days))
const FIRE = 'Fire safety certificate'

async function openMaster(name = FIRE) {
  signInOnSite('admin')
  await loadSite()
  const master = await startController(
    new McViewerController({ objData: demo.site.graph.getByName('MASTER_COMPLIANCE', name) }),
  )
  const hooks = { onSaved: master.onCurrentItemSaved, onRenewed: master.loadCurrentItem }
  const item = await startController(new ComplianceViewController({ formData: master.currentItem!, ...hooks }))
  return { master, item }
}

test('saves the whole checklist with its score, and a bulk edit keeps the answers of unchanged questions', async () => {
  const attributes = (await openMaster()).item.attributes!
  void attributes.editInBulk()
  await answerDialog({ keys: 'Exits are clear, Hydrants hold pressure,' })
  // Both changes are made at the same time, and neither must be lost.
  await Promise.all([attributes.updateRow(2, { key: 'Drill held' }), attributes.addRow()])

  expect(demo.getBodies('POST ppm/v3/compliance/attribute').at(-1)).toMatchObject({
    attribute: JSON.stringify([
      { key: 'Exits are clear', value: 'NO' },
      { key: 'Hydrants hold pressure', value: 'YES' },
      { key: 'Drill held', value: '' },
      { key: 'Attribute 4', value: '' },
    ]),
    score: '{"IGNORE":0,"YES":1,"NO":1}',
    total: 4,
  })
})

test('names that are added at the end of the bulk edit change no other answer', async () => {
  const { item } = await openMaster()
  const attributes = item.attributes!
  const keptAttributes = [
    { key: 'Valves, sprinklers', value: 'YES' },
    { key: 'Signs are lit', value: 'NO' },
    { key: 'Signs are lit', value: 'YES' },
  ]
  const [stored] = demo.site.graph.findAll('COMPLIANCE_ATTRIBUTE', { cmp_uuid: item.values.uuid })
  stored!.attribute = JSON.stringify(keptAttributes)
  await item.load()
  void attributes.editInBulk()
  await answerDialog({ keys: 'Valves, sprinklers, Signs are lit, Signs are lit , Doors close, Signs are lit' })
  const addedAttributes = ['Doors close', 'Signs are lit'].map((key) => ({ key, value: '' }))
  expect(JSON.parse(stored!.attribute)).toEqual([...keptAttributes, ...addedAttributes])
})

test('a refused bulk edit is sent again if the person adds the same names again', async () => {
  const attributes = (await openMaster()).item.attributes!
  const keys = 'Exits are clear, Drill held'
  const addNames = () => Promise.all([attributes.editInBulk(), answerDialog({ keys })])
  const restoreReply = demo.setReply('POST ppm/v3/compliance/attribute', refusal('No.'))
  await addNames()
  restoreReply()
  await addNames()
  expect(demo.getRequests('POST ppm/v3/compliance/attribute')).toHaveLength(2)
  expect(attributes.editor.unsavedKeys).toEqual([])
})

test("keeps a colleague's answer when the person answers another question", async () => {
  const { item } = await openMaster()
  const [stored] = demo.site.graph.findAll('COMPLIANCE_ATTRIBUTE', { cmp_uuid: item.values.uuid })
  stored!.attribute = stored!.attribute.replace('"value":""', '"value":"IGNORE"')
  await item.attributes!.updateRow(2, { value: 'YES' })
  expect(stored).toMatchObject({ score: '{"IGNORE":1,"YES":3,"NO":0}', total: 4 })
})

test('a checklist that could not be loaded can not be overwritten', async () => {
  const restoreReply = demo.setReply('GET ppm/v3/compliance', refusal('Not now.'))
  const { item } = await openMaster()
  expect([item.attributes, item.reason]).toEqual([undefined, 'Not now.'])
  restoreReply()
  await item.load()
  expect(item.attributes?.list).toHaveLength(4)
})

test('recalculates the status only after a change of the due date', async () => {
  const { master, item } = await openMaster()
  await item.setFromDate(inDays(-5))
  await item.onBlur('Due Date', inDays(200))
  await waitUntilSettled()
  expect(demo.getBodies('POST ppm/v3/action/complianceupdate')).toEqual([
    { uuid: item.values.uuid, 'Due Date': inDays(200), updated_at: expect.any(String) },
  ])
  expect([item.values.Status, master.currentItem?.Status]).toEqual(['ACTIVE', 'ACTIVE'])
})

test('a renewal needs both dates, keeps the linked records, and becomes the current item', async () => {
  const { master, item } = await openMaster()
  const { uuid, asset_uuid, category_uuid, master_compliance_uuid } = item.values
  void item.openRenewalDialog()
  await answerDialog({ from: today(), to: '' })
  expect(getShownMessages()).toEqual(['warning: Provide both dates'])
  await answerDialog({ from: today(), to: inDays(365) })

  expect(demo.getBodies('POST ppm/v3/compliance').map((body) => body.uuid)).toEqual([undefined])
  expect(master.currentItem).toMatchObject({
    asset_uuid,
    category_uuid,
    master_compliance_uuid,
    from_date: today(),
    Status: 'ACTIVE',
  })
  expect(demo.site.graph.get('COMPLIANCE', uuid)?.Status).toBe('OPEN')
})

test('shows a renewed item as the current one even if the response was lost', async () => {
  expectLogged(/unreachable/)
  const { master, item } = await openMaster()
  demo.setReply('POST ppm/v3/compliance', (_, usual) => (usual(), NO_REPLY))
  void item.openRenewalDialog()
  await answerDialog({ from: today(), to: inDays(365) })
  expect(master.currentItem).toMatchObject({ from_date: today(), 'Due Date': inDays(365) })
})

test('adds a master compliance only once, even if its first item is refused at first', async () => {
  signInOnSite('admin')
  const list = await startController(new ComplianceMultiViewController())
  void list.add()
  await answerDialog({ Name: 'Trade', start: inDays(1), due: today() })
  expect(getShownMessages()).toEqual(['warning: Start date cannot be greater than due date'])

  const restoreReply = demo.setReply('POST ppm/v3/compliance', refusal('No.'))
  await answerDialog({ Name: 'Trade', start: today(), due: today() })
  restoreReply()
  await answerDialog({ Name: 'Trade licence', start: today(), due: today() })

  expect(demo.getBodies('POST ppm/v3/mc')).toMatchObject([{ active: true, _auto_status_open: '-1440' }])
  const { uuid } = list.pages.rows.find(({ Name }) => Name === 'Trade licence')!
  expect(demo.site.graph.findAll('COMPLIANCE', { master_compliance_uuid: uuid })).toMatchObject([
    { Name: 'Trade licence', 'Start Date': today(), Status: 'ACTIVE' },
  ])
})

test('a new dialog does not rename the master compliance that a closed dialog is still saving', async () => {
  signInOnSite('admin')
  const list = await startController(new ComplianceMultiViewController())
  const save = (Name: string) => {
    const dialog = getTopmostDialogProps() as { onSave: (answers: object) => Promise<boolean> }
    return dialog.onSave({ Name, start: today(), due: today() })
  }
  void list.add()
  const left = save('Gas pipe')
  void list.add()
  expect([await left, await save('Crane')]).toEqual([true, true])
  expect(demo.getBodies('POST ppm/v3/mc').map(({ Name }) => Name)).toEqual(['Gas pipe', 'Crane'])
})

test('sends the whole master compliance if its asset changes, and otherwise only the changed value', async () => {
  const { master } = await openMaster()
  await master.editor.saveThenShowEdits({ _auto_status_open: '-168' })
  await master.associateAsset(demo.site.graph.getByName('ASSET', 'Lift A') as Asset)
  expect(demo.getBodies('PUT ppm/v3/mc').map(({ Name, _auto_status_open }) => [Name, _auto_status_open])).toEqual([
    [undefined, '-168'],
    [FIRE, '-168'],
  ])
})

test('exports only today if no dates are entered', async () => {
  signInOnSite('admin')
  const open = vi.spyOn(window, 'open').mockReturnValue(window)
  void exportMc()
  await answerDialog({ from: inDays(1), to: '' })
  expect(getShownMessages()).toEqual(['warning: From date cannot be greater than To date'])
  await answerDialog({ from: '', to: '' })
  expect(open.mock.calls.map(([address]) => address)).toEqual([
    expect.stringContaining(`from=${today()}&to=${today()}`),
  ])
})

test('the search text may contain spaces, and a deletion removes the row and updates the count', async () => {
  signInOnSite('admin')
  const list = await startController(new ComplianceListController())
  list.text = 'fire safety'
  await list.search()
  const [first, ...others] = list.pages.rows.map(({ compliance }) => compliance)
  expect(others.map(({ Name }) => Name)).toEqual([FIRE, FIRE])

  const open = list.statusCounts!.OPEN!
  const viewer = await startController(
    new ComplianceViewController({ formData: first!, onDeleted: list.closeAndRemoveFromList }),
  )
  void viewer.delete()
  await answerDialog({})
  expect([list.pages.rows.map(list.getRecord), list.statusCounts!.OPEN]).toEqual([others, open - 1])
})

test('an item that is added for an asset is linked to this asset and is active', async () => {
  signInOnSite('admin')
  await loadSite()
  const parentObj = demo.site.graph.getByName('ASSET', 'Lift A') as Asset
  const form = await startController(new AddComplianceController({ parentObj, master: { uuid: 'm1' } }))
  form.onBlur('Name', 'Rope test')
  await form.onSubmitData()
  expect(getShownMessages()).toEqual(['warning: Fill these fields: Due Date'])
  form.onBlur('Due Date', inDays(-1))
  expect(await form.onSubmitData()).toMatchObject({
    asset_uuid: parentObj.uuid,
    master_compliance_uuid: 'm1',
    Status: 'ACTIVE',
  })
})
