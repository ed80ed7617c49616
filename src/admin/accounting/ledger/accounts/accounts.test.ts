import { getAccounts, getAccountGroups } from '@demo/books/accounts'
import { expect, test } from 'vitest'
import { accounts } from '@/admin/books/account'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { groups, groupsAcc } from '../chartOfAccounts'
import { getSentBodies, getLedgerRoute, openSection, submitDialog } from '../testing/openSection'
import { AccountsController } from './AccountsController'
import { GroupsController } from './GroupsController'
import { OpeningBalancesController } from './OpeningBalancesController'

test.each([
  [{ name: 'n'.repeat(60) }, 'success: The group has been added.'],
  [{ name: '', gl_code: 'c'.repeat(61) }, 'warning: Name is required !'],
  [{ name: 'n'.repeat(61) }, 'warning: Name should be less then or equal to 60 characters !'],
  [{ name: 'Loans', gl_code: 'c'.repeat(61) }, 'warning: GL Code should be less then or equal to 60 characters !'],
  [{ name: 'Funds' }, 'error: There is such a group already.'],
])('saving the new group %o shows "%s"', async (typed, message) => {
  const register = await openSection(GroupsController)
  register.category = 'EXPENSE'
  void register.addGroups()
  await submitDialog(typed)
  expect(getShownMessages()).toEqual([message])
  expect(register.table.total).toBe(message.startsWith('success') ? 2 : 1)
})

test('the accounts of a group are ticked as the service stored them, and sent in ascending order', async () => {
  const register = await openSection(GroupsController)
  demo.setReply(getLedgerRoute('GET getaccountgroups'), {
    data: [{ ...groups.findById(3), associated_accounts: '[77,"2101"]' }],
  })
  void register.checkAccountsForGroup(groups.findById(3)!)
  await waitUntilSettled()
  expect(getTopmostDialogProps()).toMatchObject({ fields: { ids: { initialValue: [2101] } } })
  await submitDialog({ ids: [2101, 1001] })
  expect(getSentBodies('POST updategroup')).toMatchObject([
    { id: 3, name: 'Funds', associated_accounts: '[1001,2101]' },
  ])
})

test('an inactive account stays inactive when it is moved to another group', async () => {
  const register = await openSection(AccountsController)
  await register.activatedeactivateAccount(accounts.findById(2202)!, 0)
  await waitUntilSettled()
  void register.addAccounts(accounts.findById(2202))
  await submitDialog({ category: 'EXPENSE', group_id: 8 })
  expect(getSentBodies('POST editaccount')[1]).toMatchObject({ id: 2202, status: 0, category: 'EXPENSE', group_id: 8 })
  expect(groupsAcc('vendors').map(({ id }) => id)).toEqual([2201])
})

test('changes that a colleague made meanwhile are kept when a group or an account is saved', async () => {
  const register = await openSection(GroupsController)
  const [funds, elevators] = [getAccountGroups(demo.site)[2]!, getAccounts(demo.site).find(({ id }) => id === 2202)!]
  void register.checkAccountsForGroup(groups.findById(3)!)
  await waitUntilSettled()
  funds.associated_accounts = [5001]
  await submitDialog({ ids: [1001] })
  expect(getSentBodies('POST updategroup')).toMatchObject([{ associated_accounts: '[1001,5001]' }])

  void (await openSection(AccountsController)).addAccounts(accounts.findById(2202))
  Object.assign(elevators, { status: 0, code: 'LIFT' })
  await submitDialog({ name: 'Skyrise' })
  expect(getSentBodies('POST editaccount')).toMatchObject([{ name: 'Skyrise', code: 'LIFT', status: 0, group_id: 4 }])
})

test("an opening balance must be added before it can be edited, and it can't be 0", async () => {
  const openings = await openSection(OpeningBalancesController)
  await openings.updateOpeningBalance(accounts.findById(1001))
  void openings.addOpeningBalance()
  const balance = { id: 1001, date_time: '2024-04-01', amount: 0, type: 'DR' }
  await answerDialog(balance)
  expect(getShownMessages()).toEqual([
    'warning: Amount is mandatory !',
    'warning: First add opening balance for this account!',
  ])

  await answerDialog({ ...balance, amount: 10.5 })
  void openings.updateOpeningBalance(accounts.findById(1001))
  await submitDialog({ type: 'CR' })
  expect(getSentBodies('POST editopeningamount')).toEqual([{ ...balance, amount: 10.5, type: 'CR' }])
  expect(openings.openBalance.rows[0]).toMatchObject({ id: 1001, type: 'CR' })
})
