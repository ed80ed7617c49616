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

const getSentMappings = () => demo.bodies(ASSOCIATE)
const findUnit = (mapping: UnitMapping, number: string) => mapping.allFlat.find(({ flat_no }) => flat_no === number)!

test('a tower adds the units that begin with its name', async () => {
  demo.site.users.find(({ flat_no }) => flat_no === 'C-101')!.flat_no = 'CA-101'
  const mapping = await openElectricityMapping()
  mapping.setArea({ tower: 'A' })
  await mapping.mapUserWithBill()
  expect(getSentMappings()).toMatchObject([{ billTypeId: 2, append: true }])
  const { billTypeUsers } = await waitUntilSettled(mapping)
  expect(['A-102', 'B-101', 'CA-101'].map((number) => billTypeUsers.has(number))).toEqual([true, true, false])
})

test('the ticks are saved as the whole list, with units that are not listed, and survive a refusal', async () => {
  demo.on(UNITS, success(['A-101', 'Z-9']))
  demo.on(ASSOCIATE, refusal('Bills are being generated.'))
  const mapping = await openElectricityMapping()
  mapping.setTicked(findUnit(mapping, 'A-101'), false)
  mapping.filterFlat('INACTIVE')
  mapping.setSearchCriteria('A-102')
  mapping.checkAll(true)
  await mapping.indvidualUpdate()
  expect(getSentMappings()).toEqual([{ billTypeId: 2, users: ['Z-9', 'A-102'] }])
  expect([...(await waitUntilSettled(mapping)).billTypeUsers]).toEqual(['Z-9', 'A-102'])
})

test('a unit that a colleague has mapped meanwhile stays', async () => {
  const mapping = await openElectricityMapping()
  mapping.setTicked(findUnit(mapping, 'A-102'), true)
  demo.on(UNITS, success(['A-101', 'C-101']))
  await mapping.indvidualUpdate()
  expect(getSentMappings()).toEqual([{ billTypeId: 2, users: ['A-101', 'C-101', 'A-102'] }])
})

test('all units are unmapped only when that is confirmed', async () => {
  const mapping = await openElectricityMapping()
  mapping.checkAll(false)
  for (const answer of [undefined, {}]) {
    void mapping.indvidualUpdate()
    await answerDialog(answer)
  }
  expect(getSentMappings()).toEqual([{ billTypeId: 2, users: [] }])
  expect([mapping.billTypeUsersArr, mapping.isChanged]).toEqual([[], false])
})

test('a list that could not be read is not replaced', async () => {
  expectLogged(/Try later/)
  demo.on(UNITS, refusal('Try later'))
  const mapping = await openElectricityMapping()
  await mapping.indvidualUpdate()
  expect([mapping.failure, getSentMappings()]).toEqual(['Try later', []])
})

test.each([refusal('No units found !'), success({})])('a plan without units gets its first one: %j', async (none) => {
  expectLogged(/Error/)
  demo.on(UNITS, none)
  const mapping = await openElectricityMapping()
  mapping.setTicked(findUnit(mapping, 'A-101'), true)
  await mapping.indvidualUpdate()
  expect(getSentMappings()).toEqual([{ billTypeId: 2, users: ['A-101'] }])
})
