import { findUser } from '@demo/accounts/people'
import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import type { Choice } from '@/common/ui/inputs/fields'
import { signInOnSite } from '../api/testing/signInOnSite'
import { EscalationLevelController } from '../escalations/EscalationLevelController'
import { loadSite } from '../frame/loadSite'
import { site } from '../frame/siteCaches'
import type { EscalationLevel } from '../records/escalation'
import { AddEmployeeController } from './AddEmployeeController'
import { TeamController } from './TeamController'
import { TeamViewerController } from './TeamViewerController'

async function openForm() {
  signInOnSite('admin')
  await loadSite()
  return startController(new AddEmployeeController())
}

async function openTeam() {
  signInOnSite('admin')
  await loadSite()
  const list = await startController(new TeamController())
  const object = list.pages.allRows.find(({ Name }) => Name === 'Electrical')!
  void list.open(object)
  const viewer = await startController(
    new TeamViewerController({ object, onSaved: list.updateListedRecord, onDeleted: list.deleteTeam }),
  )
  return { list, viewer, getMemberIds: () => site.teams[object._ID]?.employees.map(({ user_id }) => user_id) }
}

test('the form offers only staff roles and possible supervisors, and warns about a phone number that is already used', async () => {
  const form = await openForm()
  const [roles, supervisors] = form.selectFields.map(({ choices }) => choices.map(({ label }) => label))
  expect(roles).toEqual(['Facility Supervisor', 'Technician'])
  expect(supervisors).toContain('Vikram Rao')
  expect(supervisors).not.toContain('Ravi Kumar')
  form.staff.phone_no = '9800000003'
  expect(form.duplicateWarning).toBe('Staff with same number already exist! Ravi Kumar 9800000003')
})

test('people with the same name and designation are offered with their phone numbers', async () => {
  findUser(demo.site.users, 20).name = 'Meera Nair'
  const supervisors = (await openForm()).selectFields[1]!.choices
  const { employeeChoices } = new EscalationLevelController({} as EscalationLevel)
  const getLabels = (choices: Choice[]) =>
    choices.map(({ label }) => label).filter((label) => /Meera|Vikram/.test(label))
  expect(getLabels(supervisors)).toEqual(['Meera Nair · 9800000001', 'Vikram Rao', 'Meera Nair · 9800000020'])
  expect(getLabels(employeeChoices)).toEqual([
    'Meera Nair [ Estate Manager ] · 9800000001',
    'Vikram Rao [ Facility Supervisor ]',
    'Meera Nair [ Estate Manager ] · 9800000020',
  ])
})

test('after a refusal the form keeps its values, and after a success the employee is listed and the form is cleared', async () => {
  const form = await openForm()
  const blank = { ...form.staff }
  Object.assign(form.staff, { name: 'Asha Rao', phone_no: '9000000001', slot_end: '17:30' })
  await form.saveEmployee()
  expect(getShownMessages()).toEqual(['error: The staff member was not added.\nThe role is required.'])

  form.staff.group_id = 3
  await form.saveEmployee()
  await waitUntilSettled()
  const sent = { name: 'Asha Rao', phone_no: '9000000001', group_id: 3, slot_start: '09:00', slot_end: '17:30' }
  expect(demo.getRequests('POST main/addStaff').at(-1)!.body).toEqual(sent)
  expect([form.staff, Object.values(site.employees).at(-1)?.name]).toEqual([blank, 'Asha Rao'])
})

test('after a lost response, a warning shows that the employee was added', async () => {
  expectLogged(/unreachable/)
  const form = await openForm()
  Object.assign(form.staff, { name: 'Asha Rao', phone_no: '9000000001', group_id: 3 })
  demo.setReply('POST main/addStaff', (_, usual) => (usual(), NO_REPLY))
  await waitUntilSettled(await form.saveEmployee())
  expect(form.duplicateWarning).toContain('already exist')
})

test('a member is added only once and only after the service accepted it, and can be removed', async () => {
  const { viewer, getMemberIds } = await openTeam()
  async function pickMember(user_id: number) {
    void viewer.addMember()
    await answerDialog(site.employees[user_id])
  }
  await pickMember(11)
  expect(getShownMessages()).toEqual(['info: Already Associated'])
  const restoreReply = demo.setReply('PUT ppm/v3/team', refusal('No.'))
  await pickMember(16)
  expect(getMemberIds()).toEqual([11, 14])

  restoreReply()
  await pickMember(16)
  await viewer.removeMember(viewer.team.employees[0]!)
  const { uuid } = viewer.team
  expect(demo.getRequests('PUT ppm/v3/team').at(-1)!.body).toEqual({ uuid, user_id: 16, updated_by: 1 })
  expect(demo.getRequests('DELETE ppm/v3/team/employee')[0]!.body).toEqual({ uuid, user_id: 11 })
  expect(getMemberIds()).toEqual([14, 16])
})

test('teams can be added and deleted, and a list that could not be loaded shows a failure', async () => {
  const { list, viewer, getMemberIds } = await openTeam()
  void list.addTeam()
  await answerDialog({ Name: 'Garden', Description: '' })
  expect(demo.getRequests('POST ppm/v3/team')[0]!.body).not.toHaveProperty('Description')
  expect(list.pages.allRows.at(-1)).toMatchObject({ Name: 'Garden', employees: [] })

  void viewer.deleteTeam()
  await answerDialog({})
  expect([list.openRecord, getMemberIds()]).toEqual([undefined, undefined])

  demo.setReply('GET ppm/v3/teams', refusal('No.'))
  await list.pages.reload()
  expect(list.pages.failed).toBe(true)
})
