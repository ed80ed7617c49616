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
import { closeTopmost, hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { RoleRightController } from './rights/RoleRightController'
import { RoleNonResidentController } from './RoleNonResidentController'

test('the back office, family members and partners are not listed', async () => {
  const rows = [
    ['Backend', 'admin'],
    ['Family', 'member'],
    ['Partner', 'partner'],
    ['Guard', 'groundstaff'],
  ]
  const users = rows.map(([designation_name, role_name], user_id) => ({ user_id, designation_name, role_name }))
  demo.on('GET main/getSupAdminUsersGroupRole', success(users))
  const screen = await openScreen(RoleNonResidentController)
  expect(screen.usersController.table.rows).toMatchObject([{ designation_name: 'Guard' }])
  expect(screen.groupsController.table.matchingRows.map(({ name }) => name)).not.toContain('partner')
})

test.each([
  [['URD.R'], false],
  [['URD.R', 'TMP.C', 'UACT.CRUD', 'OBT.R'], false],
  [['URD.R', 'STG.R'], true],
])('with %j, the menu leads to the role groups, and their screens open: %s', async (permissions, canOpenScreens) => {
  const shell = await openShell({ permissions })
  const links = shell.rights.menuListItems.flatMap((item) => item.links.map(({ path }) => path))
  expect([links.includes('/user'), links.includes('/add-role-nonresident')]).toEqual([true, canOpenScreens])
  const others = ['/role-right', '/add-admin', '/switch-mapping-user'] as const
  const viewer = { ...shell.session.loggedinUser, hasPermission: shell.rights.hasPermission }
  expect(others.map((path) => canOpen(path, viewer))).toEqual([canOpenScreens, canOpenScreens, canOpenScreens])
})

test('a warned assignment is forced once it is confirmed, and the next one is not', async () => {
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
  expect(demo.bodies('POST main/assignRoleGroupToUser').map(({ force }) => force)).toEqual([false, true, false])
})

test('an edit sends the id as `id` and no staff fields; a warning is no success', async () => {
  const { usersController } = await openScreen(RoleNonResidentController)
  demo.on('PUT main/updateUser', { status: 'warning', message: 'In use.' })
  void usersController.editUser(usersController.table.matchingRows.find(({ id }) => id === 11)!)
  const form = { name: 'Suresh Rao', phone_no: '9811111111', email: '' }
  await answerDialog(form)
  expect(demo.bodies('PUT main/updateUser')).toEqual([{ ...form, email: null, id: 11, group_id: 3 }])
  expect(getShownMessages()).toEqual(['warning: In use.'])
})

test('a refused new user names those who hold the number and the address', async () => {
  const { usersController } = await openScreen(RoleNonResidentController)
  void usersController.addNonResident()
  await answerDialog({
    name: 'Uma Rao',
    phone_no: '9800000002',
    email: 'admin@demo.example',
    group_id: 3,
    cluster: ['A'],
  })
  expect(demo.bodies('POST main/addUserAndAssignRole')).toMatchObject([{ is_staff: true, custom: '{"cluster":["A"]}' }])
  expect(getShownMessages().join()).toMatch(/Meera Nair, 9800000001, admin@demo.example.*Vikram Rao, 9800000002/s)
})

test('the groups of a plan are not saved before they have loaded', async () => {
  const { plansController } = await openScreen(RoleNonResidentController)
  const { id } = demo.site.society.billTypes[0]!
  await Promise.all([plansController.changeBillType(id), plansController.updateBillPermission()])
  await plansController.updateBillPermission()
  expect(demo.bodies('POST main/:society/billtypegroups')).toEqual([{ billTypeId: id, groups: [1, 6] }])
})

test('ticked groups of a plan are not left without a question, and saved ones are', async () => {
  const screen = await openScreen(RoleNonResidentController)
  const { plansController } = screen
  screen.changeView('plans')
  await plansController.changeBillType(demo.site.society.billTypes[0]!.id)
  plansController.billPermission = [6]
  closeTopmost()
  await answerDialog({})
  expect([plansController.billPermission, hasUnsavedChanges()]).toEqual([[1, 6], false])
  plansController.billPermission = [1, 6, 4]
  expect(hasUnsavedChanges()).toBe(true)
  await plansController.updateBillPermission()
  expect(hasUnsavedChanges()).toBe(false)
})

test('a ticked group joins those that a colleague has given the plan since', async () => {
  const { plansController } = await openScreen(RoleNonResidentController)
  await plansController.changeBillType(demo.site.society.billTypes[0]!.id)
  plansController.billPermission = [1, 6, 2]
  demo.on('POST main/:society/billtypeadmin', success('[1,3]'))
  await plansController.updateBillPermission()
  expect(demo.bodies('POST main/:society/billtypegroups')).toMatchObject([{ groups: [1, 2, 3] }])
  expect([plansController.billPermission, plansController.hasUnsavedChanges]).toEqual([[1, 2, 3], false])
})

test('after a lost answer, groups and rights are shown as they are by now, with the ticks that are not saved', async () => {
  expectLogged(/unreachable/)
  const { plansController } = await openScreen(RoleNonResidentController)
  await plansController.changeBillType(demo.site.society.billTypes[0]!.id)
  plansController.billPermission = [1, 6, 2]
  demo.on('POST main/:society/billtypegroups', NO_REPLY)
  demo.on('POST main/:society/billtypeadmin', success('[1,3]'))
  await waitUntilSettled(await plansController.updateBillPermission())
  await expect.poll(() => plansController.billPermission).toEqual([1, 2, 3])

  const rights = await openScreen(RoleRightController)
  await rights.selectRole(3)
  rights.setPermission([{ key: 'BILL' }], 'R', true)
  demo.on('GET main/roles', [{ id: 3, name: 'groundstaff', permissions: { 'COM.R': 1 } }])
  demo.on('POST main/updatePermissions', NO_REPLY)
  await rights.update()
  await expect.poll(() => rights.grantedRights.map(({ key }) => key)).toEqual(['COM', 'BILL'])
  expect(rights.hasUnsavedChanges).toBe(true)
})

test('the groups of a plan that the service would not list are replaced only after a question', async () => {
  demo.on('POST main/:society/billtypeadmin', refusal('Not now.'))
  const { plansController } = await openScreen(RoleNonResidentController)
  await plansController.changeBillType(demo.site.society.billTypes[0]!.id)
  void plansController.updateBillPermission()
  await answerDialog()
  expect(demo.sent('POST main/:society/billtypegroups')).toEqual([])
  void plansController.updateBillPermission()
  await answerDialog({})
  expect(demo.bodies('POST main/:society/billtypegroups')).toMatchObject([{ groups: [] }])
})

test('a save keeps the order of letters, the rights not on view, and what somebody else has changed since', async () => {
  const group = { id: 4, name: 'resident', permissions: { 'BILL.RC': 1, 'STG.R': 1, 'PMT.R': 0 } as object }
  demo.on('GET main/roles', () => [{ ...group }])
  const screen = await openScreen(RoleRightController)
  await screen.selectRole(4)
  expect(screen.rightsData.map(({ key }) => key)).toEqual(['COM'])
  screen.setPermission([{ key: 'BILL' }, { key: 'COM' }], 'U', true)
  await screen.update()
  group.permissions = { 'BILL.RCU': 1, 'URD.R': 1 }
  screen.setPermission([{ key: 'BILL' }], 'R', false)
  await screen.update()
  const sent = demo.bodies('POST main/updatePermissions').map((body) => Object.keys(body.permissions).join())
  expect(sent).toEqual(['BILL.RCU,STG.R,COM.U', 'BILL.CU,URD.R'])
  expect([screen.hasUnsavedChanges, Object.keys(screen.PERM)]).toEqual([false, ['BILL', 'URD']])
})

test('a group whose rights cannot be read is not shown as one without any', async () => {
  expectLogged(/Error/)
  demo.on('GET main/roles', [{ id: 4, name: 'admin', permissions: '{"BILL.RC":1,' }])
  const screen = await openScreen(RoleRightController)
  await screen.selectRole(4)
  await screen.update()
  expect(demo.sent('POST main/updatePermissions')).toEqual([])
  expect(getShownMessages()).toContain('error: This could not be loaded.')
})

test('renaming a group or a user brings back no rights and no role that were taken away meanwhile', async () => {
  const { groupsController, usersController } = await openScreen(RoleNonResidentController)
  const form = { designation_name: 'Guard', name: 'groundstaff', remarks: 'Night' }
  void groupsController.addRole(groupsController.table.matchingRows.find(({ id }) => id === 3))
  demo.on('GET main/roles', [{ ...form, id: 3, permissions: { 'COM.R': 1 } }])
  await answerDialog(form)
  expect(demo.bodies('POST main/updateRoleGroup')).toMatchObject([{ ...form, id: 3, permissions: { 'COM.R': 1 } }])

  const user = usersController.table.matchingRows.find(({ id }) => id === 11)!
  void usersController.editUser(user)
  const latestUser = { user_id: 11, name: 'Suresh', phone_no: '9811111111', group_id: 6 }
  demo.on('GET main/getSupAdminUsersGroupRole', success([latestUser]))
  await answerDialog({ name: 'Suresh Rao', phone_no: String(user.phone_no), email: '' })
  const body = { id: 11, name: 'Suresh Rao', phone_no: '9811111111', group_id: 6 }
  expect(demo.bodies('PUT main/updateUser')).toMatchObject([body])
})

test.each([
  [success({ 'PMT.R': 1 }), true],
  [success(), false],
  [{ ...refusal('No.'), data: { 'PMT.R': 1 } }, false],
])('after the reply %j, one’s own rights are replaced: %s', async (reply, isReplaced) => {
  const screen = await openScreen(RoleRightController, { permissions: ['STG.R'] })
  demo.on('POST main/updatePermissions', reply)
  await screen.selectRole(6)
  await screen.update()
  expect((await waitUntilSettled(screen)).loggedinUser.permissions).toEqual([isReplaced ? 'PMT.R' : 'STG.R'])
})
