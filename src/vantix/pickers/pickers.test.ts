import { refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import {
  answerDialog,
  demo,
  expectLogged,
  getTopmostDialogProps,
  startController,
  useSettings,
} from '@/common/testing/harness'
import type { ChoiceOptions } from '@/common/ui/dialogs/choose'
import { ChooseController } from '@/common/ui/dialogs/ChooseController'
import { signInOnSite } from '../api/testing/signInOnSite'
import { loadSite } from '../frame/loadSite'
import { pickAsset } from './pickAsset'
import { pickAssignee, pickEmployee } from './pickAssignee'
import { pickLocation } from './pickLocation'

/** Returns the rows that the open picker shows for a search text. */
async function findOfferedRows(search = '') {
  const pickerOptions = getTopmostDialogProps() as unknown as ChoiceOptions<Record<string, unknown>>
  return (await startController(Object.assign(new ChooseController(pickerOptions), { search }))).shownRows
}

test.each([
  ['WEB', 'Generator yard', ['Diesel generator', 'Generator engine', 'Starter battery']],
  ['APP', 'jockey', ['Jockey pump']],
])('the asset picker of the %s app finds "%s"', async (APP_TYPE, search, names) => {
  useSettings({ APP_TYPE })
  signInOnSite('admin')
  await loadSite()
  void pickAsset()
  expect((await findOfferedRows(search)).map(({ Name }) => Name)).toEqual(names)
})

test('the picker lists the staff and then the teams, even if it was opened before they were loaded', async () => {
  signInOnSite('admin')
  void loadSite()
  const picked = pickAssignee()
  const entries = await findOfferedRows()
  expect(entries[0]).toHaveProperty('user_id')
  await answerDialog(entries.at(-1))
  expect(await picked).toMatchObject({ type: 'TEAM', Name: 'Night Shift', employeeCountText: '0 Employees' })
})

test('if loading the staff failed, the picker loads them again', async () => {
  expectLogged(/Error/)
  signInOnSite('admin')
  const restoreReply = demo.setReply('GET main/nonresidents', refusal('Closed.'))
  await loadSite()
  void pickEmployee()
  const pickerOptions = getTopmostDialogProps() as unknown as ChoiceOptions<unknown>
  expect((await startController(new ChooseController(pickerOptions))).reason).toBeTruthy()
  restoreReply()
  expect(await findOfferedRows()).not.toEqual([])
})

test('a node is created when an employee is picked for the first time, and only then', async () => {
  signInOnSite('admin')
  const pick = async () => (await Promise.all([pickEmployee(), answerDialog({ user_id: 16 })]))[0]

  const restoreReply = demo.setReply('GET ppm/v3/employee', refusal('No.'))
  expect(await pick()).toBeUndefined()
  restoreReply()

  const restoreEmployees = demo.setReply('GET ppm/v3/employee', refusal('No employee found !'))
  const first = await pick()
  restoreEmployees()
  const picks = [first, await pick()]
  const nodes = demo.site.graph.findAll('EMPLOYEE', { user_id: 16, role: 'emp' })
  expect(nodes).toHaveLength(1)
  expect(picks.map((employee) => employee?.uuid)).toEqual([nodes[0]!.uuid, nodes[0]!.uuid])
})

test.each([
  ['a list', (rows: object[]) => rows],
  // The services send a list with missing entries in this format.
  ['an object', (rows: object[]) => ({ ...rows })],
])('the location picker says in which tower a location is, from %s', async (_, convertRows) => {
  signInOnSite('admin')
  const data = convertRows([
    { uuid: 'a', Name: 'Tower A' },
    { uuid: 'b', Name: 'Tower B' },
    { uuid: 'c', Name: 'Lobby', parent: 'a' },
    { uuid: 'd', Name: 'Lobby', parent: 'b', Address: 'Lake Road' },
  ])
  demo.setReply('GET ppm/v3/location/all', success(data))
  void pickLocation()
  const rows = await findOfferedRows('lobby')
  const { detail } = getTopmostDialogProps() as unknown as ChoiceOptions<unknown>
  expect(rows.map(detail!)).toEqual(['Tower A', 'Tower B · Lake Road'])
})
