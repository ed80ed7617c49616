import { refusal } from '@demo/core/route'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { demo, expectLogged, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { MasterDashboardController } from './MasterDashboardController'
import { diffBetweenDates, mapByCategory } from './serviceDetail'

const FIGURES = 'GET main/md/servicewisegroup'
const firstFigure = ({ mDashboard }: MasterDashboardController) => mDashboard!.visitor!.groups![0]!.data![0]!

test('the automatic refresh waits for other requests, keeps the figures if it fails, and ends with the screen', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const master = await openScreen(MasterDashboardController)
  const countLoadsAfterTick = () => vi.advanceTimersByTimeAsync(10_000).then(() => demo.getRequests(FIGURES).length)
  expect(await countLoadsAfterTick()).toBe(1)
  master.autoRefresh = true
  const release = demo.holdReplies('GET main/md/servicedata')
  void master.getServiceData(firstFigure(master), 'visitor')
  expect(await countLoadsAfterTick()).toBe(1)
  await waitUntilSettled(release())
  expect(master.data.rows[0]!.tower).toEqual(['A'])
  demo.setReply(FIGURES, refusal('Not now'))
  expect(await waitUntilSettled(await countLoadsAfterTick())).toBe(2)
  expect([master.errorMessage, firstFigure(master).society_id]).toEqual(['Not now', 12])
  master.end()
  expect(await countLoadsAfterTick()).toBe(2)
})

test('staff who are neither present nor absent are counted only in the total', () => {
  const rows = ['PRESENT', 'ABSENT', 'LEAVE'].map((attendance) => ({ category: 'Guards', attendance }))
  expect(mapByCategory(rows)).toEqual([{ name: 'Guards', total: 3, present: 1, absent: 1 }])
})

test.each([
  ['2025-03-03 01:05:59', '2 day(s) 1 hr 5 min(s) '],
  ['2025-03-02 00:01', '1 day  1 min'],
  ['2025-03-01 00:00:30', '  '],
])('the text for the time until %s', (end, text) => expect(diffBetweenDates('2025-03-01', end)).toBe(text))

test("the address of an asset's page can't lead out of its folder", async () => {
  const { getAssetPageUrl } = await openScreen(MasterDashboardController)
  expect([getAssetPageUrl('lift.html'), getAssetPageUrl('../../x')]).toEqual([
    expect.stringMatching(/asset-ppm\/lift.html$/),
    undefined,
  ])
})

test('only the roles called "master" are listed', async () => {
  demo.setReply('GET main/getRoles', () => [{ name: 'admin' }, { name: 'master' }])
  const { settings } = await openScreen(MasterDashboardController)
  await settings.initConf()
  expect(settings.roles.value).toEqual([{ name: 'master' }])
})

describe('thresholds', () => {
  async function openSettings() {
    const master = await openScreen(MasterDashboardController)
    await master.showServiceDsbd('settings')
    return master.settings
  }
  const getSaveRequests = () => demo.requests.filter(({ path }) => path === 'main/md/companyservice')

  test('a new band begins above the previous one, and the first bands of a society create a new record', async () => {
    const settings = await openSettings()
    await settings.saveServiceThreshold()
    settings.fillTempThreshData({ society_id: 41, service_name: 'visitor' })
    settings.pushNewThreshold()
    settings.pushNewThreshold()
    expect(getShownMessages()).toEqual([
      'warning: Kindly select both society and services. Atleast add 1 threshold',
      'warning: Invalid values for From Or To',
    ])
    settings.threshold[0]!.t = 40
    settings.pushNewThreshold()
    await settings.saveServiceThreshold()
    const config =
      '{"society_name":"Oakwood Heights","threshold":[{"f":0,"t":40,"c":"#ff0000"},{"f":41,"t":null,"c":"#00ff00"}]}'
    expect(getSaveRequests()).toMatchObject([
      { method: 'POST', body: { id: null, name: 'visitor', company_id: 1, society_id: 41, config } },
    ])
    expect([settings.choice, settings.threshold]).toEqual([{}, []])
  })

  test('a band can be removed, but bands in the wrong order are not saved, and a refusal keeps the changes', async () => {
    const settings = await openSettings()
    settings.fillTempThreshData({ society_id: 12, service_name: 'open-complaint' })
    expect(hasUnsavedChanges()).toBe(false)
    settings.removeThreshold(1)
    expect(hasUnsavedChanges()).toBe(true)
    const { f } = settings.threshold[1]!
    settings.threshold[1]!.f = 0
    await settings.saveServiceThreshold()
    expect([getSaveRequests(), getShownMessages()]).toEqual([[], ['warning: Invalid values for From Or To']])
    settings.threshold[1]!.f = f
    demo.setReply('PUT main/md/companyservice', refusal('Not now'))
    await settings.saveServiceThreshold()
    expect([getSaveRequests()[0]!.body.id, getShownMessages().at(-1), settings.threshold.length]).toEqual([
      1,
      'warning: Not now',
      2,
    ])
  })
  test("a colleague's bands are replaced only after the person was told about them", async () => {
    expectLogged(/was changed/)
    const settings = await openSettings()
    const choice = { society_id: 12, service_name: 'open-complaint' } as const
    settings.fillTempThreshData(choice)
    settings.threshold[0]!.c = '#0000ff'
    const config = '{"threshold":[{"f":0,"t":null,"c":"#ffffff"}]}'
    await DataService.putRequest('md/companyservice', { id: 1, config })
    await settings.saveServiceThreshold()
    expect([getSaveRequests().length, getShownMessages(), settings.threshold.length]).toEqual([
      1,
      [`error: ${LANG.RECORD_HAS_CHANGED}`],
      3,
    ])
    await settings.saveServiceThreshold()
    expect(JSON.parse(getSaveRequests()[1]!.body.config).threshold).toMatchObject([{ c: '#0000ff' }, {}, {}])
  })
})
