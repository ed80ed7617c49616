// The main service's older view of the bank and cash accounts, over the same vouchers as the ledger.
import type { AccountEntry } from '@/admin/accounting/accountEntry'
import { sumAmounts } from '@/common/format/money'
import { accountsOf } from '../books/accounts'
import { asText } from '../books/draftBill'
import { booksOf } from '../books/history'
import { applyFilters, createPeriodFilters } from '../core/collection'
import { success, type Handler, type Routes, type Site } from '../core/route'

const ofCategory = (site: Site, wanted: string) => accountsOf(site).filter(({ category }) => category === wanted)

const numberOf = (id: number) => `5010044${id}`

const entriesOf = (site: Site, side: 'debits' | 'credits') =>
  ofCategory(site, 'ASSETS_CASH_AND_BANK').flatMap((account) =>
    booksOf(site).vouchers.flatMap(({ id, date_time, remarks, [side]: legs }) =>
      legs
        .filter((leg) => leg.id === account.id)
        .map(({ amount }): AccountEntry => ({
          id,
          transaction_date: date_time,
          amount,
          account_name: account.name,
          account_no: numberOf(account.id),
          remarks,
        })),
    ),
  )

const entries =
  (side: 'debits' | 'credits'): Handler =>
  (call, site) =>
    applyFilters(
      entriesOf(site, side),
      createPeriodFilters<AccountEntry>((entry) => entry.transaction_date),
      call,
      site,
    ).sort((a, b) => b.transaction_date.localeCompare(a.transaction_date))

export const bankAccountRoutes: Routes = {
  'GET main/bankAccounts': (_, site) =>
    ofCategory(site, 'ASSETS_CASH_AND_BANK').map(({ id, name }, n) => {
      const total = (side: 'debits' | 'credits') =>
        sumAmounts(entriesOf(site, side).flatMap((entry) => (entry.account_no === numberOf(id) ? entry.amount : [])))
      const [total_income, total_expense] = [total('debits'), total('credits')]
      const balance = asText(sumAmounts([total_income, -total_expense]))
      return {
        id,
        bank_name: name,
        branch_name: n ? null : 'Lake Road',
        account_no: numberOf(id),
        balance,
        total_income,
        total_expense,
      }
    }),
  'GET main/accountIncome/:from_date/:to_date': entries('debits'),
  'GET main/accountExpense/:from_date/:to_date': entries('credits'),
  'GET main/expenseByDate/:from_date/:to_date': entries('credits'),
  'GET main/category': (_, site) => ofCategory(site, 'EXPENSE').map(({ id, name }) => ({ id, name })),
  'GET main/paymentModes': () =>
    ['Cheque', 'Cash', 'Demand Draft', 'NEFT', 'UPI', 'IMPS', 'Online'].map((name, n) => ({ id: n + 1, name })),
  'POST main/addExpense': ({ body: { amount, category, bankAccount, transactionDate, remarks } }, site) => {
    const leg = (id: string) => [{ id: Number(id), amount }]
    booksOf(site).postVoucher({
      type: 'EXPENSE',
      date_time: transactionDate,
      debits: leg(category),
      credits: leg(bankAccount),
      remarks,
    })
    return success(undefined, 'The expense has been added.')
  },
}
