import { UNITS } from '@demo/books/plans'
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
])("the unit's bills are asked for as its owner's or its tenant's (tenant: %s)", async (tenant, sent) => {
  const screen = await startController(new UserBillController(await openShellAs({ tenant })))
  expect(demo.getRequests('GET main/getBillsByFlat/A-101').map(({ query }) => query.tenant)).toEqual([sent])
  await screen.showBill(screen.list.rows[1]!)
  expect(screen.openedBillRows.value).toMatchObject([{ id: screen.list.rows[1]!.id }])
})

test("somebody without a unit asks for nobody's bills or payments", async () => {
  const shell = await openShellAs({ flat_no: null })
  shell.vesqaDB = { bill: [{ id: 7 }] }
  expect((await startController(new UserBillController(shell))).list.rows).toEqual([{ id: 7 }])
  await (await startController(new PaymentController(shell))).searchPayParking('CHEQUE', 'WAITING')
  expect(demo.requests.filter(({ path }) => /getBillsByFlat|payments$/.test(path))).toEqual([])
})

test('the statement opens on the first plan, and keeps the chosen one from page to page', async () => {
  await openShell({ as: 'resident' })
  const own = await startController(new OwnStatementController(true))
  await own.userHouseStatement(2)
  await own.statementPages.goTo(2)
  const asked = demo.requests.filter(({ path }) => path.includes('houseStatement'))
  expect(asked.map(({ path, query }) => `${path.split('houseStatement')[1]} ${query.bill_type}`)).toEqual([
    '/4/1/20 1',
    '/4/1/20 2',
    '/4/2/20 2',
  ])
})

test("the short statement's balance covers all its rows", async () => {
  const screen = await openScreen(UserHouseStatementController, { as: 'resident' })
  const paid = { bill_date: '2024-04-01', billId: 1, total: '1000', pDate: '2024-04-09', recId: 8, payment: 1200 }
  screen.shell.vesqaDB = { houseDetail: [paid] }
  expect(screen.detail).toMatchObject([{ id: 'Bill#1' }, { id: 'Receipt#8', balance: -200 }])
  expect(screen.getBalance()).toBe('-200.00(Advance)')

  const later = [
    { aDate: '2024-04-20', adjAmt: 5 },
    { bill_date: '2024-05-01', total: 500.1 },
  ]
  screen.shell.vesqaDB = { houseDetail: [paid, ...later] }
  expect(screen.getBalance()).toBe('300.10')
})

test("payments are the unit's own, and a refused list is not an empty one", async () => {
  const screen = await openScreen(PaymentController, { as: 'resident' })
  expect(new Set(screen.list.rows.map(({ flat_no }) => flat_no))).toEqual(new Set([UNITS.twoPlans.flat_no]))
  await screen.showPayment(screen.list.rows[2]!)
  expect(screen.payment.value).toMatchObject({ id: screen.list.rows[2]!.id, user_name: 'Anita Desai' })

  demo.setReply('GET payment/v1/society/:society/getparkedpayments', refusal('The books are being closed.'))
  await screen.searchPayParking('CHEQUE', 'WAITING')
  expect(demo.requests.at(-1)!.query).toMatchObject({ mode: 'CHEQUE', status: 'WAITING', flat_no_x: 'A-101' })
  expect(screen.unCleared.reason).toBe('The books are being closed.')
})
