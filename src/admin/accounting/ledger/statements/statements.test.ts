/*
 * Tests the default period, the balancing of statement totals, and the statement and comparison
 * sections against the demo server. The section tests open the ledger screen, fill in a report's
 * form, search, and then check the result, the sent requests or the shown messages.
 */
import { refusal, success, type Call } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { getDefaultPeriod } from '../period'
import { getLedgerRoute, openSection } from '../testing/openSection'
import { ComparisonController, pairRowsByPosition } from './ComparisonController'
import { createStatementSummary } from './statement'
import { getStatementHeading, StatementsController } from './StatementsController'

// Without an accounting period, the filters cover the April to March year that contains the date,
// so February 2025 still belongs to the year from April 2024. A given period is widened to whole
// months.
test.each([
  [undefined, '2025-02-10', '2024-04-01', '2025-03-31'],
  [undefined, '2025-04-10', '2025-04-01', '2026-03-31'],
  [{ start_date: '2023-05-15', end_date: '2024-05-10' }, '2025-02-10', '2023-05-01', '2024-05-31'],
])('with the accounting period %o, on %s, filters start with %s to %s', (period, now, from, to) => {
  expect(getDefaultPeriod(period, new Date(now))).toEqual({ from, to })
})

// The second case puts both balances on the debit side. The third has nothing brought forward, and
// its 0.1 + 0.2 must give exactly 0.3, which plain addition of numbers doesn't.
test.each([
  [100, '50', '30', 120, 150],
  ['-100', '30', '50', '-120', 150],
  [undefined, '0.3', '0.1', 0.2, 0.3],
])('with %s brought forward, both final totals are equal', (bbf, credit, debit, balance, total) => {
  const rows = [
    { type: 'CR', amount: credit },
    { type: 'DR', amount: debit },
  ]
  expect(createStatementSummary(rows, { bbf, balance })).toMatchObject({ finalCr: total, finalDr: total })
})

test('a deleted entry moves from the statement to the list of deleted entries', async () => {
  const statements = await openSection(StatementsController)
  statements.category = 'EXPENSE'
  const { report } = statements
  await report.search()
  expect(getShownMessages()).toEqual(['warning: Please select account or group !'])

  // Empty dates are allowed, and the check of the query below shows that they are left out of the
  // request.
  report.form = { selected: 'account 5002', from: '', to: '', showDeleted: false }
  await report.search()
  expect(getStatementHeading(report.lastSearch!)).toBe('ACCOUNT[Repairs]')
  expect(demo.requests.at(-1)!.query).not.toHaveProperty('from')
  const [first, ...others] = report.result.value!.rows
  // Not awaited, because the deletion first waits for the dialog that the next line answers.
  void statements.deleteVoucher(first!)
  await answerDialog({})
  expect(report.result.value!.rows).toEqual(others)

  // The entry was deleted from an account, but is looked up here through a group, so this also
  // covers the path for deleted group entries.
  report.form = { ...report.form, selected: 'group 8', showDeleted: true }
  await report.search()
  expect(getStatementHeading(report.lastSearch!)).toBe('GROUP [ Expenses ]')
  expect(report.result.value!.rows).toMatchObject([first])
})

test('an empty account statement is requested only once and opens no dialog', async () => {
  const { ledger } = await openSection(StatementsController)
  const account = { id: 4102, name: 'Bank Interest' }
  // Both calls start before a reply can arrive, so the second must not send its own request or
  // show the message again.
  await Promise.all([ledger.getAccountStatementDetails(account), ledger.getAccountStatementDetails(account)])
  expect(demo.getRequests(getLedgerRoute('GET getaccountstatement'))).toMatchObject([{ query: ledger.currentMonth }])
  expect(getShownMessages()).toEqual(['info: No Account Statement Found!'])
})

test('a comparison shows the expenses even if the income is refused', async () => {
  const { report } = await openSection(ComparisonController)
  const expense = { type: 'DR', amount: 5 }
  // Only group 6 is refused. The id is a number in the form, but text in the query.
  demo.setReply(getLedgerRoute('GET getgroupstatement'), ({ query }: Call) =>
    query.group_id === '6' ? refusal('Not yours') : success([expense]),
  )
  report.form = { ...report.form, incomeGroupID: 6, expenseGroupID: 8 }
  await waitUntilSettled(await report.search())
  expect(report.result.value!.income.reason).toBe('Not yours')
  // `toEqual` ignores undefined fields, so the empty income cell of the pair doesn't have to be
  // listed.
  expect(pairRowsByPosition(report.result.value!)).toEqual([{ expense }])
})
