import { describe, expect, test, vi } from 'vitest'
import { refusal, success } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { LANG } from '@/common/language/texts'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { dialogs } from '@/common/ui/dialogs/openDialog'
import type { PM, PMRow } from '../records/pm'
import { AddScheduleController } from '../schedules/AddScheduleController'
import { openSiteAs } from '../work-orders/testing/openSiteAs'
import { AddPmsController } from './adding/AddPmsController'
import { SetupPmController } from './bulk/SetupPmController'
import { UpdateItemsController } from './bulk/UpdateItemsController'
import { CalenderViewCompController } from './calendar/CalenderViewCompController'
import { downloadWoReport } from './editor/downloadWoReport'
import { EditPmsController } from './editor/EditPmsController'
import { PmsController } from './PmsController'

const PUMP = 'Weekly check of the fire pump'
const findNode = (label: string, name: string) => demo.site.graph.getByName(label, name)
const findPm = (name: string) => findNode('PM', name) as unknown as PM

test('the service filters the list, and a deleted PM is removed from it', async () => {
  await openSiteAs('admin')
  const list = await startController(new PmsController())
  await list.getPm({ frequency: 'Yearly', asset_name: ' transformer ' })
  expect(list.pages.rows.map(({ pm }) => pm.Name)).toEqual(['Test the transformer oil'])
  await list.clearFilters()
  const count = list.pages.count!
  list.closeAndRemoveFromList(findPm(PUMP))
  expect([list.pages.rows.length, list.pages.count]).toEqual([count - 1, count - 1])
})

describe('a copy', () => {
  async function openCopyForm(asset = 'Lift B') {
    await openSiteAs('admin')
    Object.assign(findPm(PUMP), { _log_forms: [901] })
    const form = await startController(new AddPmsController(findNode('ASSET', asset), () => {}))
    form.isCopy = true
    form.updateNewObject(form.pms.allRows.find(({ Name }) => Name === PUMP)!)
    return form
  }

  test.each([
    ['Lift B', true, undefined],
    ['Lift B', false, undefined],
    ['Fire pump', true, [901]],
  ])('for %s includes asset, category and schedules: %s, and log books: %j', async (asset, wanted, books) => {
    const form = await openCopyForm(asset)
    Object.assign(form.selectedCloneConfig, { asset: wanted, schedules: wanted, category: wanted })
    await Promise.all([form.submit(), form.submit()])
    const [pm, secondCopy] = demo.site.graph.findAll('PM', { Name: `${PUMP} COPY` })
    const crons = demo.site.graph.findAll('SCHEDULE', { pm_uuid: pm!.uuid }).map(({ cron }) => cron)
    expect(secondCopy).toBeUndefined()
    expect([pm!.asset_uuid, pm!.category_uuid, crons]).toEqual(
      wanted ? [findNode('ASSET', asset).uuid, findPm(PUMP).category_uuid, ['0 9 * * 1']] : [undefined, undefined, []],
    )
    expect(pm!._log_forms ?? undefined, 'which nobody could fill in for another asset').toEqual(books)
  })

  test("is not created if the schedules can't be loaded", async () => {
    expectLogged(/Busy/)
    const form = await openCopyForm()
    demo.setReply('GET ppm/v3/schedule/pm', refusal('Busy'))
    await form.submit()
    expect([demo.site.graph.findAll('PM', { Name: form.Name }), getShownMessages()]).toEqual([[], ['error: Busy']])
  })
})

describe('the editor', () => {
  test('keeps the changes of colleagues, and removes the log books when the asset changes', async () => {
    await openSiteAs('admin')
    const pm = Object.assign(findPm(PUMP), { _log_forms: [901] })
    let row: PMRow | undefined
    const props = { pm: { pm }, conf: { load_schedules: true } }
    const viewer = await startController(new EditPmsController(props, { onChanged: (changed) => (row = changed) }))
    const [firstAssignee] = pm.Assigned as number[]
    Object.assign(pm, { Description: 'By somebody else', Assigned: [firstAssignee, 11] })
    await viewer.removeEmployee(firstAssignee!)
    expect(pm).toMatchObject({ Assigned: [11], Description: 'By somebody else', wo_restriction_time: 1 })

    await viewer.associateAsset(findNode('ASSET', 'Lift B') as unknown as PM)
    expect([pm.asset_uuid, pm._log_forms]).toEqual([findNode('ASSET', 'Lift B').uuid, undefined])
    expect(row).toMatchObject({ asset: { Name: 'Lift B' }, schedules: [{ cron: '0 9 * * 1' }] })
    pm.asset_uuid = findNode('ASSET', 'Fire pump').uuid
    await viewer.associateAsset(findNode('ASSET', 'Lift B') as unknown as PM)
    expect(pm.asset_uuid, 'where a colleague has linked another').toBe(findNode('ASSET', 'Lift B').uuid)

    const page = { location: { replace: vi.fn() }, close: vi.fn() }
    vi.spyOn(window, 'open').mockReturnValue(page as unknown as Window)
    await viewer.createWoNow()
    const address = new RegExp(`#!/site/\\d+/wo/${findNode('WORKORDER', PUMP)['Sequence No']}$`)
    expect(page.location.replace.mock.calls).toEqual([[expect.stringMatching(address)]])
  })

  test('a schedule is shown as stored if only the response was lost, so that nobody adds it twice', async () => {
    expectLogged(/unreachable/)
    await openSiteAs('admin')
    const viewer = await startController(
      new EditPmsController({ pm: { pm: findPm(PUMP) }, conf: { load_schedules: true } }),
    )
    const dialog = await startController(new AddScheduleController({ activePm: viewer.row, options: { isNew: true } }))
    demo.setReply('POST ppm/v3/schedule/pm', (_, usual) => (usual(), NO_REPLY))
    await dialog.updateScheduleExpression(dialog.forms[1]!)
    await waitUntilSettled()
    expect(viewer.row.schedules).toMatchObject([{ cron: '0 9 * * 1' }, { cron: '0 9 * * *' }])
    expect(dialog.forms.map(({ stored }) => stored?.cron)).toEqual(['0 9 * * 1', undefined, '0 9 * * *'])
  })

  test('the dialog for schedules contains the schedule that a colleague has added meanwhile', async () => {
    await openSiteAs('admin')
    const viewer = await startController(new EditPmsController({ pm: { pm: findPm(PUMP), schedules: [] } }))
    void viewer.showScheduleOptions({ isNew: true })
    await dialogs[0]!.loadView()
    expect(dialogs[0]!.props.activePm).toMatchObject({ schedules: [{ cron: '0 9 * * 1' }] })
  })

  test('a change to a deleted PM is not sent, and shows one error', async () => {
    expectLogged(/no longer in the list/)
    await openSiteAs('admin')
    const viewer = await startController(new EditPmsController({ pm: { pm: findPm(PUMP) } }))
    demo.setReply('GET ppm/v3/pm/all', success([]))
    await waitUntilSettled(await viewer.removeEmployee(11))
    expect([demo.getBodies('PUT ppm/v3/pm'), getShownMessages()]).toEqual([[], [`error: ${LANG.RECORD_HAS_GONE}`]])
  })

  test.each([
    ['2024-04-03', []],
    ['2024-04-04', ['warning: Max 3 Months report can be exported']],
    ['2023-12-31', ['warning: From date should be less than to date']],
  ])('a report from 1 January 2024 to %s', async (to, warnings) => {
    await openSiteAs('admin')
    const open = vi
      .spyOn(window, 'open')
      .mockClear()
      .mockReturnValue({} as Window)
    void downloadWoReport(findPm(PUMP))
    await answerDialog({ from: '2024-01-01', to })
    expect([getShownMessages(), open.mock.calls.length]).toEqual([warnings, 1 - warnings.length])
  })
})

test("the calendar shows future work orders only on request, and can't open them", async () => {
  await openSiteAs('admin')
  const calendar = await startController(new CalenderViewCompController())
  calendar.period.movePeriod(2)
  expect((await waitUntilSettled(calendar)).events).toEqual([])
  calendar.changeInputsAndReload({ future_wo: true })
  calendar.eventClicked((await waitUntilSettled(calendar)).events[0]!)
  expect(getShownMessages()).toEqual(['warning: Work order not yet created'])
})

describe('the bulk tools', () => {
  test('create a PM for each pair of a found asset and a picked checklist', async () => {
    await openSiteAs('admin')
    const setup = await startController(new SetupPmController(() => {}))
    setup.assets.toggle(setup.assets.allRows[0]!)
    setup.assets.search = 'roof tank'
    setup.assets.setAllPicked(true)
    setup.checklists.toggle(findNode('CHECKLIST', 'Pump inspection') as unknown as PM)
    setup.scheduleHost.schedules = [{ cron: '0 5 2 * *' }]
    await setup.onSubmit()
    const createdPms = demo.site.graph.findAll('PM', { Name: 'Pump inspection' })
    expect(createdPms.map(({ asset_uuid }) => asset_uuid)).toEqual(setup.assets.rows.map(({ uuid }) => uuid))
    expect([demo.site.graph.findAll('SCHEDULE', { cron: '0 5 2 * *' }).length, setup.newPmCount]).toEqual([4, 0])
  })

  test('ask for PMs, a field and a value before they change anything', async () => {
    await openSiteAs('admin')
    const update = new UpdateItemsController(() => {})
    await update.items.reload()
    const pm = findPm(PUMP)
    update.setNextView()
    update.items.toggle(pm)
    for (let press = 0; press < 3; press++) update.setNextView()
    Object.assign(update.fields.Name, { is_selected: true, update_type: 'replace', value: ' ' })
    update.setNextView()
    expect([getShownMessages().length, update.view]).toEqual([3, 'select-fields'])

    update.fields.Name.value = 'Pump round'
    update.setNextView()
    await update.onSubmit()
    expect([pm.Name, update.items.pickedIds]).toEqual(['Pump round', []])
  })
})
