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
  started,
  told,
} from '@/common/testing/harness'
import { onSite } from '../api/testing/onSite'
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
  onSite('admin')
  await loadSite()
  const master = await started(new McViewerController({ objData: demo.site.graph.named('MASTER_COMPLIANCE', name) }))
  const hooks = { onSaved: master.currentSaved, onRenewed: master.readCurrent }
  const item = await started(new ComplianceViewController({ formData: master.current!, ...hooks }))
  return { master, item }
}

test('the checklist is saved whole with its score, and a bulk text keeps the answers of the keys that stay', async () => {
  const attributes = (await openMaster()).item.attributes!
  void attributes.editInBulk()
  await answerDialog({ keys: 'Exits are clear, Hydrants hold pressure,' })
  // Neither waits for the other, and neither may be lost.
  await Promise.all([attributes.change(2, { key: 'Drill held' }), attributes.addRow()])

  expect(demo.bodies('POST ppm/v3/compliance/attribute').at(-1)).toMatchObject({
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

test("a colleague's answer stays when another is given", async () => {
  const { item } = await openMaster()
  const [stored] = demo.site.graph.all('COMPLIANCE_ATTRIBUTE', { cmp_uuid: item.values.uuid })
  stored!.attribute = stored!.attribute.replace('"value":""', '"value":"IGNORE"')
  await item.attributes!.change(2, { value: 'YES' })
  expect(stored).toMatchObject({ score: '{"IGNORE":1,"YES":3,"NO":0}', total: 4 })
})

test('a checklist that could not be read cannot be overwritten', async () => {
  const mend = demo.on('GET ppm/v3/compliance', refusal('Not now.'))
  const { item } = await openMaster()
  expect([item.attributes, item.reason]).toEqual([undefined, 'Not now.'])
  mend()
  await item.load()
  expect(item.attributes?.list).toHaveLength(4)
})

test('only a new due date has the status judged anew', async () => {
  const { master, item } = await openMaster()
  await item.setFromDate(inDays(-5))
  await item.onBlur('Due Date', inDays(200))
  await waitUntilSettled()
  expect(demo.bodies('POST ppm/v3/action/complianceupdate')).toEqual([
    { uuid: item.values.uuid, 'Due Date': inDays(200), updated_at: expect.any(String) },
  ])
  expect([item.values.Status, master.current?.Status]).toEqual(['ACTIVE', 'ACTIVE'])
})

test('a renewal needs both dates, keeps the links, and becomes the current item', async () => {
  const { master, item } = await openMaster()
  const { uuid, asset_uuid, category_uuid, master_compliance_uuid } = item.values
  void item.openRenewal()
  await answerDialog({ from: today(), to: '' })
  expect(told()).toEqual(['warning: Provide both dates'])
  await answerDialog({ from: today(), to: inDays(365) })

  expect(demo.bodies('POST ppm/v3/compliance').map((body) => body.uuid)).toEqual([undefined])
  expect(master.current).toMatchObject({
    asset_uuid,
    category_uuid,
    master_compliance_uuid,
    from_date: today(),
    Status: 'ACTIVE',
  })
  expect(demo.site.graph.get('COMPLIANCE', uuid)?.Status).toBe('OPEN')
})

test('a renewal whose answer was lost shows as the current item', async () => {
  expectLogged(/unreachable/)
  const { master, item } = await openMaster()
  demo.on('POST ppm/v3/compliance', (_, usual) => (usual(), NO_REPLY))
  void item.openRenewal()
  await answerDialog({ from: today(), to: inDays(365) })
  expect(master.current).toMatchObject({ from_date: today(), 'Due Date': inDays(365) })
})

test('a master is added once, also when its first item is refused at first', async () => {
  onSite('admin')
  const list = await started(new ComplianceMultiViewController())
  void list.add()
  await answerDialog({ Name: 'Trade', start: inDays(1), due: today() })
  expect(told()).toEqual(['warning: Start date cannot be greater than due date'])

  const mend = demo.on('POST ppm/v3/compliance', refusal('No.'))
  await answerDialog({ Name: 'Trade', start: today(), due: today() })
  mend()
  await answerDialog({ Name: 'Trade licence', start: today(), due: today() })

  expect(demo.bodies('POST ppm/v3/mc')).toMatchObject([{ active: true, _auto_status_open: '-1440' }])
  const { uuid } = list.pages.rows.find(({ Name }) => Name === 'Trade licence')!
  expect(demo.site.graph.all('COMPLIANCE', { master_compliance_uuid: uuid })).toMatchObject([
    { Name: 'Trade licence', 'Start Date': today(), Status: 'ACTIVE' },
  ])
})

test('a master whose dialog was left while it was saved is not renamed by the next one', async () => {
  onSite('admin')
  const list = await started(new ComplianceMultiViewController())
  const save = (Name: string) => {
    const dialog = getTopmostDialogProps() as { onSave: (answers: object) => Promise<boolean> }
    return dialog.onSave({ Name, start: today(), due: today() })
  }
  void list.add()
  const left = save('Gas pipe')
  void list.add()
  expect([await left, await save('Crane')]).toEqual([true, true])
  expect(demo.bodies('POST ppm/v3/mc').map(({ Name }) => Name)).toEqual(['Gas pipe', 'Crane'])
})

test("a master's links send its whole record, and anything else only itself", async () => {
  const { master } = await openMaster()
  await master.editor.saveChange({ _auto_status_open: '-168' })
  await master.associateAsset(demo.site.graph.named('ASSET', 'Lift A') as Asset)
  expect(demo.bodies('PUT ppm/v3/mc').map(({ Name, _auto_status_open }) => [Name, _auto_status_open])).toEqual([
    [undefined, '-168'],
    [FIRE, '-168'],
  ])
})

test('the export runs from today to today unless told otherwise', async () => {
  onSite('admin')
  const open = vi.spyOn(window, 'open').mockReturnValue(window)
  void exportMc()
  await answerDialog({ from: inDays(1), to: '' })
  expect(told()).toEqual(['warning: From date cannot be greater than To date'])
  await answerDialog({ from: '', to: '' })
  expect(open.mock.calls.map(([address]) => address)).toEqual([
    expect.stringContaining(`from=${today()}&to=${today()}`),
  ])
})

test('the list searches with blanks, and a deletion takes its row and its count', async () => {
  onSite('admin')
  const list = await started(new ComplianceListController())
  list.text = 'fire safety'
  await list.search()
  const [first, ...others] = list.pages.rows.map(({ compliance }) => compliance)
  expect(others.map(({ Name }) => Name)).toEqual([FIRE, FIRE])

  const open = list.counts!.OPEN!
  const viewer = await started(new ComplianceViewController({ formData: first!, onDeleted: list.onDeleted }))
  void viewer.delete()
  await answerDialog({})
  expect([list.pages.rows.map(list.getRecord), list.counts!.OPEN]).toEqual([others, open - 1])
})

test("an item that is added for an asset is that asset's, and active", async () => {
  onSite('admin')
  await loadSite()
  const parentObj = demo.site.graph.named('ASSET', 'Lift A') as Asset
  const form = await started(new AddComplianceController({ parentObj, master: { uuid: 'm1' } }))
  form.onBlur('Name', 'Rope test')
  await form.onSubmitData()
  expect(told()).toEqual(['warning: Fill these fields: Due Date'])
  form.onBlur('Due Date', inDays(-1))
  expect(await form.onSubmitData()).toMatchObject({
    asset_uuid: parentObj.uuid,
    master_compliance_uuid: 'm1',
    Status: 'ACTIVE',
  })
})
