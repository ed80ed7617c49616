import type { Account, AccountCategory, AccountGroup } from '@/admin/books/account'
import { createCrudHandlers } from '../core/crudHandlers'
import type { Site } from '../core/route'
import { dateInMonth } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'

/** The accounts on which the demo site books. The id of a sample account is the same as its ledger code. */
export const ACCOUNT_IDS = {
  bank: 1001,
  cash: 1002,
  tdsReceivable: 1301,
  receivable: 1201,
  capital: 2001,
  openings: 2901,
  vendor: 2201,
  SGST: 2301,
  CGST: 2302,
  IGST: 2303,
  tdsPayable: 2311,
  otherIncome: 4009,
  hallRent: 4101,
  security: 5001,
  repairs: 5002,
  discounts: 5009,
}

const CHART_OF_ACCOUNTS: [group: string, AccountCategory, accounts: Record<number, string>][] = [
  ['Bank and Cash', 'ASSETS_CASH_AND_BANK', { 1001: 'Current Account', 1002: 'Cash in Hand' }],
  ['Receivables', 'ASSETS_OTHER', { 1201: 'Dues from Residents' }],
  ['Funds', 'LIABILITIES', { 2001: 'Corpus Fund', 2101: 'Sinking Fund', 2901: 'Opening Balance Difference' }],
  ['Vendors', 'LIABILITIES', { 2201: 'Nightwatch Security Services', 2202: 'Skyrise Elevators' }],
  ['Tax', 'LIABILITIES', { 2301: 'SGST', 2302: 'CGST', 2303: 'IGST' }],
  [
    'Member Income',
    'INCOME_RESIDENT',
    { 4001: 'Maintenance', 4002: 'Water', 4003: 'Electricity', 4009: 'Other Charges' },
  ],
  ['Other Income', 'INCOME_NON_RESIDENT', { 4101: 'Hall Rent', 4102: 'Bank Interest' }],
  ['Expenses', 'EXPENSE', { 5001: 'Security', 5002: 'Repairs', 5009: 'Discounts Given' }],
  ['Tax Payables', 'LIABILITIES', { 2311: 'TDS Payable' }],
  ['Tax Receivables', 'ASSETS_OTHER', { 1301: 'TDS Receivable' }],
]

const OPENING_SIDES: Record<string, string> = { 1002: 'DR', 2101: 'CR' }

export const getAccountGroups = perSite((): AccountGroup[] =>
  CHART_OF_ACCOUNTS.map(([name, category], n) => ({ id: n + 1, name, category })),
)

export const getAccounts = perSite((): Account[] =>
  CHART_OF_ACCOUNTS.flatMap(([group, category, accounts], n) =>
    Object.entries(accounts).map(([code, name]) => {
      const type = group === 'Tax' ? 'TAX' : 'SOCIETY'
      const side = OPENING_SIDES[code]
      const data = side ? { OPENING: { date_time: dateInMonth(-12), amount: '85400.50', type: side } } : null
      return { id: Number(code), code, name, category, group_id: n + 1, type, status: 1, data }
    }),
  ),
)

export const accountHandlers = createCrudHandlers(getAccounts, {
  name: 'account',
  filters: { id: 'id', type: 'type', categories: 'category', group_id: 'group_id' },
  jsonFields: ['data'],
  getRefusalReason: ({ name, group_id }, others, site) => {
    if (!getAccountGroups(site).some(({ id }) => id === Number(group_id)))
      return 'Please choose a group for the account.'
    return (
      others.some((other) => other.name === name && other.group_id === group_id) &&
      'The group has such an account already.'
    )
  },
  getComputedFields: ({ type }) => ({ type: type ?? 'SOCIETY' }),
})

/** The other side of an opening balance is booked on a separate account, so that debits and credits agree. */
export function createOpeningVoucher({ id, data }: Account) {
  const { date_time, amount, type } = data!.OPENING!
  const [accountLines, differenceLines] = [[{ id, amount }], [{ id: ACCOUNT_IDS.openings, amount }]]
  const [debits, credits] = type === 'DR' ? [accountLines, differenceLines] : [differenceLines, accountLines]
  return { type: 'OPENING', date_time, debits, credits, remarks: 'Opening balance', data: { account_id: id } }
}

/** The account on which the income of a charge is booked. */
export const getIncomeAccountId = (site: Site, glCode: unknown) =>
  getAccounts(site).find(({ code }) => code && code === glCode)?.id ?? ACCOUNT_IDS.otherIncome

/** The banks that issue the residents' cheques. A payment's `o_bank` is one of these ids. */
export const BANKS = ['Lakeside Bank', 'Deccan Cooperative Bank', 'Western Savings Bank'].map((name, n) => ({
  id: n + 1,
  name,
}))
