import { LAKEVIEW } from '@demo/accounts/people'
import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import { setPageRequestSettings } from '../http/request'
import { getPageSessionQuery } from '../http/sessionQuery'
import type { Role } from '../session/sessionRecord'
import { demo, getTopmostDialogProps, signIn, getShownMessages, waitOneTurn } from '../testing/harness'
import { addConstantByType, globalCons } from './globalCons'
import { SocietyController } from './SocietyController'

const LOOK_UP_ROUTE = 'GET main/constantBySocietyAndUsers'

async function loadSociety(role: Role = 'admin') {
  setPageRequestSettings({ getSessionOptions: () => ({ query: getPageSessionQuery() }) })
  const society = new SocietyController(signIn(role))
  await Promise.all([society.load(), society.initGlobalConstant()])
  return society
}

test('units are counted, and user names contain their occupancy, except in the tables by unit and phone', async () => {
  const createUnit = (id: number, fields: object) => ({
    id,
    name: `N${id}`,
    flat_no: `A${id}`,
    display_unit_no: `A-${id}`,
    ...fields,
  })
  demo.setReply(LOOK_UP_ROUTE, {
    constantBySociety: [
      { type: 'block', id: 7, name: 'East' },
      { type: 'commonarea', id: 8, name: 'Ours' },
    ],
    constant: [{ type: 'commonarea', id: 8, name: 'Shared' }],
    users: [
      createUnit(1, { tenant: '1', is_vacant: '1', alt_name: 'T', phone_no: '91' }),
      createUnit(2, { tenant: 1, alt_name: '' }),
      createUnit(3, { tenant: '0', is_vacant: '1' }),
      { id: 4, name: 'Staff', flat_no: null, is_vacant: 1 },
    ],
  })
  const society = await loadSociety()

  expect(globalCons.users?.map((user) => user.displayUnitText)).toEqual([
    'A-1 - N1 [Occ: Tenant]',
    'A-2 - N2',
    'A-3 - N3 [Occ: Vacant]',
  ])
  expect(globalCons).toMatchObject({
    count: { resident: 3 },
    tenantCount: 2,
    vacantCount: 1,
    username: { 1: 'N1 [Occ: Tenant]', 4: 'Staff' },
    unitname: { A1: 'N1', A3: 'N3' },
    name: { 91: 'N1' },
    nametoid: { East: '7' },
    commonarea: { 8: 'Shared' },
  })
  expect(society.blocks.map(({ name }) => name)).toEqual(['ALL', 'East'])
  expect(society.allTowersBlock).toHaveLength(1)

  addConstantByType([{ code: 9, name: 'Gym' }], 'commonarea', 'code')
  expect(globalCons.commonarea).toEqual({ 8: 'Shared', 9: 'Gym' })
})

test('the users are loaded again only with `update`, and a failure keeps the old ones without a message', async () => {
  const society = await loadSociety()
  await society.initGlobalConstant()
  expect(demo.getRequests(LOOK_UP_ROUTE)).toHaveLength(1)

  demo.site.users[3]!.name = 'Anita Rao'
  await society.initGlobalConstant(true)
  demo.setReply('GET main/usersbyfilter', NO_REPLY)
  await society.reloadUsers()
  expect(globalCons.username?.[4]).toBe('Anita Rao')
  expect(getShownMessages()).toEqual([])
})

test('if a society has no users, a dialog offers to add some', async () => {
  demo.setReply(LOOK_UP_ROUTE, { constantBySociety: [], constant: [], users: [] })
  await loadSociety()
  expect(getTopmostDialogProps()).toMatchObject({ heading: 'No customer found' })
  expect(globalCons.users).toBeUndefined()
})

test.each([
  [JSON.stringify({ motto: 'Say "hi"' }), { motto: 'Say "hi"' }],
  [String.raw`{\"motto\":\"hi\"}`, { motto: 'hi' }],
  ['{broken', {}],
  [null, {}],
])("the society's details are parsed from %s", async (data, details) => {
  demo.setReply('GET main/society/:id', { id: LAKEVIEW, name: 'Lakeview', data })
  expect((await loadSociety()).societyDetail?.data).toEqual(details)
})

test('administrators get the full configuration, even if the general one arrives later', async () => {
  demo.setReply('GET main/getSocietyConfig/:id', async () => {
    await waitOneTurn()
    return { panic_phone: ['1'], constant: '{"multiple_bill_type":"0"}' }
  })
  expect((await loadSociety('admin')).panic_phone).toEqual(['1'])
  expect(globalCons.multipleBillType).toBe(true)

  await loadSociety('supervisor')
  expect(globalCons.multipleBillType).toBe(false)
  expect(demo.getRequests('GET main/getSocietyConfigurations/:id')).toHaveLength(1)
})

test('other roles load the full configuration only when a screen needs it, and a failure counts as no missing data', async () => {
  const route = 'GET main/getSocietyConfigurations/:id'
  demo.setReply('GET main/getSocietyConfig/:id', { constant: '{"bill_round":"0"}' })
  const society = await loadSociety('supervisor')
  for (const answer of [NO_REPLY, refusal('Not authorised'), { status: 'success' }, {}, []] as const) {
    demo.setReply(route, answer)
    await society.loadConfigurationsOnce()
  }
  expect([globalCons.societyConfigurations, society.isIncomplete]).toEqual([{ bill_round: '0' }, false])

  demo.setReply(route, { multi_meter: '2' })
  await society.loadConfigurationsOnce()
  await society.loadConfigurationsOnce()
  expect(globalCons.societyConfigurations).toEqual({ multi_meter: '2' })
  expect(demo.getRequests(route)).toHaveLength(6)

  demo.setReply(route, { multi_meter: '0' })
  await society.reloadOnNewDay()
  expect(globalCons.societyConfigurations).toEqual({ multi_meter: '0' })
  await society.load()
  expect(globalCons.societyConfigurations).toEqual({ bill_round: '0' })
})

test('a deleted bill type disappears from the list, but old bills still find its name', async () => {
  const society = await loadSociety()
  await society.getBillType()
  demo.site.society.billTypes.splice(1)
  await society.getBillType()
  expect(globalCons.bill_type).toMatchObject([
    { id: 1, charges: ['101', '102', '103'], custom_bill_config: { settings: {} } },
  ])
  expect(globalCons.billTypeById).toMatchObject({ 1: 'Maintenance', 2: 'Electricity' })
})

test('the daily refresh loads the changes of other people, and a failure counts as no missing data', async () => {
  const society = await loadSociety()
  await society.getBillType()
  demo.site.society.billTypes[0]!.name = 'Upkeep'
  demo.site.society.constantBySociety.find(({ name }) => name === 'D')!.name = 'Dahlia'
  demo.setReply('GET main/usersbyfilter', NO_REPLY)
  await society.reloadOnNewDay()
  expect([globalCons.billTypeById?.[1], society.isIncomplete]).toEqual(['Upkeep', false])
  expect(Object.values(globalCons.tower!)).toContain('Dahlia')
})

test("`reloadAfterChange` removes a tower's old name and a deleted cluster from the tables", async () => {
  const society = await loadSociety()
  const { constantBySociety } = demo.site.society
  constantBySociety.find(({ name }) => name === 'D')!.name = 'Dahlia'
  demo.site.society.constantBySociety = constantBySociety.filter(({ type, name }) => type !== 'block' || name !== 'B')
  await Promise.all([society.reloadAfterChange('towers'), society.reloadAfterChange('clusters')])
  expect(Object.values(globalCons.tower!)).toEqual(['A', 'B', 'C', 'Dahlia', 'E1', 'E2', 'E10'])
  expect(globalCons.nametoid).toEqual({ A: '111', C: '113', D: '114', E: '115' })
  expect(society.blocks.map(({ name }) => name)).toEqual(['ALL', 'A', 'C', 'D', 'E'])
})
