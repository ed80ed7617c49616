import { success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo } from '@/common/testing/harness'
import { SwitchMappingUserController } from './SwitchMappingUserController'

test('a group is saved without spaces around its accounts, and the list shows the newest group first', async () => {
  const screen = await openScreen(SwitchMappingUserController)
  void screen.editSwitcherUser(screen.groups.table.rows[1])
  await answerDialog({ userList: '20 , 22\n24', active: false })
  const body = { id: 1, users: ['20', '22', '24'], userList: '20,22,24', active: 0 }
  expect(demo.getRequests('PUT main/updateuseraccountgroup')).toMatchObject([{ body }])
  expect(screen.groups.table.rows).toMatchObject([{ id: 2 }, body])
})

test("a save keeps a colleague's changes to the group", async () => {
  const screen = await openScreen(SwitchMappingUserController)
  const group = { id: 1, users: '["20","22"]', active: 1 }
  demo.setReply('GET main/getuseraccountgroup', success([group]))
  await screen.groups.load()
  void screen.editSwitcherUser(screen.groups.table.rows[0])
  Object.assign(group, { users: '["20"]', active: 0 })
  await answerDialog({ userList: '20,22,24', active: true })
  const body = { users: ['20', '24'], userList: '20,24', active: 0 }
  expect(demo.getRequests('PUT main/updateuseraccountgroup')).toMatchObject([{ body }])
})
