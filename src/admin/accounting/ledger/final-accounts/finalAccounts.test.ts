import { ACCOUNT_IDS, getAccountGroups, getAccounts } from '@demo/books/accounts'
import { success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { demo, startController } from '@/common/testing/harness'
import { IncomeExpenseController } from '../IncomeExpenseController'
import { getLedgerRoute } from '../testing/openSection'
import { FinalAccountController, type FinalAccountRequest } from './FinalAccountController'
import {
  BALANCE_SHEET_REQUEST,
  createBalanceSheetLines,
  PROFIT_AND_LOSS_REQUEST,
  createProfitAndLossLines,
  TRIAL_BALANCE_REQUEST,
  trialBalanceReport,
} from './finalAccounts'

test('the totals in the trial balance, the profit and loss and the balance sheet match, also with a new group', async () => {
  const ledger = await openScreen(IncomeExpenseController)
  // A colleague moves an account to a new group while the screen is open.
  getAccountGroups(demo.site).push({ id: 99, name: 'Upkeep', category: 'EXPENSE' })
  getAccounts(demo.site).find(({ id }) => id === ACCOUNT_IDS.repairs)!.group_id = 99
  async function open<Data extends object>(account: FinalAccountRequest<Data>) {
    return (await startController(new FinalAccountController(ledger, account))).report.result.value!
  }
  const { total, all_total } = await open(TRIAL_BALANCE_REQUEST)
  expect(total!.debit).toBeGreaterThan(0)
  expect([total!.debit, all_total!.debit]).toEqual([total!.credit, all_total!.credit])

  const sheet = createBalanceSheetLines(await open(BALANCE_SHEET_REQUEST))
  const [assets, liabilities] = sheet.filter(({ kind }) => kind === 'side')
  expect(assets!.amount).toBe(liabilities!.amount)

  const lines = createProfitAndLossLines(await open(PROFIT_AND_LOSS_REQUEST))
  const [income, expense] = lines.filter(({ kind }) => kind === 'side')
  expect(sumAmounts([income!.amount, -parseAmount(expense!.amount)])).toBe(parseAmount(lines.at(-1)!.amount))
})

test('figures are arranged by group, and the last one without an account is shown as the surplus', async () => {
  await openScreen(IncomeExpenseController)
  const liabilities = [
    { account_id: 2001, group_id: 3, amount: 100 },
    { amount: 1 },
    { account_id: 2101, group_id: '3', amount: '50.5' },
    { account_name: 'Deposits', group_id: 3, amount: 20 },
    { account_id: 5001, group_id: 8, amount: 999 },
    { amount: '-0.2' },
  ]
  const lines = createBalanceSheetLines({ liabilities }).map(({ name, amount }) => `${name} ${amount}`)
  expect(lines.slice(4)).toEqual([
    'Liabilities 170.3',
    'Funds 170.5',
    'Corpus Fund 100',
    'Sinking Fund 50.5',
    'Deposits 20',
    'Vendors 0',
    'Tax 0',
    'Tax Payables 0',
    'Surplus / Deficit -0.2',
  ])
})

test.each([[{ result: null, total: null, all_total: null }], [[]]])(
  'a trial balance without entries, %j, is empty and does not count as a failure',
  async (data) => {
    const ledger = await openScreen(IncomeExpenseController)
    demo.setReply(getLedgerRoute('GET gettrialbalance'), success(data))
    const { report } = await startController(new FinalAccountController(ledger, TRIAL_BALANCE_REQUEST))
    expect(trialBalanceReport(report.result.value!)).toEqual([])
  },
)
