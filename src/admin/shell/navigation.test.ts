import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test, vi } from 'vitest'
import { globalCons } from '@/common/society/globalCons'
import { answerDialog, demo, getShownMessages } from '@/common/testing/harness'
import { MENU } from '../menu'
import { openShell } from '../testing/openScreen'

test.each([
  ['admin', ['BILL.UDR'], ['Dashboard', 'Bill']],
  ['admin', ['BILLX.R', 'BILL', 'BILL.cr', 'BILL.CUD', 'TMP.R'], ['Dashboard']],
  [
    'admin',
    ['TMP.C', 'CUSRPT.R', 'URD.R'],
    ['Dashboard', 'Customer', 'Settings', 'Download Report', 'Document Repository'],
  ],
  ['partner', ['URD.R'], ['Register Society']],
  ['partner', ['ORGSTR.R'], ['Customer', 'Register Society']],
  ['resident', ['URD.R'], ['Dashboard']],
] as const)('a %s with the permissions %j sees the right menu entries', async (as, permissions, titles) => {
  const { session, rights } = await openShell({ as, permissions: [...permissions] })
  const viewer = { ...session.loggedinUser, hasPermission: rights.hasPermission }
  expect(MENU.filter(({ isShown }) => isShown(viewer)).map(({ title }) => title)).toEqual(titles)
})

test('a right counts only for modules that the service lists, and the list can be loaded again after a failure', async () => {
  demo.setReply('GET main/rights/all', NO_REPLY)
  const shell = await openShell()
  expect([shell.startUp.isReady, shell.rights.hasPermission('PPM', 'R')]).toEqual([true, false])

  demo.setReply('GET main/rights/all', [{ key: 'PPM' }])
  await shell.checkLogin()
  expect([shell.rights.hasPermission('PPM', 'R'), shell.rights.hasPermission('COM', 'R')]).toEqual([true, false])
})

test("a member opens the residents' screens, and the next screen doesn't keep the view and the sub-heading", async () => {
  const { navigation, session } = await openShell({ as: 'member' })
  await navigation.changeModWithView('bill', 'add')
  navigation.changeModIcon('Add Bill')
  expect([navigation.actualLocation, navigation.ownPageView.view, session.role]).toEqual([
    '/resident/bill',
    'add',
    'resident',
  ])
  expect(navigation.modIconHead).toMatchObject({ heading: 'Billing', view: 'Add Bill' })

  await navigation.changeMod('generate_report')
  expect([navigation.actualLocation, navigation.ownPageView.view]).toEqual(['/generate-report', 'read'])
  expect(navigation.modIconHead?.view).toBe('Report')
})

test.each([
  ['/visitor', '/visitor'],
  ['/visitor/42', '/visitor/42'],
  ['/resident/survey/3/Lifts', '/resident/survey/3/Lifts'],
  ['/report/payment', '/login'],
  ['/nowhere', '/login'],
])('the path %s opens %s', async (path, opened) => {
  expect((await openShell({ path })).navigation.actualLocation).toBe(opened)
})

test('our own apps get the session through their window, and other apps in the address, without a referrer', async () => {
  const opened = {} as Window
  const open = vi.fn<typeof window.open>(() => opened)
  vi.stubGlobal('open', open)
  const { navigation, launchers } = await openShell()

  launchers.openURL('https://visitors.example/')
  expect(opened).toEqual({})
  await navigation.changeMod('ppm')
  expect(opened).toMatchObject({ loggedinUserId: 1, api_token: 'demo-token-1', societyId: 12 })

  const session = 'api-token=demo-token-1&user-id=1'
  await navigation.changeMod('drs')
  const documents = `/outside/documents/?society_id=12&society_logo=http%3A%2F%2Flocalhost%2Ficon.svg&${session}`
  expect(open.mock.lastCall).toEqual([documents, '_blank', 'noreferrer'])

  void launchers.openBillAgeingURL()
  await answerDialog({})
  expect(getShownMessages()).toEqual(['warning: Please Select Bill Type'])
  await answerDialog({ bill_type: '2', to: '2024-03-31', version: 2, days: 0 })
  expect(open.mock.lastCall?.[0]).toBe(
    `/demo/main/v2/getAging?bill_type=2&to=2024-03-31&days=90&interval=30&amount=0.01&${session}`,
  )
})

test('the look-ups of the maintenance service are loaded once, with the session in the header', async () => {
  const { society } = await openShell()
  await society.initVantixConstants()
  await society.initVantixConstants()
  expect(demo.getRequests('GET ppm/*').map(({ headers }) => headers['dwl-auth'])).toEqual(
    Array(2).fill('{"api-token":"demo-token-1","user-id":1,"site-id":12}'),
  )
  expect(Object.keys(globalCons.assets ?? {}).length).toBeGreaterThan(1)
})
