// The older API for bank and cash accounts. It uses the same vouchers as the ledger.
import type { BankEntry } from '@/admin/accounting/bankEntry'
import { sumAmounts } from '@/common/format/money'
import { getAccounts } from '../books/accounts'
import { toAmountText } from '../books/calculateBill'
import { getBooks } from '../books/sampleBooks'
import { applyFilters, createPeriodFilters } from '../core/crudHandlers'
import { success, type Handler, type Routes, type Site } from '../core/route'

const getAccountsOfCategory = (site: Site, categoryName: string) =>
  getAccounts(site).filter(({ category }) => category === categoryName)

const createAccountNumber = (id: number) => `5010044${id}`

const getBankEntries = (site: Site, side: 'debits' | 'credits') =>
  getAccountsOfCategory(site, 'ASSETS_CASH_AND_BANK').flatMap((account) =>
    getBooks(site).vouchers.flatMap(({ id, date_time, remarks, [side]: voucherLines }) =>
      voucherLines
        .filter((line) => line.id === account.id)
        .map(({ amount }): BankEntry => ({
          id,
          transaction_date: date_time,
          amount,
          account_name: account.name,
          account_no: createAccountNumber(account.id),
          remarks,
        })),
    ),
  )

const listBankEntries =
  (side: 'debits' | 'credits'): Handler =>
  (call, site) =>
    applyFilters(
      getBankEntries(site, side),
      createPeriodFilters<BankEntry>((entry) => entry.transaction_date),
      call,
      site,
    ).sort((a, b) => b.transaction_date.localeCompare(a.transaction_date))

export const bankAccountRoutes: Routes = {
  'GET main/bankAccounts': (_, site) =>
    getAccountsOfCategory(site, 'ASSETS_CASH_AND_BANK').map(({ id, name }, n) => {
      const sumSide = (side: 'debits' | 'credits') =>
        sumAmounts(
          getBankEntries(site, side).flatMap((entry) =>
            entry.account_no === createAccountNumber(id) ? entry.amount : [],
          ),
        )
      const [total_income, total_expense] = [sumSide('debits'), sumSide('credits')]
      const balance = toAmountText(sumAmounts([total_income, -total_expense]))
      return {
        id,
        bank_name: name,
        branch_name: n ? null : 'Lake Road',
        account_no: createAccountNumber(id),
        balance,
        total_income,
        total_expense,
      }
    }),
  'GET main/accountIncome/:from_date/:to_date': listBankEntries('debits'),
  'GET main/accountExpense/:from_date/:to_date': listBankEntries('credits'),
  'GET main/expenseByDate/:from_date/:to_date': listBankEntries('credits'),
  'GET main/category': (_, site) => getAccountsOfCategory(site, 'EXPENSE').map(({ id, name }) => ({ id, name })),
  'GET main/paymentModes': () =>
    ['Cheque', 'Cash', 'Demand Draft', 'NEFT', 'UPI', 'IMPS', 'Online'].map((name, n) => ({ id: n + 1, name })),
  'POST main/addExpense': ({ body: { amount, category, bankAccount, transactionDate, remarks } }, site) => {
    const toVoucherLines = (id: string) => [{ id: Number(id), amount }]
    getBooks(site).addVoucher({
      type: 'EXPENSE',
      date_time: transactionDate,
      debits: toVoucherLines(category),
      credits: toVoucherLines(bankAccount),
      remarks,
    })
    return success(undefined, 'The expense has been added.')
  },
}
