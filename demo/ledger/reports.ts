// All reports are calculated from the vouchers, so that their figures agree. A positive balance is a credit balance.
import type { Account, AccountCategory } from '@/admin/books/account'
import { sumAmounts } from '@/common/format/money'
import { getAccounts, getAccountGroups } from '../books/accounts'
import { sumRowAmounts, type Voucher } from '../books/Books'
import { toAmountText } from '../books/calculateBill'
import { getBooks } from '../books/sampleBooks'
import { success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { dayFromToday, DAY } from '../core/sampleHelpers'
import { deletedVouchers } from './vouchers'

type LedgerEntry = ReturnType<typeof getLedgerEntries>[number]

/** The voucher lines of these accounts, with the oldest first. */
function getLedgerEntries(accounts: Account[], vouchers: readonly (Voucher & { operated_by?: string })[]) {
  const names = new Map(accounts.map(({ id, name }) => [id, name]))
  const entries = vouchers.flatMap((voucher) => {
    const { id: ledger_detail_id, transaction_id, date_time, remarks, reference_no, operated_by } = voucher
    const commonFields = { ledger_detail_id, transaction_id, date_time, remarks, reference_no, operated_by }
    const toEntries = (type: string, lines: Voucher['debits']) =>
      lines
        .filter(({ id }) => names.has(id))
        .map(({ id, amount }) => ({ ...commonFields, type, account_name: names.get(id), amount: toAmountText(amount) }))
    return [...toEntries('DR', voucher.debits), ...toEntries('CR', voucher.credits)]
  })
  return entries.sort((one, other) => one.date_time.localeCompare(other.date_time))
}

const filterBySide = (side: string, entries: LedgerEntry[]) => entries.filter(({ type }) => type === side)
const sumSide = (side: string, entries: LedgerEntry[]) =>
  sumAmounts(filterBySide(side, entries).map((entry) => entry.amount))
const getBalance = (entries: LedgerEntry[]) => sumAmounts([sumSide('CR', entries), -sumSide('DR', entries)])

function getPeriodFigures(accounts: Account[], { query }: Call, vouchers: readonly Voucher[]) {
  const { from = '', to = '9999' } = query
  const entriesUntilEnd = getLedgerEntries(accounts, vouchers).filter(({ date_time }) => date_time <= to)
  const entries = entriesUntilEnd.filter(({ date_time }) => date_time >= from)
  return {
    entries,
    bbf: getBalance(entriesUntilEnd.filter(({ date_time }) => date_time < from)),
    balance: getBalance(entriesUntilEnd),
  }
}

const findRequestedAccounts = ({ query }: Call, site: Site) =>
  getAccounts(site).filter(({ id, group_id }) => id === Number(query.account_id) || group_id === Number(query.group_id))

const getAccountStatement: Handler = (call, site) => {
  const { entries, bbf, balance } = getPeriodFigures(findRequestedAccounts(call, site), call, getBooks(site).vouchers)
  const { from, to = dayFromToday() } = call.query
  const openingFields = bbf && {
    bbf: toAmountText(bbf),
    bbf_till: new Date(Date.parse(from) - DAY).toISOString().slice(0, 10),
  }
  return {
    ...success(entries),
    metadata: { ...(openingFields || {}), balance: toAmountText(balance), balance_date: to },
  }
}

const getDeletedEntries: Handler = (call, site) =>
  success(getPeriodFigures(findRequestedAccounts(call, site), call, deletedVouchers(site)).entries)

const getAccountReport: Handler = (call, site) => {
  const { entries } = getPeriodFigures(findRequestedAccounts(call, site), call, getBooks(site).vouchers)
  return success({ debits: filterBySide('DR', entries), credits: filterBySide('CR', entries) })
}

/** The accounts that had an opening balance or an entry in the requested period. */
const getUsedAccounts = (call: Call, site: Site) =>
  getAccounts(site)
    .map((account) => ({ account, ...getPeriodFigures([account], call, getBooks(site).vouchers) }))
    .filter(({ entries, bbf }) => entries.length || bbf)

const listTrialBalance: Handler = (call, site) => {
  const rows = getUsedAccounts(call, site).map(({ account, entries, bbf, balance }) => ({
    account_id: account.id,
    account_name: account.name,
    group_id: account.group_id,
    group_name: getAccountGroups(site).find(({ id }) => id === account.group_id)?.name,
    bbf: toAmountText(bbf),
    debit: toAmountText(sumSide('DR', entries)),
    credit: toAmountText(sumSide('CR', entries)),
    balance_debit: balance < 0 ? toAmountText(-balance) : null,
    balance_credit: balance > 0 ? toAmountText(balance) : null,
  }))
  const sumColumn = (key: keyof (typeof rows)[number]) => sumAmounts(rows.map((row) => row[key]))
  return success({
    result: Object.fromEntries(
      getAccountGroups(site).map(({ id }) => [id, rows.filter(({ group_id }) => group_id === id)]),
    ),
    total: { debit: sumColumn('debit'), credit: sumColumn('credit') },
    all_total: { debit: sumColumn('balance_debit'), credit: sumColumn('balance_credit') },
  })
}

const INCOME: AccountCategory[] = ['INCOME_RESIDENT', 'INCOME_NON_RESIDENT']

/** One line for each account of these categories, with the amount that `getAmount` returns. */
function createReportLines(
  accounts: ReturnType<typeof getUsedAccounts>,
  categories: AccountCategory[],
  getAmount: (account: (typeof accounts)[number]) => number,
) {
  return accounts
    .filter(({ account }) => categories.includes(account.category))
    .map((usedAccount) => ({
      account_id: usedAccount.account.id,
      account_name: usedAccount.account.name,
      group_id: String(usedAccount.account.group_id),
      amount: toAmountText(getAmount(usedAccount)),
    }))
}

const getProfitAndLoss: Handler = (call, site) => {
  const usedAccounts = getUsedAccounts(call, site)
  const income = createReportLines(usedAccounts, INCOME, ({ entries }) => getBalance(entries))
  const expense = createReportLines(usedAccounts, ['EXPENSE'], ({ entries }) => -getBalance(entries))
  return success({
    income,
    expense,
    sur_def: toAmountText(sumAmounts([sumRowAmounts(income), -sumRowAmounts(expense)])),
  })
}

const getBalanceSheet: Handler = (call, site) => {
  const usedAccounts = getUsedAccounts(call, site)
  const surplus = {
    amount: toAmountText(
      sumRowAmounts(createReportLines(usedAccounts, [...INCOME, 'EXPENSE'], ({ balance }) => balance)),
    ),
  }
  return success({
    assets: createReportLines(usedAccounts, ['ASSETS_CASH_AND_BANK', 'ASSETS_OTHER'], ({ balance }) => -balance),
    liabilities: [...createReportLines(usedAccounts, ['LIABILITIES'], ({ balance }) => balance), surplus],
  })
}

export const ledgerReportRoutes: Routes = {
  'GET payment/v1/society/:society/getaccountstatement': getAccountStatement,
  'GET payment/v1/society/:society/getgroupstatement': getAccountStatement,
  'GET payment/v1/society/:society/getdeletedaccountstatement': getDeletedEntries,
  'GET payment/v1/society/:society/getdeletedgroupstatement': getDeletedEntries,
  'GET payment/v1/society/:society/getaccountreport': getAccountReport,
  'GET payment/v1/society/:society/getgroupreport': getAccountReport,
  'GET payment/v1/society/:society/gettrialbalance': listTrialBalance,
  'GET payment/v1/society/:society/getprofitandlossstatement': getProfitAndLoss,
  'GET payment/v1/society/:society/getbalancesheet': getBalanceSheet,
}
