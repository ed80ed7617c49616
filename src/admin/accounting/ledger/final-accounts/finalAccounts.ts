// The service calculates each account's figure. This file groups and adds the figures, without changing their signs.
import type { AccountCategory } from '@/admin/books/account'
import { parseJsonList } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { getGroupByCatg } from '../chartOfAccounts'
import { getLineAccountName, getTotal } from '../vouchers/voucher'
import type { FinalAccountRequest } from './FinalAccountController'

type Totals = { debit?: Amount; credit?: Amount } | null

export interface TrialRow {
  account_id?: number
  account_name?: string
  group_name?: string
  /** The balance brought forward. Above 0 it is a credit, below 0 a debit. */
  bbf?: Amount
  debit?: Amount
  credit?: Amount
  balance_debit?: Amount
  balance_credit?: Amount
}

export interface TrialBalance {
  result: (TrialRow[] | null)[] | Record<string, TrialRow[] | null> | null
  /** The totals of the entries in the period. */
  total?: Totals
  /** The totals of the closing balances. */
  all_total?: Totals
}

interface AccountAmount {
  account_id?: number | null
  account_name?: string
  group_id?: number | string | null
  amount: Amount
}

type AccountAmounts = AccountAmount[] | null

export interface ProfitAndLoss {
  expense?: AccountAmounts
  income?: AccountAmounts
  /** The surplus. A deficit is negative. */
  sur_def?: Amount
}

export interface BalanceSheet {
  assets?: AccountAmounts
  liabilities?: AccountAmounts
}

export const TRIAL_BALANCE_REQUEST: FinalAccountRequest<TrialBalance> = {
  path: 'gettrialbalance',
  query: { group_type: 'SOCIETY' },
  listKeys: ['result'],
}

export const PROFIT_AND_LOSS_REQUEST: FinalAccountRequest<ProfitAndLoss> = {
  path: 'getprofitandlossstatement',
  listKeys: ['expense', 'income'],
}

export const BALANCE_SHEET_REQUEST: FinalAccountRequest<BalanceSheet> = {
  path: 'getbalancesheet',
  listKeys: ['assets', 'liabilities'],
}

export const trialBalanceReport = ({ result }: TrialBalance) =>
  Object.values(result ?? []).flatMap((rows) => parseJsonList(rows))

/** A line of the profit and loss or of the balance sheet. */
export interface SheetLine {
  kind: 'side' | 'group' | 'account' | 'result'
  name: string
  amount?: Amount
}

const toAmountList = (accountAmounts?: AccountAmounts) => Object.values(accountAmounts ?? []).filter(Boolean)

/** Returns one item for each group of the given categories, even if the group has no figures. */
function groupAccountAmounts(accountAmounts: readonly AccountAmount[], ...categories: AccountCategory[]) {
  return getGroupByCatg(...categories).map(({ id, name }) => {
    const accounts = accountAmounts.filter(({ group_id }) => isSameId(group_id, id))
    return { name, accounts, total: getTotal(accounts) }
  })
}

const createAccountLine = ({ account_id, account_name, amount }: AccountAmount): SheetLine => ({
  kind: 'account',
  name: account_id ? getLineAccountName({ account_id, account_name, amount }) : account_name || LANG.SURPLUS_OR_DEFICIT,
  amount,
})

/**
 * Creates the lines for one side of the accounts, such as income or assets. `ungroupedAmount` belongs to no group, but
 * is included in the side's total.
 */
function createSideLines(
  name: string,
  amountGroups: ReturnType<typeof groupAccountAmounts>,
  ungroupedAmount?: AccountAmount,
): SheetLine[] {
  return [
    { kind: 'side', name, amount: sumAmounts([...amountGroups.map(({ total }) => total), ungroupedAmount?.amount]) },
    ...amountGroups.flatMap(({ name, total, accounts }) => [
      { kind: 'group', name, amount: total } as const,
      ...accounts.map(createAccountLine),
    ]),
    ...(ungroupedAmount ? [{ ...createAccountLine(ungroupedAmount), kind: 'group' } as const] : []),
  ]
}

export const createProfitAndLossLines = ({ expense, income, sur_def }: ProfitAndLoss): SheetLine[] => [
  ...createSideLines(LANG.INCOME, groupAccountAmounts(toAmountList(income), 'INCOME_RESIDENT', 'INCOME_NON_RESIDENT')),
  ...createSideLines(LANG.EXPENSE, groupAccountAmounts(toAmountList(expense), 'EXPENSE')),
  ...(sur_def == null ? [] : [{ kind: 'result', name: LANG.SURPLUS_OR_DEFICIT, amount: sur_def } as const]),
]

export function createBalanceSheetLines({ assets, liabilities }: BalanceSheet): SheetLine[] {
  const liabilityGroups = groupAccountAmounts(toAmountList(liabilities), 'LIABILITIES')
  const surplus = toAmountList(liabilities).findLast(({ account_id }) => !account_id)
  const isSurplusInGroup = liabilityGroups.some(({ accounts }) => surplus && accounts.includes(surplus))
  return [
    ...createSideLines(LANG.ASSETS, groupAccountAmounts(toAmountList(assets), 'ASSETS_CASH_AND_BANK', 'ASSETS_OTHER')),
    ...createSideLines(LANG.LIABILITIES, liabilityGroups, isSurplusInGroup ? undefined : surplus),
  ]
}
