import type { Account, AccountCategory, AccountGroup } from '@/admin/books/account'
import { collection } from '../core/collection'
import type { Site } from '../core/route'
import { share } from '../core/share'

/** The accounts that entries go to. A sample account's id is its ledger code. */
export const ACCOUNT = {
  bank: 1001,
  cash: 1002,
  receivable: 1201,
  capital: 2001,
  vendor: 2201,
  SGST: 2301,
  CGST: 2302,
  IGST: 2303,
  otherIncome: 4009,
  hallRent: 4101,
  security: 5001,
  repairs: 5002,
  discounts: 5009,
}

const CHART: [group: string, AccountCategory, accounts: Record<number, string>][] = [
  ['Bank and Cash', 'ASSETS_CASH_AND_BANK', { 1001: 'Current Account', 1002: 'Cash in Hand' }],
  ['Receivables', 'ASSETS_OTHER', { 1201: 'Dues from Residents' }],
  ['Funds', 'LIABILITIES', { 2001: 'Corpus Fund', 2101: 'Sinking Fund' }],
  ['Vendors', 'LIABILITIES', { 2201: 'Nightwatch Security Services', 2202: 'Skyrise Elevators' }],
  ['Tax', 'LIABILITIES', { 2301: 'SGST', 2302: 'CGST', 2303: 'IGST' }],
  [
    'Member Income',
    'INCOME_RESIDENT',
    { 4001: 'Maintenance', 4002: 'Water', 4003: 'Electricity', 4009: 'Other Charges' },
  ],
  ['Other Income', 'INCOME_NON_RESIDENT', { 4101: 'Hall Rent', 4102: 'Bank Interest' }],
  ['Expenses', 'EXPENSE', { 5001: 'Security', 5002: 'Repairs', 5009: 'Discounts Given' }],
]

export const groupsOf = share((): AccountGroup[] => CHART.map(([name, category], n) => ({ id: n + 1, name, category })))

export const accountsOf = share((): Account[] =>
  CHART.flatMap(([group, category, accounts], n) =>
    Object.entries(accounts).map(([code, name]) => {
      const type = group === 'Tax' ? 'TAX' : 'SOCIETY'
      return { id: Number(code), code, name, category, group_id: n + 1, type, status: 1, data: null }
    }),
  ),
)

export const accountRegister = collection(accountsOf, {
  name: 'account',
  filters: { id: 'id', type: 'type', categories: 'category', group_id: 'group_id' },
  texts: ['data'],
})

/** The account that a charge's income goes to. */
export const incomeAccount = (site: Site, glCode: unknown) =>
  accountsOf(site).find(({ code }) => code && code === glCode)?.id ?? ACCOUNT.otherIncome

/** Where residents' cheques come from: a payment's `o_bank` is one of these ids. */
export const BANKS = ['Lakeside Bank', 'Deccan Cooperative Bank', 'Western Savings Bank'].map((name, n) => ({
  id: n + 1,
  name,
}))
