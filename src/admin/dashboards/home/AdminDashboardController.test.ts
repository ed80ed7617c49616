import { refusal, success } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { dashboards as stored } from '@demo/home/dashboards'
import { describe, expect, test, vi } from 'vitest'
import { openScreen, type OpenOptions } from '@/admin/testing/openScreen'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  getShownMessages,
  useSettings,
} from '@/common/testing/harness'
import { hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { AdminDashboardController } from './AdminDashboardController'
import { getGridColumnSpan, createComponentMarkup } from './dashboards/componentMarkup'

const DEFAULT = 'main/v2/my/defaultdashboard'
const SAVE = 'POST main/my/dashboard'

const openHome = (opening?: OpenOptions) => openScreen(AdminDashboardController, { path: '/dashboard', ...opening })
const getShownCodes = ({ dashboardViewer }: AdminDashboardController) =>
  dashboardViewer.placedComponents.map(({ component }) => component.code)
const getSentBodies = (call: string) => demo.getRequests(call).map(({ body }) => body)

/** Opens the demo site's second dashboard in the builder. It has three components. */
async function openForecastsInBuilder() {
  const home = await openHome()
  home.builder.editDsb(home.dashboards.allDashboards[1]!)
  return home
}

describe('opening', () => {
  test('components are shown by their `order`, and a component that the catalogue lacks keeps its index', async () => {
    const components = [
      { id: 2, order: '10' },
      { id: 999, order: 1 },
      { id: 1, order: 2 },
    ]
    demo.setReply(`GET ${DEFAULT}`, success({ id: 7, components: JSON.stringify(components) }))
    const { page, dashboardViewer } = await openHome()
    expect(page.view).toBe('my-home-page')
    expect(dashboardViewer.placedComponents.map(({ index, component }) => [index, component.id])).toEqual([
      [1, 1],
      [2, 2],
    ])
  })

  test.each(['groundstaff', 'resident', 'member', 'tenant'] as const)(
    'no dashboard is requested for a %s',
    async (as) => {
      const { page, isResident } = await openHome({ as })
      expect([page.view, isResident, demo.getRequests(`GET ${DEFAULT}`)]).toEqual(['read', as !== 'groundstaff', []])
    },
  )

  test('a resident with the right to dashboards sees them', async () => {
    const { page } = await openHome({ as: 'resident', permissions: ['CUSDSB.R'] })
    expect(page.view).toBe('my-home-page')
  })

  test('if the default dashboard cannot be loaded, the phone app stays at its menu, and no default is chosen', async () => {
    expectLogged(/unreachable/)
    useSettings({ APP_TYPE: 'APP' })
    demo.setReply(`GET ${DEFAULT}`, NO_REPLY)
    const { page, dashboards } = await openHome()
    expect([page.view, Boolean(dashboards.defaultLoadFailure), getTopmostDialogProps()]).toEqual([
      'list-view',
      true,
      undefined,
    ])
  })

  test.each([
    ['closing the chooser', undefined, 58],
    ['a choice', { id: 59 }, 59],
  ])('if there is no default dashboard, %s stores one', async (_, answer, id) => {
    demo.setReply(`GET ${DEFAULT}`, success())
    const { page, dashboardViewer } = await openHome()
    expect(page.view).toBe('read')
    await answerDialog(answer)
    expect([getSentBodies(`POST ${DEFAULT}`), page.view, dashboardViewer.dashboardObj?.id]).toEqual([
      [{ id }],
      'my-home-page',
      id,
    ])
  })

  test.each(['makeDefaultDashboard', 'cloneDashboard', 'saveDefaultsDashboard'] as const)(
    'a late reply to %s does not replace a dashboard that was opened meanwhile',
    async (write) => {
      const { page, dashboardViewer, dashboards } = await openHome()
      const [, forecasts, review] = dashboards.allDashboards
      const stored = dashboards[write](forecasts!)
      dashboards.open(review)
      await stored
      expect([page.view, dashboardViewer.dashboardObj?.id]).toEqual(['my-home-page', 60])
      expect(dashboards.isDefault(forecasts!)).toBe(write === 'makeDefaultDashboard')
    },
  )

  test('if the catalogue is empty, as in a new society, the dashboard is empty', async () => {
    demo.setReply('GET main/my/dashboardmodules', success({}))
    const { catalogue, dashboardViewer } = await openHome()
    expect([catalogue.loadedModules.reason, dashboardViewer.placedComponents]).toEqual([undefined, []])
  })

  test('leaving the screen while the chooser is open stores nothing, and without the right no chooser opens', async () => {
    demo.setReply(`GET ${DEFAULT}`, success())
    const { shell } = await openHome()
    await shell.navigation.route('/notice')
    await answerDialog()
    const { page } = await openHome({ permissions: ['COM.R'] })
    expect([page.view, getTopmostDialogProps(), getSentBodies(`POST ${DEFAULT}`)]).toEqual([
      'my-home-page',
      undefined,
      [],
    ])
  })
})

describe('the builder', () => {
  test('a new dashboard needs a name, a component and a society', async () => {
    const home = await openHome()
    const { builder, catalogue } = home
    builder.addDashBoard()
    await builder.saveDashboard()
    builder.form.name = 'Mine'
    await builder.saveDashboard()
    builder.addComponent()
    builder.chooseModule(Object.keys(catalogue.moduleComponentObj)[0]!)
    const { html: _html, ...chosen } = builder.availableComponents[0]!
    builder._dash.comp = chosen.id
    builder.addComponent()
    expect(getShownMessages()).toEqual([
      'warning: Missing Name and Description !',
      'warning: Missing Components !',
      'info: Select module and component first',
      'info: No society selected!',
    ])

    builder._dashSetSocieties()
    builder.addComponent()
    await builder.saveDashboard()
    await waitUntilSettled()
    const components = [{ ...chosen, societies: ['12'], order: 0 }]
    expect(getSentBodies(SAVE)).toEqual([{ name: 'Mine', description: '', components }])
    expect([home.dashboardViewer.dashboardObj?.id, home.dashboards.allDashboards.at(-1)?.name]).toEqual([58, 'Mine'])
  })

  test('moving a component loads nothing again, and a component can then still be removed by its old position', async () => {
    const home = await openForecastsInBuilder()
    const [first, second, third] = getShownCodes(home)
    const { drawCount } = home.dashboardViewer
    home.builder.moveComponent(2, 0)
    expect([getShownCodes(home), home.dashboardViewer.drawCount, hasUnsavedChanges()]).toEqual([
      [third, first, second],
      drawCount,
      true,
    ])
    home.builder.removeItem({ target: { id: '0' } })
    expect(getShownCodes(home)).toEqual([third, second])
  })

  test('after removals, a new component is not always the last one', async () => {
    const { builder } = await openHome()
    builder.editDsb({ components: [1, 2].map((id) => ({ id, name: '', order: id * 2 })) })
    builder.chooseModule('1')
    builder._dash.comp = builder.availableComponents[0]!.id
    builder._dashSetSocieties()
    expect(builder.addComponent()).toBe(1)
  })

  test('the builder stays open if the save is refused, and Cancel discards the changes', async () => {
    demo.setReply(SAVE, { status: 'error' })
    const home = await openForecastsInBuilder()
    home.builder.removeItem({ target: { id: 0 } })
    await home.builder.saveDashboard()
    expect([getShownMessages(), home.page.view, getShownCodes(home).length]).toEqual([
      ['error: Not saved'],
      'newhomepage',
      2,
    ])
    home.builder.hideDsbRemoveBtn()
    const count = getShownCodes(home).length
    home.builder.removeItem({ target: { id: 0 } })
    expect([home.dashboardViewer.dashboardObj?.id, getShownCodes(home).length]).toEqual([58, count])
  })

  test('a default that arrives late does not replace what is being edited', async () => {
    const home = await openForecastsInBuilder()
    await home.dashboards.loadMyDefaultDashboard()
    expect([home.page.view, home.dashboardViewer.dashboardObj?.id]).toEqual(['newhomepage', 59])
  })

  test('the settings of a component are stored at once, but in the builder only when the dashboard is saved', async () => {
    const { dashboards, builder, dashboardViewer } = await openHome()
    expect(await dashboards.saveSetup(1, { assets: [3] })).toBe(true)
    expect(stored(demo.site)[0]!.components[1]!.setup).toEqual({ assets: [3] })
    expect(await dashboards.saveSetup(99, {})).toBe(false)

    demo.setReply(SAVE, refusal('No.'))
    expect(await dashboards.saveSetup(1, { assets: [] })).toBe(false)
    builder.cloneDsb(dashboardViewer.dashboardObj!)
    expect(await dashboards.saveSetup(0, { assets: [4] })).toBe(true)
    expect(getSentBodies(SAVE)).toHaveLength(2)
    await builder.saveDashboard()
    const { id, name, components } = getSentBodies(SAVE)[2]!
    expect([id, name, components[0].setup, components[1].setup]).toEqual([
      ...[undefined, "Copy of Manager's day"],
      ...[{ assets: [4] }, { assets: [3] }],
    ])
  })
})

test('if the person may not edit dashboards, changed settings of a component are kept but not stored', async () => {
  const { dashboards, dashboardViewer } = await openHome({ permissions: ['CUSDSB.R'] })
  expect(await dashboards.saveSetup(1, { assets: [3] })).toBe(true)
  for (const dashboard of [dashboards.defaultDashboard, dashboards.allDashboards[0]]) {
    dashboards.open(dashboard)
    expect(dashboardViewer.dashboardObj?.components?.[1]?.setup).toEqual({ assets: [3] })
  }
  expect(getSentBodies(SAVE)).toEqual([])
})

test("a colleague's changes to a dashboard stay when settings or the dashboard itself are saved", async () => {
  const { dashboards, builder } = await openHome()
  const [manager, forecasts] = stored(demo.site)
  manager!.name = 'Renamed'
  manager!.components[0]!.setup = { assets: [1] }
  expect(await dashboards.saveSetup(1, { assets: [3] })).toBe(true)
  expect(manager).toMatchObject({
    name: 'Renamed',
    components: { 0: { setup: { assets: [1] } }, 1: { setup: { assets: [3] } } },
  })

  builder.editDsb(dashboards.allDashboards[1]!)
  const [, second, third] = forecasts!.components
  Object.assign(forecasts!, { description: 'Next year', components: [second, third] })
  builder.removeItem({ target: { id: 2 } })
  builder.form.name = 'Outlook'
  await builder.saveDashboard()
  expect(forecasts).toMatchObject({ name: 'Outlook', description: 'Next year', components: [second] })
})

test('the list is updated after a dashboard is cloned, marked as default or deleted', async () => {
  const { dashboards } = await openHome()
  const getListedFlags = () => dashboards.allDashboards.map(({ id, is_default }) => `${id} ${is_default}`)
  await dashboards.cloneDashboard(dashboards.allDashboards[1]!)
  await waitUntilSettled()
  await dashboards.saveDefaultsDashboard(dashboards.allDashboards[1]!)
  await waitUntilSettled()
  expect(getListedFlags()).toEqual(['58 1', '59 1', '60 0', '61 0'])
  expect(getSentBodies(SAVE)[0]!.components).toHaveLength(3)

  void dashboards.deleteDashboard(dashboards.allDashboards[0]!)
  await answerDialog({})
  expect([getListedFlags(), getTopmostDialogProps()?.heading]).toEqual([
    ['59 1', '60 0', '61 0'],
    'Choose Your Dashboard',
  ])
})

test('an empty reply keeps the rows of the occupancy list, and the export uses the last filter', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const { occupancy } = await openHome()
  await occupancy.getUserDetailsOnDashboard(1, '', '', '', '', '', 'Tenants')
  demo.setReply('GET main/12/getUsersOnDashboard', [])
  await occupancy.getUserDetailsOnDashboard(0, 1, '', '', '', '', 'Nobody', true)
  occupancy.exportDsbUserDetails()
  expect([occupancy.dsbheader, occupancy.dashboardUsers.length > 0]).toEqual(['Tenants', true])
  expect(getShownMessages()).toEqual(['info: No Record found !'])
  expect(open.mock.calls[0]![0]).toContain(
    '12/getDashboardUserDetailsForExport?tenant=0&email=1&phone=&tenantEmail=&tenantPhone=&lastLoggedin=&isVacant=true&api-token=',
  )
})

test("a component's markup contains its position, and special characters in its name are escaped", () => {
  const html = `<p id="own" data="x" class="col-sm-6 col-md-4"><b class="panel-heading card-header" id="chart_#index#">
    <i class="fa fa-close"><i class="print__component"><u print-att="print__component">#index#`
  const markup = createComponentMarkup({ id: 1, name: '"><$&', html }, 3)
  expect(markup).toBe(
    `<p id="3" id1="own" data="3"id1="x" class="col-sm-6 col-md-4"><b class="panel-heading card-header" itemIdMain='3' id="chart_3">
    <i class="fa fa-close"id="3"><i title="Print &#34;&#62;&#60;$&#38; Component" class="print__component fa fa-print" x-click="printFunc('print__component3')"><u id="print__component3">3`,
  )
  expect(
    [markup, '<style>b {}</style><p class="col-lg-10">', '<p><b class="col-md-2">'].map(getGridColumnSpan),
  ).toEqual([4, 10, 12])
})
