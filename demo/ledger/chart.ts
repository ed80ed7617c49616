// Account groups, accounts and opening balances, and the requests that add missing accounts.
import type { Account, AccountCategory } from '@/admin/books/account'
import { accountHandlers, getAccounts, getAccountGroups, createOpeningVoucher } from '../books/accounts'
import { getCharges } from '../books/charges'
import { getBooks } from '../books/sampleBooks'
import { createCrudHandlers } from '../core/crudHandlers'
import { findById } from '../core/records'
import { acknowledge, refusal, success, type Handler, type Routes, type Site } from '../core/route'
import { nextId } from '../core/sampleHelpers'

const groupHandlers = createCrudHandlers(getAccountGroups, {
  name: 'group',
  filters: { id: 'id' },
  jsonFields: ['associated_accounts'],
  getRefusalReason: ({ name }, others) =>
    others.some((other) => other.name === name) && 'There is such a group already.',
})

const deleteGroup: Handler = (call, site) =>
  getAccounts(site).some(({ group_id }) => group_id === Number(call.query.id))
    ? refusal('The group still has accounts.')
    : groupHandlers.remove(call, site)

const deleteAccount: Handler = (call, site) =>
  getBooks(site).vouchers.some(({ debits, credits }) => [...debits, ...credits].some(({ id }) => id === +call.query.id))
    ? refusal('The account has transactions.')
    : accountHandlers.remove(call, site)

const createOpeningHandler =
  (isChange: boolean): Handler =>
  ({ body: { id, date_time, amount, type } }, site) => {
    const account = findById(getAccounts(site), id)
    if (!account) return refusal('There is no such account.')
    if (account.data?.OPENING && !isChange) return refusal('The account has an opening balance already.')
    const books = getBooks(site)
    const oldVoucher = books.vouchers.find(({ type, data }) => type === 'OPENING' && data?.account_id === account.id)
    if (oldVoucher) books.removeRecord(oldVoucher)
    account.data = { ...account.data, OPENING: { date_time, amount, type } }
    books.addVoucher(createOpeningVoucher(account))
    return success(undefined, 'The opening balance has been saved.')
  }

/** Adds the accounts that the ledger does not have yet to the first group of the category. */
function addMissingAccounts(site: Site, category: AccountCategory, neededAccounts: Pick<Account, 'name' | 'type'>[]) {
  const group = getAccountGroups(site).find((group) => group.category === category)
  if (!group) return refusal('The category has no group.')
  const accounts = getAccounts(site)
  const missingAccounts = neededAccounts.filter(({ name }) => !accounts.some((account) => account.name === name))
  for (const account of missingAccounts)
    accounts.push({ ...account, id: nextId(accounts), category, group_id: group.id, status: 1 })
  return success(undefined, `Accounts opened: ${missingAccounts.length}.`)
}

const addChargeAccounts: Handler = ({ body }, site) => {
  const chargeAccounts = getCharges(site).map(({ name }) => ({ name, type: 'SOCIETY' }))
  return addMissingAccounts(site, body.category, chargeAccounts)
}

const GST_ACCOUNTS = ['SGST', 'CGST', 'IGST'].map((name) => ({ name, type: 'TAX' }))

export const chartRoutes: Routes = {
  'GET payment/v1/society/:society/getaccountgroups': groupHandlers.list(),
  'POST payment/v1/society/:society/addgroup': groupHandlers.add,
  'POST payment/v1/society/:society/editgroup': groupHandlers.update,
  'POST payment/v1/society/:society/updategroup': groupHandlers.update,
  'DELETE payment/v1/society/:society/deletegroup': deleteGroup,

  'POST payment/v1/society/:society/addaccount': accountHandlers.add,
  'POST payment/v1/society/:society/editaccount': accountHandlers.update,
  'DELETE payment/v1/society/:society/deleteaccount': deleteAccount,

  'GET payment/v1/society/:society/getopeningbalance': (_, site) =>
    success(getAccounts(site).flatMap(({ id, data }) => (data?.OPENING ? { ...data.OPENING, id } : []))),
  'POST payment/v1/society/:society/addopeningamount': createOpeningHandler(false),
  'POST payment/v1/society/:society/editopeningamount': createOpeningHandler(true),

  'POST main/syncchargeaccounts': addChargeAccounts,
  'PUT payment/v1/society/:society/creategsttaxes': ({ body }, site) =>
    addMissingAccounts(site, body.category, GST_ACCOUNTS),
  // These requests need no work. On the demo site all units share one account, and each bill and payment is booked at
  // once.
  'POST main/syncresidentaccounts': acknowledge("The residents' accounts are up to date."),
  'POST main/syncbillstoaccount': acknowledge('All bills are in the ledger.'),
  'POST payment/v1/society/:society/syncpaymenttoaccount': acknowledge('All payments are in the ledger.'),
}
