import { refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { answerDialog, demo, expectLogged, waitUntilSettled, startController } from '@/common/testing/harness'
import { UnitMapping } from './UnitMapping'

const ASSOCIATE = 'POST main/:society/associateuserbilltype'
const UNITS = 'POST main/:society/billtypeusers'

async function openElectricityMapping() {
  await openShell()
  const mapping = await startController(new UnitMapping())
  await mapping.changeUserMapBill({ id: 2, code: 'ELE', name: 'Electricity' })
  return mapping
}

const getSentMappings = () => demo.getBodies(ASSOCIATE)
const findUnit = (mapping: UnitMapping, number: string) => mapping.allFlat.find(({ flat_no }) => flat_no === number)!

test('mapping a tower adds all units whose number begins with its name', async () => {
  demo.site.users.find(({ flat_no }) => flat_no === 'C-101')!.flat_no = 'CA-101'
  const mapping = await openElectricityMapping()
  mapping.setArea({ tower: 'A' })
  await mapping.mapUserWithBill()
  expect(getSentMappings()).toMatchObject([{ billTypeId: 2, append: true }])
  const { billTypeUsers } = await waitUntilSettled(mapping)
  expect(['A-102', 'B-101', 'CA-101'].map((number) => billTypeUsers.has(number))).toEqual([true, true, false])
})

test('a save sends all ticked units, even those that are not listed, and a refusal keeps the ticks', async () => {
  demo.setReply(UNITS, success(['A-101', 'Z-9']))
  demo.setReply(ASSOCIATE, refusal('Bills are being generated.'))
  const mapping = await openElectricityMapping()
  mapping.setTicked(findUnit(mapping, 'A-101'), false)
  mapping.filterFlat('INACTIVE')
  mapping.setSearchCriteria('A-102')
  mapping.checkAll(true)
  await mapping.indvidualUpdate()
  expect(getSentMappings()).toEqual([{ billTypeId: 2, users: ['Z-9', 'A-102'] }])
  expect([...(await waitUntilSettled(mapping)).billTypeUsers]).toEqual(['Z-9', 'A-102'])
})

test('a save keeps a unit that a colleague has added meanwhile', async () => {
  const mapping = await openElectricityMapping()
  mapping.setTicked(findUnit(mapping, 'A-102'), true)
  demo.setReply(UNITS, success(['A-101', 'C-101']))
  await mapping.indvidualUpdate()
  expect(getSentMappings()).toEqual([{ billTypeId: 2, users: ['A-101', 'C-101', 'A-102'] }])
})

test('all units are removed from the plan only after the person has confirmed it', async () => {
  const mapping = await openElectricityMapping()
  mapping.checkAll(false)
  for (const answer of [undefined, {}]) {
    void mapping.indvidualUpdate()
    await answerDialog(answer)
  }
  expect(getSentMappings()).toEqual([{ billTypeId: 2, users: [] }])
  expect([mapping.billTypeUsersArr, mapping.isChanged]).toEqual([[], false])
})

test("nothing is saved if the plan's units could not be loaded", async () => {
  expectLogged(/Try later/)
  demo.setReply(UNITS, refusal('Try later'))
  const mapping = await openElectricityMapping()
  await mapping.indvidualUpdate()
  expect([mapping.failure, getSentMappings()]).toEqual(['Try later', []])
})

test.each([refusal('No units found !'), success({})])(
  'a first unit can be added to a plan without units, for which the service sends %j',
  async (emptyReply) => {
    expectLogged(/Error/)
    demo.setReply(UNITS, emptyReply)
    const mapping = await openElectricityMapping()
    mapping.setTicked(findUnit(mapping, 'A-101'), true)
    await mapping.indvidualUpdate()
    expect(getSentMappings()).toEqual([{ billTypeId: 2, users: ['A-101'] }])
  },
)
