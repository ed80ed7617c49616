// The service works the figures out; here they are only arranged by group. No sign is changed.
import type { AccountCategory } from '@/admin/books/account'
import { parseJsonList } from '@/common/format/decoded'
import { isSameId } from '@/common/format/lookupMaps'
import { sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { getGroupByCatg } from '../chart'
import { getLineAccountName, getTotal } from '../vouchers/voucher'
import type { FinalAccount } from './FinalAccountController'

type Totals = { debit?: Amount; credit?: Amount } | null

export interface TrialRow {
  account_id?: number
  account_name?: string
  group_name?: string
  /** Signed, as in a statement. */
  bbf?: Amount
  debit?: Amount
  credit?: Amount
  balance_debit?: Amount
  balance_credit?: Amount
}

export interface TrialBalance {
  /** Lists of rows, in a list or by key. */
  result: (TrialRow[] | null)[] | Record<string, TrialRow[] | null> | null
  /** Of the period's entries. */
  total?: Totals
  /** Of the closing balances. */
  all_total?: Totals
}

interface Figure {
  account_id?: number | null
  account_name?: string
  group_id?: number | string | null
  amount: Amount
}

type Figures = Figure[] | null

export interface ProfitAndLoss {
  expense?: Figures
  income?: Figures
  /** Below 0 for a deficit. */
  sur_def?: Amount
}

export interface BalanceSheet {
  assets?: Figures
  liabilities?: Figures
}

export const TRIAL_BALANCE: FinalAccount<TrialBalance> = {
  path: 'gettrialbalance',
  query: { group_type: 'SOCIETY' },
  listKeys: ['result'],
}

export const PROFIT_AND_LOSS: FinalAccount<ProfitAndLoss> = {
  path: 'getprofitandlossstatement',
  listKeys: ['expense', 'income'],
}

export const BALANCE_SHEET: FinalAccount<BalanceSheet> = { path: 'getbalancesheet', listKeys: ['assets', 'liabilities'] }

export const trialBalanceReport = ({ result }: TrialBalance) =>
  Object.values(result ?? []).flatMap((rows) => parseJsonList(rows))

/** A line of the profit and loss or of the balance sheet. */
export interface SheetLine {
  kind: 'side' | 'group' | 'account' | 'result'
  name: string
  amount?: Amount
}

const getFigures = (figures?: Figures) => Object.values(figures ?? []).filter(Boolean)

/** One for each group of these categories, also for one without figures. */
function groupFigures(figures: readonly Figure[], ...categories: AccountCategory[]) {
  return getGroupByCatg(...categories).map(({ id, name }) => {
    const accounts = figures.filter(({ group_id }) => isSameId(group_id, id))
    return { name, accounts, total: getTotal(accounts) }
  })
}

const createAccountLine = ({ account_id, account_name, amount }: Figure): SheetLine => ({
  kind: 'account',
  name: account_id ? getLineAccountName({ account_id, account_name, amount }) : account_name || LANG.SURPLUS_OR_DEFICIT,
  amount,
})

/** `apart` stands in no group, and counts towards the side's total. */
function createSideLines(name: string, figureGroups: ReturnType<typeof groupFigures>, ungroupedFigure?: Figure): SheetLine[] {
  return [
    { kind: 'side', name, amount: sumAmounts([...figureGroups.map(({ total }) => total), ungroupedFigure?.amount]) },
    ...figureGroups.flatMap(({ name, total, accounts }) => [
      { kind: 'group', name, amount: total } as const,
      ...accounts.map(createAccountLine),
    ]),
    ...(ungroupedFigure ? [{ ...createAccountLine(ungroupedFigure), kind: 'group' } as const] : []),
  ]
}

export const profitAndLossLines = ({ expense, income, sur_def }: ProfitAndLoss): SheetLine[] => [
  ...createSideLines(LANG.INCOME, groupFigures(getFigures(income), 'INCOME_RESIDENT', 'INCOME_NON_RESIDENT')),
  ...createSideLines(LANG.EXPENSE, groupFigures(getFigures(expense), 'EXPENSE')),
  ...(sur_def == null ? [] : [{ kind: 'result', name: LANG.SURPLUS_OR_DEFICIT, amount: sur_def } as const]),
]

export function balanceSheetLines({ assets, liabilities }: BalanceSheet): SheetLine[] {
  const liabilityGroups = groupFigures(getFigures(liabilities), 'LIABILITIES')
  const surplus = getFigures(liabilities).findLast(({ account_id }) => !account_id)
  const isInGroup = liabilityGroups.some(({ accounts }) => surplus && accounts.includes(surplus))
  return [
    ...createSideLines(LANG.ASSETS, groupFigures(getFigures(assets), 'ASSETS_CASH_AND_BANK', 'ASSETS_OTHER')),
    ...createSideLines(LANG.LIABILITIES, liabilityGroups, isInGroup ? undefined : surplus),
  ]
}
