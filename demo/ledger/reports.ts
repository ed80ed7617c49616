// Every figure is worked out from the vouchers for each request, so all reports agree. A balance above 0 is a credit.
import type { Account, AccountCategory } from '@/admin/books/account'
import { sumAmounts } from '@/common/format/money'
import { accountsOf, groupsOf } from '../books/accounts'
import { totalOf, type Voucher } from '../books/Books'
import { asText } from '../books/draftBill'
import { booksOf } from '../books/history'
import { success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { dayFromToday, DAY } from '../core/sample'
import { removedVouchers } from './vouchers'

type Entry = ReturnType<typeof entriesOf>[number]

/** The legs that go to these accounts, the oldest first. */
function entriesOf(accounts: Account[], vouchers: readonly (Voucher & { operated_by?: string })[]) {
  const names = new Map(accounts.map(({ id, name }) => [id, name]))
  const entries = vouchers.flatMap((voucher) => {
    const { id: ledger_detail_id, transaction_id, date_time, remarks, reference_no, operated_by } = voucher
    const head = { ledger_detail_id, transaction_id, date_time, remarks, reference_no, operated_by }
    const side = (type: string, legs: Voucher['debits']) =>
      legs
        .filter(({ id }) => names.has(id))
        .map(({ id, amount }) => ({ ...head, type, account_name: names.get(id), amount: asText(amount) }))
    return [...side('DR', voucher.debits), ...side('CR', voucher.credits)]
  })
  return entries.sort((one, other) => one.date_time.localeCompare(other.date_time))
}

const onSide = (side: string, entries: Entry[]) => entries.filter(({ type }) => type === side)
const totalOn = (side: string, entries: Entry[]) => sumAmounts(onSide(side, entries).map((entry) => entry.amount))
const balanceOf = (entries: Entry[]) => sumAmounts([totalOn('CR', entries), -totalOn('DR', entries)])

function figuresOf(accounts: Account[], { query }: Call, vouchers: readonly Voucher[]) {
  const { from = '', to = '9999' } = query
  const all = entriesOf(accounts, vouchers).filter(({ date_time }) => date_time <= to)
  const entries = all.filter(({ date_time }) => date_time >= from)
  return { entries, bbf: balanceOf(all.filter(({ date_time }) => date_time < from)), balance: balanceOf(all) }
}

const askedAccounts = ({ query }: Call, site: Site) =>
  accountsOf(site).filter(({ id, group_id }) => id === Number(query.account_id) || group_id === Number(query.group_id))

const statement: Handler = (call, site) => {
  const { entries, bbf, balance } = figuresOf(askedAccounts(call, site), call, booksOf(site).vouchers)
  const { from, to = dayFromToday() } = call.query
  const before = bbf && { bbf: asText(bbf), bbf_till: new Date(Date.parse(from) - DAY).toISOString().slice(0, 10) }
  return { ...success(entries), metadata: { ...(before || {}), balance: asText(balance), balance_date: to } }
}

const removedStatement: Handler = (call, site) =>
  success(figuresOf(askedAccounts(call, site), call, removedVouchers(site)).entries)

const report: Handler = (call, site) => {
  const { entries } = figuresOf(askedAccounts(call, site), call, booksOf(site).vouchers)
  return success({ debits: onSide('DR', entries), credits: onSide('CR', entries) })
}

/** The accounts that had a balance or an entry. */
const usedAccounts = (call: Call, site: Site) =>
  accountsOf(site)
    .map((account) => ({ account, ...figuresOf([account], call, booksOf(site).vouchers) }))
    .filter(({ entries, bbf }) => entries.length || bbf)

const trialBalance: Handler = (call, site) => {
  const rows = usedAccounts(call, site).map(({ account, entries, bbf, balance }) => ({
    account_id: account.id,
    account_name: account.name,
    group_id: account.group_id,
    group_name: groupsOf(site).find(({ id }) => id === account.group_id)?.name,
    bbf: asText(bbf),
    debit: asText(totalOn('DR', entries)),
    credit: asText(totalOn('CR', entries)),
    balance_debit: balance < 0 ? asText(-balance) : null,
    balance_credit: balance > 0 ? asText(balance) : null,
  }))
  const total = (key: keyof (typeof rows)[number]) => sumAmounts(rows.map((row) => row[key]))
  return success({
    result: Object.fromEntries(groupsOf(site).map(({ id }) => [id, rows.filter(({ group_id }) => group_id === id)])),
    total: { debit: total('debit'), credit: total('credit') },
    all_total: { debit: total('balance_debit'), credit: total('balance_credit') },
  })
}

const INCOME: AccountCategory[] = ['INCOME_RESIDENT', 'INCOME_NON_RESIDENT']

/** The accounts of these categories, each with the amount that `of` finds. */
function linesOf(
  used: ReturnType<typeof usedAccounts>,
  categories: AccountCategory[],
  of: (one: (typeof used)[number]) => number,
) {
  return used
    .filter(({ account }) => categories.includes(account.category))
    .map((one) => ({
      account_id: one.account.id,
      account_name: one.account.name,
      group_id: String(one.account.group_id),
      amount: asText(of(one)),
    }))
}

const profitAndLoss: Handler = (call, site) => {
  const used = usedAccounts(call, site)
  const income = linesOf(used, INCOME, ({ entries }) => balanceOf(entries))
  const expense = linesOf(used, ['EXPENSE'], ({ entries }) => -balanceOf(entries))
  return success({ income, expense, sur_def: asText(sumAmounts([totalOf(income), -totalOf(expense)])) })
}

const balanceSheet: Handler = (call, site) => {
  const used = usedAccounts(call, site)
  const surplus = { amount: asText(totalOf(linesOf(used, [...INCOME, 'EXPENSE'], ({ balance }) => balance))) }
  return success({
    assets: linesOf(used, ['ASSETS_CASH_AND_BANK', 'ASSETS_OTHER'], ({ balance }) => -balance),
    liabilities: [...linesOf(used, ['LIABILITIES'], ({ balance }) => balance), surplus],
  })
}

export const ledgerReportRoutes: Routes = {
  'GET payment/v1/society/:society/getaccountstatement': statement,
  'GET payment/v1/society/:society/getgroupstatement': statement,
  'GET payment/v1/society/:society/getdeletedaccountstatement': removedStatement,
  'GET payment/v1/society/:society/getdeletedgroupstatement': removedStatement,
  'GET payment/v1/society/:society/getaccountreport': report,
  'GET payment/v1/society/:society/getgroupreport': report,
  'GET payment/v1/society/:society/gettrialbalance': trialBalance,
  'GET payment/v1/society/:society/getprofitandlossstatement': profitAndLoss,
  'GET payment/v1/society/:society/getbalancesheet': balanceSheet,
}
