import { refusal } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { openScreen } from '../testing/openScreen'
import { AdminAdjustmentController } from './adjustments/AdminAdjustmentController'
import { NewAdjustment } from './adjustments/NewAdjustment'
import { BankController } from './bank-accounts/BankController'
import { ExpenseController } from './expenses/ExpenseController'
import { GstReportController } from './gst-report/GstReportController'
import { getBalance } from './statements/HouseStatementController'
import { createUnitStatementRows } from './statements/unitStatementRows'

async function submitDialog(changedValues: object) {
  await waitUntilSettled()
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), ...changedValues })
}

test('the income of the bank accounts first shows the whole current month', async () => {
  const screen = await openScreen(BankController)
  screen.changeView('income')
  await waitUntilSettled()
  expect(demo.requests.at(-1)!.path).toMatch(/accountIncome\/\d{4}-[1-9]\d?-01\/\d{4}-[1-9]\d?-31$/)
  expect(screen.income.rows).not.toEqual([])
})

test('an expense in cash is sent without a cheque, and a refusal is shown as an error', async () => {
  demo.setReply('POST main/addExpense', refusal('The month is closed.'))
  void (await openScreen(ExpenseController)).openForm()
  await submitDialog({ amount: 90, paymentMode: '2', chequeNo: '4411' })
  expect(demo.requests.at(-1)!.body).toMatchObject({ amount: 90, chequeNo: '', chequeDate: '' })
  expect(getShownMessages()).toEqual(['error: The month is closed.'])
})

test('the address of the GST report contains the month and the year', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const screen = await openScreen(GstReportController)
  screen.form.monthYear = '2024-03'
  screen.generateGSTR1()
  expect(open.mock.calls[0]![0]).toMatch(/gstr1report\?month=3&year=2024&api-token=/)
})

test('an adjustment waits for the user of the last chosen unit, and the second item gets the remainder of the amount', async () => {
  await openScreen(AdminAdjustmentController)
  const form = new NewAdjustment()
  await form.loadDropDown()
  for (const flatNo of ['A-101', 'A-103']) {
    Object.assign(form.adjustmentObj, { flatNo, amount: 100.3 })
    void form.clearLastBill()
  }
  form.billingItems[0]!.amount = 30.1
  form.fillAmount(0)
  expect(form.billingItems[1]!.amount).toBe(70.2)
  await form.addAdjustment()
  expect(demo.requests.at(-1)!.body).toMatchObject({ flatNo: 'A-103', userId: 102, amount: 100.3 })
})

test.each([
  [{}, '2024-03-05 14:30:00'],
  [{ transaction_date: '2024-03-06' }, '2024-03-06'],
])('an adjustment that is edited with %j gets the date %s', async (changedValues, transaction_date) => {
  const stored = { id: 1, flat_no: 'A-101', amount: '5.00', transaction_date: '2024-03-05 14:30:00' }
  demo.setReply('GET main/adjustmentDetail/:id', stored)
  void (await openScreen(AdminAdjustmentController)).editAdjustment(stored)
  await waitUntilSettled()
  demo.setReply('GET main/adjustmentDetail/:id', { ...stored, amount: '7.50' })
  await submitDialog(changedValues)
  const [saved] = demo.getBodies('PUT main/updateAdjustment')
  // A colleague changed the amount while the dialog was open.
  expect(saved).toMatchObject({ id: 1, amount: 7.5, transaction_date })
})

test.each([
  [[{ debit: 1000 }, { credit: '1200' }], '-200.00(Advance)'],
  [[{ debit: 1200 }, { credit: 1000 }, { debit: '0.30' }], '200.30'],
  [[], '0.00'],
])('the balance of %j is %s', (rows, balance) => expect(getBalance(rows)).toBe(balance))

test('the totals of a unit start with the cycle of April 2017', () => {
  const cycle = {
    bill: { ot_dbt_total: '10.10', pmt_tamt: 0.1, pmt_ttax: 0.2, ot_crt_tamt: 1 },
    charges: { 7: { cur_total: '5.05' } },
  }
  const rows = createUnitStatementRows({ 'A-1': { 201703: cycle, 201704: cycle, 201705: cycle } })
  expect(rows.map((row) => row.cycle)).toEqual(['201704', '201705', undefined])
  expect(rows[2]).toMatchObject({ otChargeTotal: 20.2, rechargeCredit: 2.6, chargesTotal: { 7: 10.1 } })
  expect(createUnitStatementRows({ 'A-1': { 201703: cycle } })).toMatchObject([
    { opening: 0, otChargeTotal: 0, closing: 0 },
  ])
})
