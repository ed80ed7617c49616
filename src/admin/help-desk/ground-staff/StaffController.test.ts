import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { StaffController } from './StaffController'
import { WORK_FIELDS } from './staffForm'

async function openEditForm(changes: object) {
  const controller = await openScreen(StaffController, { path: '/staff' })
  const row = controller.list.rows.find(({ id }) => id === 3)!
  controller.editStaff(row)
  Object.assign(controller.newUser, changes)
  return { controller, row }
}

test.each([
  [{}, 'info: No changes found!'],
  [{ group_id: undefined, phone_no: '' }, 'warning: Staff Role is misssing'],
  [{ left_date: '2030-01-01' }, 'warning: Contract start date is required !'],
  [{ name: 'Ravi Rao' }, 'error: Not now'],
])('the row stays unchanged if the changes %o are not saved', async (changes, message) => {
  const { controller, row } = await openEditForm(changes)
  demo.setReply('PUT main/updateStaff', refusal('Not now'))
  await controller.registerStaff()
  expect(getShownMessages()).toEqual([message])
  expect(row.name).toBe('Ravi Kumar')
})

test("a save keeps a colleague's changes, and its late reply doesn't close the form that was opened meanwhile", async () => {
  const { controller, row } = await openEditForm({ name: 'Ravi Rao' })
  const stored = Object.assign(
    demo.site.users.find(({ id }) => id === row.id)!,
    { phone_no: '9811100000' },
  )
  const sendReply = demo.holdReplies('PUT main/updateStaff')
  const saving = controller.registerStaff()
  controller.editStaff(controller.list.rows.find(({ id }) => id === 11)!)
  await waitUntilSettled(sendReply())
  await saving
  expect(stored).toMatchObject({ name: 'Ravi Rao', phone_no: '9811100000' })
  expect([controller.page.view, controller.newUser.name]).toEqual(['update', 'Suresh Patil'])
})

test('a save stores the workplaces in the order of the list, also one that was renamed, and the name of the role; an account can be deactivated and activated again', async () => {
  const { controller, row } = await openEditForm({ clusters: ['C', 'Old gate', 'B'], group_id: 2 })
  await controller.registerStaff()
  expect(row).toMatchObject({ custom: '{"cluster":["B","C","Old gate"]}', group_name: 'supervisor' })

  await controller.changeStatus(row)
  await controller.changeStatus(row)
  expect(demo.requests.map(({ path }) => path).filter((path) => path.endsWith('banUser'))).toEqual([
    'main/banUser',
    'main/unbanUser',
  ])
})

test.each([
  [['STG.R'], [true, true]],
  [['SFD.U'], [false, true]],
])('with the rights %j, whether an administrator and a technician can be edited: %j', async (permissions, expected) => {
  const controller = await openScreen(StaffController, { as: 'supervisor', permissions, path: '/staff' })
  await controller.searchItems('Letter', ['M'])
  const [admin] = controller.list.rows
  await controller.searchItems('All', [])
  const technician = controller.list.rows.find(({ id }) => id === 3)
  expect([admin!, technician!].map(controller.canEdit)).toEqual(expected)
})

test('a new member can have only a staff role, is added to the list, and leaves an empty form', async () => {
  const controller = await openScreen(StaffController, { path: '/staff' })
  expect(WORK_FIELDS.group_id.choices().map(({ label }) => label)).not.toContain('Owner')

  controller.initAddStaff()
  const entered = { name: 'Anil Rao', phone_no: '9811122233', group_id: 3, staff_type: 2, report_to: 1 }
  Object.assign(controller.newUser, entered, { slot_start: '07:00' })
  await waitUntilSettled(await controller.registerStaff())
  expect(controller.list.rows.at(-1)).toMatchObject({ ...entered, slot_start: '07:00', custom: '{"cluster":[]}' })
  expect(controller.newUser).toMatchObject({ name: '', on_duty: 'EMPLOYED', slot_start: '09:00' })
})
