import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { StaffController } from './StaffController'
import { WORK_FIELDS } from './staffForm'

async function editing(changes: object) {
  const register = await openScreen(StaffController, { path: '/staff' })
  const row = register.list.rows.find(({ id }) => id === 3)!
  register.editStaff(row)
  Object.assign(register.newUser, changes)
  return { register, row }
}

test.each([
  [{}, 'info: No changes found!'],
  [{ group_id: undefined, phone_no: '' }, 'warning: Staff Role is misssing'],
  [{ left_date: '2030-01-01' }, 'warning: Contract start date is required !'],
  [{ name: 'Ravi Rao' }, 'error: Not now'],
])('%o leaves the row as it is', async (changes, message) => {
  const { register, row } = await editing(changes)
  demo.on('PUT main/updateStaff', refusal('Not now'))
  await register.registerStaff()
  expect(getShownMessages()).toEqual([message])
  expect(row.name).toBe('Ravi Kumar')
})

test('a save keeps what a colleague has changed, and its late reply the form that was opened since', async () => {
  const { register, row } = await editing({ name: 'Ravi Rao' })
  const stored = Object.assign(
    demo.site.users.find(({ id }) => id === row.id)!,
    { phone_no: '9811100000' },
  )
  const answer = demo.hold('PUT main/updateStaff')
  const saving = register.registerStaff()
  register.editStaff(register.list.rows.find(({ id }) => id === 11)!)
  await waitUntilSettled(answer())
  await saving
  expect(stored).toMatchObject({ name: 'Ravi Rao', phone_no: '9811100000' })
  expect([register.page.view, register.newUser.name]).toEqual(['update', 'Suresh Patil'])
})

test('workplaces are saved in the order of their ids, also one that was renamed, the role with its name, and a ban can be lifted at once', async () => {
  const { register, row } = await editing({ clusters: ['C', 'Old gate', 'B'], group_id: 2 })
  await register.registerStaff()
  expect(row).toMatchObject({ custom: '{"cluster":["B","C","Old gate"]}', group_name: 'supervisor' })

  await register.changeStatus(row)
  await register.changeStatus(row)
  expect(demo.requests.map(({ path }) => path).filter((path) => path.endsWith('banUser'))).toEqual([
    'main/banUser',
    'main/unbanUser',
  ])
})

test.each([
  [['STG.R'], [true, true]],
  [['SFD.U'], [false, true]],
])('with %j, whether an administrator and a technician may be changed: %j', async (permissions, expected) => {
  const register = await openScreen(StaffController, { as: 'supervisor', permissions, path: '/staff' })
  await register.searchItems('Letter', ['M'])
  const [admin] = register.list.rows
  await register.searchItems('All', [])
  const technician = register.list.rows.find(({ id }) => id === 3)
  expect([admin!, technician!].map(register.mayEdit)).toEqual(expected)
})

test('a new member takes a staff role, joins the list and leaves a fresh form', async () => {
  const register = await openScreen(StaffController, { path: '/staff' })
  expect(WORK_FIELDS.group_id.choices().map(({ label }) => label)).not.toContain('Owner')

  register.initAddStaff()
  const entered = { name: 'Anil Rao', phone_no: '9811122233', group_id: 3, staff_type: 2, report_to: 1 }
  Object.assign(register.newUser, entered, { slot_start: '07:00' })
  await waitUntilSettled(await register.registerStaff())
  expect(register.list.rows.at(-1)).toMatchObject({ ...entered, slot_start: '07:00', custom: '{"cluster":[]}' })
  expect(register.newUser).toMatchObject({ name: '', on_duty: 'EMPLOYED', slot_start: '09:00' })
})
