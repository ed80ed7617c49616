import { SAMPLE_UNITS } from '@demo/books/plans'
import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { updateSession, getSignedInUser } from '@/common/session/session'
import { demo, startController } from '@/common/testing/harness'
import { openScreen, openShell } from '../testing/openScreen'
import { UserBillController } from './bills/UserBillController'
import { UserHouseStatementController } from './bills/UserHouseStatementController'
import { OwnStatementController } from './OwnStatementController'
import { PaymentController } from './payments/PaymentController'

async function openShellAs(session: object) {
  const shell = await openShell({ as: 'resident' })
  updateSession({ ...getSignedInUser(), ...session })
  Object.assign(shell.session.loggedinUser, session)
  return shell
}

test.each([
  [false, '0'],
  [true, '1'],
])(
  "the request for the unit's bills says whether the resident is a tenant (tenant: %s)",
  async (tenant, isTenantParameter) => {
    const screen = await startController(new UserBillController(await openShellAs({ tenant })))
    expect(demo.getRequests('GET main/getBillsByFlat/A-101').map(({ query }) => query.tenant)).toEqual([
      isTenantParameter,
    ])
    await screen.showBill(screen.list.rows[1]!)
    expect(screen.openedBillRows.value).toMatchObject([{ id: screen.list.rows[1]!.id }])
  },
)

test('without a unit, no bills or payments are requested', async () => {
  const shell = await openShellAs({ flat_no: null })
  shell.vesqaDB = { bill: [{ id: 7 }] }
  expect((await startController(new UserBillController(shell))).list.rows).toEqual([{ id: 7 }])
  await (await startController(new PaymentController(shell))).searchPayParking('CHEQUE', 'WAITING')
  expect(demo.requests.filter(({ path }) => /getBillsByFlat|payments$/.test(path))).toEqual([])
})

test('the statement begins with the first plan, and its pages keep the chosen plan', async () => {
  await openShell({ as: 'resident' })
  const statement = await startController(new OwnStatementController(true))
  await statement.userHouseStatement(2)
  await statement.statementPages.goToPage(2)
  const requests = demo.requests.filter(({ path }) => path.includes('houseStatement'))
  expect(requests.map(({ path, query }) => `${path.split('houseStatement')[1]} ${query.bill_type}`)).toEqual([
    '/4/1/20 1',
    '/4/1/20 2',
    '/4/2/20 2',
  ])
})

test('the balance of the short statement includes all its rows', async () => {
  const screen = await openScreen(UserHouseStatementController, { as: 'resident' })
  const billedMonth = {
    bill_date: '2024-04-01',
    billId: 1,
    total: '1000',
    pDate: '2024-04-09',
    recId: 8,
    payment: 1200,
  }
  screen.shell.vesqaDB = { houseDetail: [billedMonth] }
  expect(screen.detail).toMatchObject([{ id: 'Bill#1' }, { id: 'Receipt#8', balance: -200 }])
  expect(screen.getBalance()).toBe('-200.00(Advance)')

  const laterMonths = [
    { aDate: '2024-04-20', adjAmt: 5 },
    { bill_date: '2024-05-01', total: 500.1 },
  ]
  screen.shell.vesqaDB = { houseDetail: [billedMonth, ...laterMonths] }
  expect(screen.getBalance()).toBe('300.10')
})

test("only the unit's own payments are listed, and a refused request shows its reason", async () => {
  const screen = await openScreen(PaymentController, { as: 'resident' })
  expect(new Set(screen.list.rows.map(({ flat_no }) => flat_no))).toEqual(new Set([SAMPLE_UNITS.twoPlans.flat_no]))
  await screen.showPayment(screen.list.rows[2]!)
  expect(screen.payment.value).toMatchObject({ id: screen.list.rows[2]!.id, user_name: 'Anita Desai' })

  demo.setReply('GET payment/v1/society/:society/getparkedpayments', refusal('The books are being closed.'))
  await screen.searchPayParking('CHEQUE', 'WAITING')
  expect(demo.requests.at(-1)!.query).toMatchObject({ mode: 'CHEQUE', status: 'WAITING', flat_no_x: 'A-101' })
  expect(screen.unCleared.reason).toBe('The books are being closed.')
})
