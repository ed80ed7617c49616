/*
 * Feeds sample bills through the row and column builders of the tower report and checks the parsed
 * figures and the totals row.
 */
import { expect, test } from 'vitest'
import { createTotalsRow } from '@/common/ui/lists/totals'
import { createReportColumns, toReportRows } from './towerReport'

const createBill = (previousBalance: number, current: number) => ({
  flat_no: 'A-1',
  bill: JSON.stringify({
    Summary: [[], ['', '', previousBalance, 5, current, 99]],
    Electricity: [['Grid', '', '', '', '', 40, '310.10']],
    Payment: [['Cheque', 500]],
  }),
})

test('amounts are read by their position in the bill, and the totals keep two decimals', () => {
  const rows = [createBill(-250, 120.75), createBill(30, 80.5), { flat_no: 'A-2' }].flatMap(toReportRows)
  expect(rows).toMatchObject([
    { arrears: 0, excess: -250, consumption: 40 },
    { arrears: 30, excess: 0 },
  ])
  expect(rows[0]!.charges).toEqual({ Grid: 310.1 })
  // Both bills have a grid line of 310.10, which gives 620.20, and the current amounts 120.75 and
  // 80.5 give 201.25.
  expect(JSON.stringify(createTotalsRow(createReportColumns(['Grid']), rows, true))).toMatch(/620\.20.*201\.25/)
})
