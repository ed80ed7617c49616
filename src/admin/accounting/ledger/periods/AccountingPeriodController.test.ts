import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, expectLogged, getShownMessages } from '@/common/testing/harness'
import { LedgerService } from '../LedgerService'
import { getSentBodies, getLedgerRoute, submitDialog } from '../testing/openSection'
import { createFollowingPeriod } from './accountingPeriod'
import { AccountingPeriodController } from './AccountingPeriodController'

test.each([
  ['2024-04-01', '2025-03-31', '2025-04-01', '2026-03-31'],
  ['2024-04-01', '2024-06-30', '2024-07-01', '2024-09-30'],
  ['2024-04-01', '2024-04-30', '2024-05-01', '2024-05-31'],
  ['2024-01-01', '2024-01-31', '2024-02-01', '2024-02-29'],
  ['2024-07-01', '2024-12-31', '2025-01-01', '2025-06-30'],
  ['2024-04-15', '2024-07-14', '2024-07-15', '2024-10-14'],
  ['2024-07-15', '2025-01-14', '2025-01-15', '2025-07-14'],
])('the period after %s to %s is %s to %s', (start_date, end_date, start, end) => {
  const clone = createFollowingPeriod({ id: 1, name: 'Old', is_default: 1, status: 'OPEN', start_date, end_date })
  expect(clone).toEqual({ name: '', start_date: start, end_date: end })
})

test('a clone can be saved as a new period, made the default, and closed', async () => {
  const periods = await openScreen(AccountingPeriodController)
  void periods.openCloneDialog(periods.table.rows[0]!)
  await submitDialog({ name: 'Next' })
  await periods.setDefault(periods.table.rows[0]!, 1)
  void periods.markClose(periods.table.rows[0]!)
  await answerDialog({})

  const { id, start_date, end_date, ...state } = periods.table.rows[0]!
  expect(state).toEqual({ name: 'Next', is_default: 1, status: 'CLOSED' })
  expect(getSentBodies('POST accountingperiod')).toEqual([{ name: 'Next', start_date, end_date }])
  expect(demo.getRequests(getLedgerRoute('POST closebooks'))).toMatchObject([
    { query: { startDate: start_date, endDate: end_date }, body: { accounting_period_id: id, start_date, end_date } },
  ])
})

test('a period that a colleague closed meanwhile stays closed when it is made the default', async () => {
  const periods = await openScreen(AccountingPeriodController)
  const [period] = periods.table.rows
  await LedgerService.post('closebooks', { accounting_period_id: period!.id })
  await periods.setDefault(period!, 1)
  expect(getSentBodies('PUT accountingperiod')).toMatchObject([{ id: period!.id, is_default: 1, status: 'CLOSED' }])
})

test("the books are not closed if the period's end has changed since it was shown", async () => {
  const periods = await openScreen(AccountingPeriodController)
  const period = periods.table.rows[0]!
  void periods.markClose(period)
  await LedgerService.put('accountingperiod', { ...period, end_date: '2031-03-31' })
  expectLogged(/in the meantime/)
  await answerDialog({})
  expect(demo.getRequests(getLedgerRoute('POST closebooks'))).toEqual([])
  expect(periods.table.rows[0]).toMatchObject({ end_date: expect.stringContaining('2031') })
})

test('if a new period is refused, all errors are shown', async () => {
  const periods = await openScreen(AccountingPeriodController)
  demo.setReply(getLedgerRoute('POST accountingperiod'), {
    ...refusal('Invalid'),
    data: { name: ['No name'], end: 'Too late' },
  })
  void periods.openPeriodDialog()
  await submitDialog()
  expect(getShownMessages()).toEqual(['error: Invalid\nNo name\nToo late'])
})
