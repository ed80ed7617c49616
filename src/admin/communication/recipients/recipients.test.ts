import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { globalCons } from '@/common/society/globalCons'
import { answerDialog, demo, startController } from '@/common/testing/harness'
import { getSelectedUnits, createEmptySelection } from './recipients'
import { RecipientsController } from './RecipientsController'

test.each([
  [{ towers: ['B'] }, ['B-101', 'B102']],
  [{ towers: ['AB', 'B2'] }, ['AB-2', 'B2-7']],
  [{ cluster: 'B' }, ['B-101', 'B102', 'B2-7']],
  [{ towers: ['AB'], users: [3, 0, 99] }, ['AB-2', 'B2-7', 'B-101']],
  [{}, []],
])('the selection %j contains the units %j', (choice, numbers) => {
  globalCons.tower = { 1: 'B', 2: 'AB', 3: 'B2' }
  globalCons.users = ['B-101', 'AB-2', 'B102', 'B2-7'].map((flat_no, id) => ({ id, name: '', flat_no }))
  expect(getSelectedUnits({ ...createEmptySelection(), ...choice }).map(({ flat_no }) => flat_no)).toEqual(numbers)
})

test("counts chosen users and the members of groups, and names a group that can't be loaded", async () => {
  await openShell()
  demo.setReply('GET main/group-management/groups/182/users', refusal('Not now'))
  const recipients = await startController(new RecipientsController())
  await recipients.getGroups()
  recipients.selection.groups = [181, 182]
  void recipients.openUserChoice()
  await answerDialog([globalCons.allUsersById![4]])
  expect(recipients).toMatchObject({ recipientCount: 3, unknownGroupNames: ['Pet Owners'] })
})
