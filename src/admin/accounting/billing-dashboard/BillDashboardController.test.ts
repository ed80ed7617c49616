import { expect, test } from 'vitest'
import { valuesForNextScreen } from '@/admin/services/valuesForNextScreen'
import { openScreen } from '@/admin/testing/openScreen'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { BillDashboardController } from './BillDashboardController'

async function openUnit(unit: string) {
  const screen = await openScreen(BillDashboardController)
  screen.selectUnitWithAllPlans(unit)
  await waitUntilSettled()
  return screen
}

test('without a unit, no request is sent', async () => {
  const screen = await openScreen(BillDashboardController)
  const before = demo.requests.length
  await screen.changeViewPage('ledger')
  await screen.changeViewPage('deposit')
  expect(getShownMessages()).toEqual(['warning: Please select unit !', 'warning: Please select input !!'])
  expect(demo.requests).toHaveLength(before)
})

test('the dues of all plans add up to the balance of the ledger, and are recalculated only on request', async () => {
  const screen = await openUnit('A-101')
  await screen.getOutstanding(true)
  const { rows } = screen.outstanding
  expect(rows).toHaveLength(2)
  expect(sumAmounts(rows.map(({ record }) => record!.balance))).toBe(parseAmount(screen.ledger.rows[0]!.balance))
  const asked = demo.getRequests('GET main/getAllBillTypeOutstandingBalance/4')
  expect(asked.map(({ query }) => query.cache)).toEqual(['1', '0'])
})

test('the chosen plan applies to every page and deposit slip, and is handed over to the payment form', async () => {
  const screen = await openUnit('A-101')
  screen.selectPlanAndLoad(2)
  await screen.ledger.goToPage(3)
  expect(demo.getRequests('GET main/billing/houseStatement/4/3/20')).toMatchObject([{ query: { bill_type: '2' } }])
  await screen.changeViewPage('deposit')
  await screen.slips.goToPage(2)
  expect(demo.requests.at(-1)!.query).toMatchObject({ flat_no_x: 'A-101', bill_type: '2', per_page: '1', page_no: '2' })

  await screen.switchToPaymentModule()
  expect(valuesForNextScreen.take('dataShare')).toMatchObject({ bill_type: 2, flat_no: { id: 4, flat_no: 'A-101' } })
})

test('a late reply for the previous unit is ignored', async () => {
  const release = demo.holdReplies('GET main/getAllBillTypeOutstandingBalance/102')
  const screen = await openScreen(BillDashboardController)
  screen.selectUnitWithAllPlans('A-103')
  screen.selectUnitWithAllPlans(undefined)
  release()
  await waitUntilSettled()
  expect([screen.outstanding.rows, screen.ledger.rows, screen.user]).toEqual([[], [], undefined])
})
