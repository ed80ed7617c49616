import { refusal, success } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import { canOpen } from '@/admin/menu'
import { openScreen, openShell } from '@/admin/testing/openScreen'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  getShownMessages,
} from '@/common/testing/harness'
import { closeTopmostView, hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { RoleRightController } from './rights/RoleRightController'
import { RoleNonResidentController } from './RoleNonResidentController'

test('administrators of the back office, family members and partners are not listed', async () => {
  const rows = [
    ['Backend', 'admin'],
    ['Family', 'member'],
    ['Partner', 'partner'],
    ['Guard', 'groundstaff'],
  ]
  const users = rows.map(([designation_name, role_name], user_id) => ({ user_id, designation_name, role_name }))
  demo.setReply('GET main/getSupAdminUsersGroupRole', success(users))
  const screen = await openScreen(RoleNonResidentController)
  expect(screen.usersController.table.rows).toMatchObject([{ designation_name: 'Guard' }])
  expect(screen.groupsController.table.matchingRows.map(({ name }) => name)).not.toContain('partner')
})

test.each([
  [['URD.R'], false],
  [['URD.R', 'TMP.C', 'UACT.CRUD', 'OBT.R'], false],
  [['URD.R', 'STG.R'], true],
])('with the permissions %j, the screens for role groups can be opened: %s', async (permissions, canOpenScreens) => {
  const shell = await openShell({ permissions })
  const links = shell.rights.menuListItems.flatMap((item) => item.links.map(({ path }) => path))
  expect([links.includes('/user'), links.includes('/add-role-nonresident')]).toEqual([true, canOpenScreens])
  const others = ['/role-right', '/add-admin', '/switch-mapping-user'] as const
  const viewer = { ...shell.session.loggedinUser, hasPermission: shell.rights.hasPermission }
  expect(others.map((path) => canOpen(path, viewer))).toEqual([canOpenScreens, canOpenScreens, canOpenScreens])
})

test('a role is assigned despite a warning if the person confirms it, but the next warning is shown again', async () => {
  const { usersController } = await openScreen(RoleNonResidentController)
  const getTechnician = () => usersController.table.matchingRows.find(({ id }) => id === 11)!
  void usersController.assignRole(getTechnician())
  const assigning = answerDialog({ group_id: 6 })
  await expect.poll(() => getTopmostDialogProps()?.lines).toEqual([expect.stringContaining('another role')])
  await answerDialog({})
  await assigning
  expect(getTechnician().designation_name).toBe('Accountant')
  void usersController.assignRole(getTechnician())
  await answerDialog({ group_id: 1 })
  expect(demo.getBodies('POST main/assignRoleGroupToUser').map(({ force }) => force)).toEqual([false, true, false])
})

test("a changed user is sent with `id` and without staff fields, and a warning doesn't count as success", async () => {
  const { usersController } = await openScreen(RoleNonResidentController)
  demo.setReply('PUT main/updateUser', { status: 'warning', message: 'In use.' })
  void usersController.editUser(usersController.table.matchingRows.find(({ id }) => id === 11)!)
  const form = { name: 'Suresh Rao', phone_no: '9811111111', email: '' }
  await answerDialog(form)
  expect(demo.getBodies('PUT main/updateUser')).toEqual([{ ...form, email: null, id: 11, group_id: 3 }])
  expect(getShownMessages()).toEqual(['warning: In use.'])
})

test('if a new user is refused, the message names the users with the same phone number or e-mail', async () => {
  const { usersController } = await openScreen(RoleNonResidentController)
  void usersController.addNonResident()
  await answerDialog({
    name: 'Uma Rao',
    phone_no: '9800000002',
    email: 'admin@demo.example',
    group_id: 3,
    cluster: ['A'],
  })
  expect(demo.getBodies('POST main/addUserAndAssignRole')).toMatchObject([
    { is_staff: true, custom: '{"cluster":["A"]}' },
  ])
  expect(getShownMessages().join()).toMatch(/Meera Nair, 9800000001, admin@demo.example.*Vikram Rao, 9800000002/s)
})

test("the groups of a plan can't be saved before they have loaded", async () => {
  const { plansController } = await openScreen(RoleNonResidentController)
  const { id } = demo.site.society.billTypes[0]!
  await Promise.all([plansController.changeBillType(id), plansController.updateBillPermission()])
  await plansController.updateBillPermission()
  expect(demo.getBodies('POST main/:society/billtypegroups')).toEqual([{ billTypeId: id, groups: [1, 6] }])
})

test('the person is asked before unsaved groups of a plan are discarded, but not after a save', async () => {
  const screen = await openScreen(RoleNonResidentController)
  const { plansController } = screen
  screen.changeView('plans')
  await plansController.changeBillType(demo.site.society.billTypes[0]!.id)
  plansController.billPermission = [6]
  closeTopmostView()
  await answerDialog({})
  expect([plansController.billPermission, hasUnsavedChanges()]).toEqual([[1, 6], false])
  plansController.billPermission = [1, 6, 4]
  expect(hasUnsavedChanges()).toBe(true)
  await plansController.updateBillPermission()
  expect(hasUnsavedChanges()).toBe(false)
})

test('a save keeps the groups that a colleague has added to the plan meanwhile', async () => {
  const { plansController } = await openScreen(RoleNonResidentController)
  await plansController.changeBillType(demo.site.society.billTypes[0]!.id)
  plansController.billPermission = [1, 6, 2]
  demo.setReply('POST main/:society/billtypeadmin', success('[1,3]'))
  await plansController.updateBillPermission()
  expect(demo.getBodies('POST main/:society/billtypegroups')).toMatchObject([{ groups: [1, 2, 3] }])
  expect([plansController.billPermission, plansController.hasUnsavedChanges]).toEqual([[1, 2, 3], false])
})

test('if the response to a save is lost, the latest groups and rights are loaded, and unsaved ticks stay', async () => {
  expectLogged(/unreachable/)
  const { plansController } = await openScreen(RoleNonResidentController)
  await plansController.changeBillType(demo.site.society.billTypes[0]!.id)
  plansController.billPermission = [1, 6, 2]
  demo.setReply('POST main/:society/billtypegroups', NO_REPLY)
  demo.setReply('POST main/:society/billtypeadmin', success('[1,3]'))
  await waitUntilSettled(await plansController.updateBillPermission())
  await expect.poll(() => plansController.billPermission).toEqual([1, 2, 3])

  const rights = await openScreen(RoleRightController)
  await rights.selectRole(3)
  rights.setPermission([{ key: 'BILL' }], 'R', true)
  demo.setReply('GET main/roles', [{ id: 3, name: 'groundstaff', permissions: { 'COM.R': 1 } }])
  demo.setReply('POST main/updatePermissions', NO_REPLY)
  await rights.update()
  await expect.poll(() => rights.grantedRights.map(({ key }) => key)).toEqual(['COM', 'BILL'])
  expect(rights.hasUnsavedChanges).toBe(true)
})

test("if the service refused to list a plan's groups, they are replaced only after a question", async () => {
  demo.setReply('POST main/:society/billtypeadmin', refusal('Not now.'))
  const { plansController } = await openScreen(RoleNonResidentController)
  await plansController.changeBillType(demo.site.society.billTypes[0]!.id)
  void plansController.updateBillPermission()
  await answerDialog()
  expect(demo.getRequests('POST main/:society/billtypegroups')).toEqual([])
  void plansController.updateBillPermission()
  await answerDialog({})
  expect(demo.getBodies('POST main/:society/billtypegroups')).toMatchObject([{ groups: [] }])
})

test("a save keeps the order of letters, the rights that are not displayed, and a colleague's changes", async () => {
  const group = { id: 4, name: 'resident', permissions: { 'BILL.RC': 1, 'STG.R': 1, 'PMT.R': 0 } as object }
  demo.setReply('GET main/roles', () => [{ ...group }])
  const screen = await openScreen(RoleRightController)
  await screen.selectRole(4)
  expect(screen.rightsData.map(({ key }) => key)).toEqual(['COM'])
  screen.setPermission([{ key: 'BILL' }, { key: 'COM' }], 'U', true)
  await screen.update()
  group.permissions = { 'BILL.RCU': 1, 'URD.R': 1 }
  screen.setPermission([{ key: 'BILL' }], 'R', false)
  await screen.update()
  const sent = demo.getBodies('POST main/updatePermissions').map((body) => Object.keys(body.permissions).join())
  expect(sent).toEqual(['BILL.RCU,STG.R,COM.U', 'BILL.CU,URD.R'])
  expect([screen.hasUnsavedChanges, Object.keys(screen.PERM)]).toEqual([false, ['BILL', 'URD']])
})

test("a group whose rights can't be parsed shows an error instead of no rights", async () => {
  expectLogged(/Error/)
  demo.setReply('GET main/roles', [{ id: 4, name: 'admin', permissions: '{"BILL.RC":1,' }])
  const screen = await openScreen(RoleRightController)
  await screen.selectRole(4)
  await screen.update()
  expect(demo.getRequests('POST main/updatePermissions')).toEqual([])
  expect(getShownMessages()).toContain('error: The data could not be loaded.')
})

test("renaming a group or a user doesn't restore rights or roles that a colleague has removed meanwhile", async () => {
  const { groupsController, usersController } = await openScreen(RoleNonResidentController)
  const form = { designation_name: 'Guard', name: 'groundstaff', remarks: 'Night' }
  void groupsController.addRole(groupsController.table.matchingRows.find(({ id }) => id === 3))
  demo.setReply('GET main/roles', [{ ...form, id: 3, permissions: { 'COM.R': 1 } }])
  await answerDialog(form)
  expect(demo.getBodies('POST main/updateRoleGroup')).toMatchObject([{ ...form, id: 3, permissions: { 'COM.R': 1 } }])

  const user = usersController.table.matchingRows.find(({ id }) => id === 11)!
  void usersController.editUser(user)
  const latestUser = { user_id: 11, name: 'Suresh', phone_no: '9811111111', group_id: 6 }
  demo.setReply('GET main/getSupAdminUsersGroupRole', success([latestUser]))
  await answerDialog({ name: 'Suresh Rao', phone_no: String(user.phone_no), email: '' })
  const body = { id: 11, name: 'Suresh Rao', phone_no: '9811111111', group_id: 6 }
  expect(demo.getBodies('PUT main/updateUser')).toMatchObject([body])
})

test.each([
  [success({ 'PMT.R': 1 }), true],
  [success(), false],
  [{ ...refusal('No.'), data: { 'PMT.R': 1 } }, false],
])('after the reply %j, the rights of the signed-in person are replaced: %s', async (reply, isReplaced) => {
  const screen = await openScreen(RoleRightController, { permissions: ['STG.R'] })
  demo.setReply('POST main/updatePermissions', reply)
  await screen.selectRole(6)
  await screen.update()
  expect((await waitUntilSettled(screen)).loggedinUser.permissions).toEqual([isReplaced ? 'PMT.R' : 'STG.R'])
})
