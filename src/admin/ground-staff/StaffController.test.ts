import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, told } from '@/common/testing/harness'
import { StaffController } from './StaffController'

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
  expect(told()).toEqual([message])
  expect(row.name).toBe('Ravi Kumar')
})

test('workplaces are saved in the order of their ids, and a ban can be lifted at once', async () => {
  const { register, row } = await editing({ clusters: ['West Wing', 'B'] })
  await register.registerStaff()
  expect(row.custom).toBe('{"cluster":["B","West Wing"]}')

  await register.changeStatus(row)
  await register.changeStatus(row)
  expect(demo.requests.map(({ path }) => path).filter((path) => path.endsWith('banUser'))).toEqual([
    'main/banUser',
    'main/unbanUser',
  ])
})
