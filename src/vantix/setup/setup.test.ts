import { httpError, refusal, success } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import {
  answerDialog,
  demo,
  expectLogged,
  getTopmostDialogProps,
  startController,
  waitOneTurn,
} from '@/common/testing/harness'
import { LANG } from '@/common/language/texts'
import type { Question } from '@/common/ui/dialogs/ask'
import { signInOnSite } from '../api/testing/signInOnSite'
import { site } from '../frame/siteCaches'
import { ConstantListController } from './categories/ConstantListController'
import { ChecklistsController } from './checklists/ChecklistsController'
import { InventorySettingsController } from './InventorySettingsController'
import { SiteClonerController } from './SiteClonerController'

test.each([
  ['category', 'category', undefined],
  ['ppm-category', 'category/ppm', 'ppmCategory'],
  ['compliance-category', 'category/compliance', 'complianceCategory'],
  ['amc-category', 'category/contract', 'amcCategory'],
] as const)(
  'a new %s is listed, keeps its author when renamed, and is offered by pickers',
  async (type, path, cache) => {
    signInOnSite('admin')
    const list = await startController(new ConstantListController(type))
    void list.openAddDialog()
    await answerDialog({ Name: 'Garden', Remark: 'Lawns' })
    expect(demo.getBodies(`POST ppm/v3/${path}`)).toMatchObject([
      { Name: 'Garden', Remark: 'Lawns', type, created_by: 1 },
    ])

    void list.openEditDialog(list.categories.allRows.at(-1)!)
    await answerDialog({ Name: 'Gardens', Remark: '' })
    expect(demo.getBodies(`PUT ppm/v3/${path}`)[0]).not.toHaveProperty('created_by')
    expect((cache ? site[cache] : list.table.matchingRows).map(({ Name }) => Name)).toContain('Gardens')
  },
)

test('an edited category is saved even while the save of another category is pending', async () => {
  signInOnSite('admin')
  const list = await startController(new ConstantListController('ppm-category'))
  const releaseReplies = demo.holdReplies('PUT ppm/v3/category/ppm')
  const saves = list.categories.allRows.slice(0, 2).map((category) => {
    void list.openEditDialog(category)
    return (getTopmostDialogProps()!.onSave as Question['onSave'])!({ Name: `${category.Name} 2`, Remark: '' })
  })
  await waitOneTurn()
  releaseReplies()
  await Promise.all(saves)
  expect(demo.getBodies('PUT ppm/v3/category/ppm')).toHaveLength(2)
})

async function openChecklists() {
  signInOnSite('admin')
  const list = await startController(new ChecklistsController())
  return { list, pump: list.pages.allRows.find(({ Name }) => Name === 'Pump inspection')! }
}

const getInstructionTitles = (ref_uuid?: string) =>
  demo.site.graph.findAll('INSTRUCTION', { ref_uuid }).map(({ title }) => title)

test('a double click clones a checklist once with its instructions, opens the clone, and the picker offers it until it is deleted', async () => {
  const { list, pump } = await openChecklists()
  await Promise.all([list.cloneChecklist(pump), list.cloneChecklist(pump)])
  const countOfferedClones = () => site.CHECKLISTS_DISP!.filter(({ Name }) => Name === 'Pump inspection Clone').length
  expect([list.openRecord?.Name, countOfferedClones()]).toEqual(['Pump inspection Clone', 1])
  expect(getInstructionTitles(list.openRecordUuid)).toEqual(getInstructionTitles(pump.uuid))
  expect(demo.getBodies('POST ppm/v3/inst').filter((body) => 'id' in body)).toEqual([])

  void list.deleteChecklist(list.openRecord!)
  await answerDialog({})
  expect([list.openRecord, countOfferedClones()]).toEqual([undefined, 0])
})

test.each(['GET ppm/v3/insts', 'POST ppm/v3/checklist'])('nothing is cloned when %s is refused', async (route) => {
  expectLogged(/No\./)
  const { list, pump } = await openChecklists()
  demo.setReply(route, refusal('No.'))
  await list.cloneChecklist(pump)
  expect([demo.site.graph.findAll('CHECKLIST').length, demo.getBodies('POST ppm/v3/inst')]).toEqual([3, []])
})

test('if some instructions of a clone could not be copied, the person can try them again', async () => {
  const { list, pump } = await openChecklists()
  const restoreReply = demo.setReply('POST ppm/v3/inst', ({ body }) =>
    body.type === 'number' ? refusal('No.') : success(body),
  )
  const cloned = list.cloneChecklist(pump)
  await vi.waitFor(() =>
    expect(getTopmostDialogProps()?.lines).toEqual([LANG.INSTRUCTIONS_NOT_COPIED, 'Motor current (A)']),
  )
  restoreReply()
  await answerDialog({})
  await cloned
  expect(getInstructionTitles(list.openRecordUuid)).toEqual(['Motor current (A)'])
})

test.each([
  [{ vendor_ref_site_id: 27, report_emails: { daily: ['x@y.z'] } }, ' a@b.c, d@e.f,', ['a@b.c', 'd@e.f']],
  [{}, '', []],
  [{}, 'a@b.c', ['a@b.c'], refusal('No settings found !')],
  [{}, 'a@b.c', ['a@b.c'], success({})],
])(
  'saving the alert addresses keeps the other settings %j',
  async (known, typed, inventory_stock_alerts, reply: object = known) => {
    signInOnSite('admin')
    demo.setReply('GET ppm/v3/sitesettings', () => reply)
    const form = await startController(new InventorySettingsController())
    form.emails = typed
    await form.saveEmails()
    const report_emails = { ...('report_emails' in known && known.report_emails), inventory_stock_alerts }
    expect(demo.getBodies('POST ppm/v3/sitesettings')).toEqual([
      { data: { ...known, report_emails, updated_by: 1, updated_at: expect.any(Number) } },
    ])
    expect(form.emails).toBe(inventory_stock_alerts.join(', '))
  },
)

test('settings that somebody else has changed meanwhile are kept', async () => {
  signInOnSite('admin')
  demo.setReply('GET ppm/v3/sitesettings', {
    vendor_ref_site_id: 27,
    report_emails: { inventory_stock_alerts: ['a@b.c'] },
  })
  const form = await startController(new InventorySettingsController())
  demo.setReply('GET ppm/v3/sitesettings', { report_emails: { inventory_stock_alerts: ['a@b.c', 'theirs@b.c'] } })
  form.emails = 'mine@b.c'
  await form.saveEmails()
  const { data } = demo.getBodies('POST ppm/v3/sitesettings')[0]!
  expect(data).toMatchObject({ report_emails: { inventory_stock_alerts: ['mine@b.c', 'theirs@b.c'] } })
  expect(data).not.toHaveProperty('vendor_ref_site_id')
  expect(form.emails).toBe('mine@b.c, theirs@b.c')
})

test.each([refusal('No.'), httpError(500)])('settings that could not be loaded are not overwritten', async (reply) => {
  signInOnSite('admin')
  expectLogged(/500|RequestFailed/)
  demo.setReply('GET ppm/v3/sitesettings', () => reply)
  await (await startController(new InventorySettingsController())).saveEmails()
  expect(demo.getBodies('POST ppm/v3/sitesettings')).toEqual([])
})

test('the cloner sends only validated JSON, and keeps the text after a refusal', async () => {
  signInOnSite('admin')
  const cloner = new SiteClonerController()
  const enterText = (text: string, isValidated = true) => {
    cloner.inputJson = text
    if (isValidated) cloner.validate()
    return cloner.canClone
  }
  expect([enterText(''), enterText('{a'), enterText('[1]'), enterText('[12]', false)]).toEqual([
    false,
    false,
    true,
    false,
  ])

  enterText('[{"pm": 1}]')
  const restoreReply = demo.setReply('POST ppm/v3/setup/sitecloner', refusal('No.'))
  await cloner.cloneSite()
  restoreReply()
  await cloner.cloneSite()
  expect([cloner.inputJson, ...demo.getBodies('POST ppm/v3/setup/sitecloner')]).toEqual(['', [{ pm: 1 }], [{ pm: 1 }]])
})
