/*
 * Opens the payments pivot with canned replies and a fixed clock, then checks the requested period
 * and the cell texts that the columns give for the unit's row.
 */
import { success } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo } from '@/common/testing/harness'
import { getCellText } from '@/common/ui/lists/Column'
import { ReportController } from './ReportController'

test("a unit's payments of one day are added up in one cell, and the days are in order", async () => {
  const PAYMENTS = 'GET payment/v1/society/:id/getpayments'
  const createPayment = (day: string, amount: string) => ({
    flat_no: 'A-101',
    transaction_date_time: `${day} 10:00`,
    amount,
  })
  demo.setReply(
    PAYMENTS,
    success([
      createPayment('2024-02-05', '0.10'),
      createPayment('2024-01-05', '1000'),
      createPayment('2024-02-05', '0.20'),
    ]),
  )
  // The period is derived from today, so the clock is set before the screen is opened. One month
  // back from 2024-02-05 gives the 2024-01-05 expected in the query.
  vi.setSystemTime('2024-02-05T12:00')
  const { columns, unitRows } = await openScreen(ReportController)

  expect(demo.getRequests(PAYMENTS)[0]!.query).toMatchObject({
    get_all: '1',
    from_date: '2024-01-05',
    to_date: '2024-02-05',
  })
  // The first column holds the unit number and is skipped. The replies begin with February, so
  // January coming first shows that the days are sorted.
  expect(columns.slice(1).map((column) => `${column.label}: ${getCellText(column, unitRows[0]!)}`)).toEqual([
    'Jan 05: 1,000.00',
    'Feb 05: 0.30',
    'Total: 1,000.30',
  ])
})
