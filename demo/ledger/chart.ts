// Groups, accounts and opening balances, and the syncs that open accounts.
import type { Account, AccountCategory } from '@/admin/books/account'
import { accountRegister, accountsOf, groupsOf, openingVoucher } from '../books/accounts'
import { chargesOf } from '../books/charges'
import { booksOf } from '../books/history'
import { createCrudHandlers } from '../core/collection'
import { findById } from '../core/records'
import { acknowledge, refusal, success, type Handler, type Routes, type Site } from '../core/route'
import { nextId } from '../core/sample'

const groupRegister = createCrudHandlers(groupsOf, {
  name: 'group',
  filters: { id: 'id' },
  jsonFields: ['associated_accounts'],
  getRefusalReason: ({ name }, others) => others.some((other) => other.name === name) && 'There is such a group already.',
})

const deleteGroup: Handler = (call, site) =>
  accountsOf(site).some(({ group_id }) => group_id === Number(call.query.id))
    ? refusal('The group still has accounts.')
    : groupRegister.remove(call, site)

const deleteAccount: Handler = (call, site) =>
  booksOf(site).vouchers.some(({ debits, credits }) => [...debits, ...credits].some(({ id }) => id === +call.query.id))
    ? refusal('The account has transactions.')
    : accountRegister.remove(call, site)

const saveOpening =
  (isChange: boolean): Handler =>
  ({ body: { id, date_time, amount, type } }, site) => {
    const account = findById(accountsOf(site), id)
    if (!account) return refusal('There is no such account.')
    if (account.data?.OPENING && !isChange) return refusal('The account has an opening balance already.')
    const books = booksOf(site)
    const former = books.vouchers.find(({ type, data }) => type === 'OPENING' && data?.account_id === account.id)
    if (former) books.reverse(former)
    account.data = { ...account.data, OPENING: { date_time, amount, type } }
    books.postVoucher(openingVoucher(account))
    return success(undefined, 'The opening balance has been saved.')
  }

/** Opens those of the named accounts that the ledger lacks, in the first group of the category. */
function openAccounts(site: Site, category: AccountCategory, wanted: Pick<Account, 'name' | 'type'>[]) {
  const group = groupsOf(site).find((group) => group.category === category)
  if (!group) return refusal('The category has no group.')
  const accounts = accountsOf(site)
  const missing = wanted.filter(({ name }) => !accounts.some((account) => account.name === name))
  for (const one of missing) accounts.push({ ...one, id: nextId(accounts), category, group_id: group.id, status: 1 })
  return success(undefined, `Accounts opened: ${missing.length}.`)
}

const syncCharges: Handler = ({ body }, site) => {
  const wanted = chargesOf(site).map(({ name }) => ({ name, type: 'SOCIETY' }))
  return openAccounts(site, body.category, wanted)
}

const GST_ACCOUNTS = ['SGST', 'CGST', 'IGST'].map((name) => ({ name, type: 'TAX' }))

export const chartRoutes: Routes = {
  'GET payment/v1/society/:society/getaccountgroups': groupRegister.list(),
  'POST payment/v1/society/:society/addgroup': groupRegister.add,
  'POST payment/v1/society/:society/editgroup': groupRegister.update,
  'POST payment/v1/society/:society/updategroup': groupRegister.update,
  'DELETE payment/v1/society/:society/deletegroup': deleteGroup,

  'POST payment/v1/society/:society/addaccount': accountRegister.add,
  'POST payment/v1/society/:society/editaccount': accountRegister.update,
  'DELETE payment/v1/society/:society/deleteaccount': deleteAccount,

  'GET payment/v1/society/:society/getopeningbalance': (_, site) =>
    success(accountsOf(site).flatMap(({ id, data }) => (data?.OPENING ? { ...data.OPENING, id } : []))),
  'POST payment/v1/society/:society/addopeningamount': saveOpening(false),
  'POST payment/v1/society/:society/editopeningamount': saveOpening(true),

  'POST main/syncchargeaccounts': syncCharges,
  'PUT payment/v1/society/:society/creategsttaxes': ({ body }, site) => openAccounts(site, body.category, GST_ACCOUNTS),
  // Here all units share one account, and every bill and payment is booked as it is entered.
  'POST main/syncresidentaccounts': acknowledge("The residents' accounts are up to date."),
  'POST main/syncbillstoaccount': acknowledge('All bills are in the ledger.'),
  'POST payment/v1/society/:society/syncpaymenttoaccount': acknowledge('All payments are in the ledger.'),
}
