/*
 * Tests the account of a unit as a whole: summary, outstanding amounts, ledgers, their export and
 * their e-mails, and also the active notices. Most tests open a shell, load an account for a
 * sample unit and then compare what the parts show or what they have sent. Replies are replaced,
 * held back or refused where a test needs a long ledger, a late answer or a failure.
 */
import { SAMPLE_UNITS } from '@demo/books/plans'
import { refusal, success } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import type { StatementLine } from '@/admin/books/statement'
import { DataService } from '@/common/http/DataService'
import {
  demo,
  waitUntilSettled,
  startController,
  getShownMessages,
  getTopmostDialogProps,
} from '@/common/testing/harness'
import { LedgerMailController } from '../ledger/LedgerMailController'
import { createExportRows, createPlanLedger } from '../ledger/ledgerRows'
import { ActiveNotices } from './ActiveNotices'
import { CommonDashboardController } from './CommonDashboardController'

/**
 * Matches a part of the path, so "houseStatement/" finds the paged statement but not
 * "houseStatements".
 */
const findRequests = (path: string) => demo.requests.filter((call) => call.path.includes(path))

/**
 * The shell is opened first, and the account is returned after its summary and outstanding amounts
 * have been loaded. The sample unit has two plans, so results for each plan come in pairs.
 */
async function openAccount() {
  await openShell()
  const account = await startController(new CommonDashboardController())
  await account.unitSummary(SAMPLE_UNITS.twoPlans)
  return account
}

test("the balances of a unit's ledgers equal the outstanding amounts of its plans", async () => {
  const { ledger, outstanding, summary } = await openAccount()
  await ledger.showAll()
  const owed = outstanding.rows.map(({ record }) => Number(record?.balance))
  expect(owed).toHaveLength(2)
  // Compares the last balance of each ledger with the separately requested amount of the same
  // plan, in the same order.
  expect(ledger.allLedger.rows.map(({ bill_type }) => bill_type.total_balance)).toEqual(owed)
  // Debit minus credit over all ledgers has to give the balance in the summary. It is compared
  // approximately, because sums of decimal fractions can differ in the last digits.
  expect(ledger.meteData.debit - ledger.meteData.credit).toBeCloseTo(Number(summary.userSummary?.bal_amt))
})

test.each(['GET main/billing/summary/user/4', 'GET main/getOutstandingBalance/4', 'GET main/billing/houseStatements'])(
  'a late reply to %s is not shown for the next unit',
  async (call) => {
    const account = await openAccount()
    // Starts holding after the account is open, so the first load completes and only the repeated
    // requests are late.
    const release = demo.holdReplies(call)
    // The slice removes "GET " from the name, which leaves the path to search for.
    const previousCount = findRequests(call.slice(4)).length
    void account.reload()
    void account.ledger.showAll()
    // Waits until the held request has really been sent. If the unit changed earlier, there might
    // be no late reply at all.
    await expect.poll(() => findRequests(call.slice(4)).length).toBeGreaterThan(previousCount)
    await account.unitSummary(SAMPLE_UNITS.inAdvance)
    const getShownText = () =>
      JSON.stringify([account.summary.userSummary, account.outstanding.rows, account.ledger.shownLedgers])
    // Taken while the old reply is still held. Any change after the release must therefore come
    // from that reply.
    const expectedText = getShownText()
    release()
    await waitUntilSettled()
    expect(getShownText()).toBe(expectedText)
  },
)

test('if the summary is refused, the reason is shown, and the outstanding amounts are calculated only on request', async () => {
  demo.setReply('GET main/billing/summary/user/:id', refusal('No bill yet'))
  const account = await openAccount()
  // A refused summary also ends the loading of the account, so no outstanding amounts have been
  // requested at this point.
  expect([account.summary.failureReason, findRequests('getOutstandingBalance')]).toEqual(['No bill yet', []])
  await account.refreshOutstanding()
  // One request for each of the two plans, both asking for a new calculation and not for stored
  // amounts.
  expect(findRequests('getOutstandingBalance').map(({ query }) => query.cache)).toEqual(['0', '0'])
})

test('the totals of an account with more than 100 lines include all lines, or are not shown', async () => {
  const { ledger } = await openAccount()
  // 250 lines of 10.10 add up to 2525, which is also the balance. A total of the first 100 lines
  // would be 1010 and would fail the test.
  const lines = Array.from({ length: 250 }, (_, id) => ({ id, type: 'bill', current: '10.10', balance: '2525' }))
  // Page 2 is the slice from 100 to 200, and page 3 holds the remaining 50 lines.
  const createPageReply = (number: number) => success(lines.slice(number * 100 - 100, number * 100))
  // The combined reply contains just the first page of the ledger, so the other lines have to be
  // requested one page at a time.
  demo.setReply(
    'GET main/billing/houseStatements',
    success([{ bill_type: { id: 1, name: 'Upkeep' }, hs: createPageReply(1) }]),
  )
  const STATEMENT = 'GET main/billing/houseStatement/:unit/:page/:size'
  // The page number is the last but one part of the path, before the page size. The total count
  // tells the ledger that more pages follow.
  demo.setReply(STATEMENT, ({ path }) => ({
    ...createPageReply(Number(path.split('/').at(-2))),
    metadata: { totalCount: 250 },
  }))
  await ledger.showAll()
  expect(ledger.meteData).toEqual({ debit: 2525, credit: 0, total: 2525 })
  await ledger.userHouseStatement(1)
  await ledger.statement.loadAll()
  expect(ledger.statement.rows).toHaveLength(250)
  // Each page request has to use the same size of 100. With another size the page numbers would
  // refer to different lines, and some would be repeated or left out.
  expect(findRequests('houseStatement/').filter(({ path }) => !path.endsWith('/100'))).toEqual([])

  // The first page still succeeds here and the following ones are refused. The ledger is then
  // expected to be empty with a reason, because totals of a part would look complete.
  demo.setReply(STATEMENT, refusal('Too busy'))
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await ledger.userHouseStatement()
  expect([ledger.allLedger.rows, ledger.allLedger.reason]).toEqual([[], 'Too busy'])
})

test('the exported file has each line on the same side, debit or credit, as the totals', () => {
  // These fields make up the particulars of the first line, joined by "|" after the statement
  // number.
  const cheque = { mode: 'CHEQUE', o_date: '2024-03-01', o_bank: 'City', o_number: '77', remarks: 'March' }
  const lines = [
    { type: 'payment', type_of_payment: 'PAYMENT', statement_no: 9, ...cheque, current: 2000, balance: -1500 },
    { type: 'payment', type_of_payment: 'DISCOUNT', mode: 'CASH', o_date: '0000-00-00 00:00:00', current: 50 },
    { type: 'payment', type_of_payment: 'DEBIT', current: 150 },
    { type: 'MANUAL_BILL', current: 100 },
    { type: 'bill', current: 300 },
  ] as StatementLine[]
  // The debits are 150 + 100 + 300 = 550 and the credits 2000 + 50 = 2050, which gives 550 - 2050
  // = -1500. A payment of the type DEBIT belongs to the debits, although it is a payment. The date
  // of zeros is left out of the particulars, so only "CASH" remains there.
  expect(createExportRows([createPlanLedger({ id: 1, name: 'Upkeep' }, lines)])).toMatchObject([
    { Particulars: '9|CHEQUE|2024-03-01|City|77|March', DEBIT: '', CREDIT: 2000, Balance: '-1,500.00' },
    { Particulars: 'CASH', CREDIT: 50 },
    { DEBIT: 150 },
    { DEBIT: 100 },
    { Type: 'INVOICE', DEBIT: 300 },
    { 'Plan Name': 'Total | Upkeep', DEBIT: 550, CREDIT: 2050, Balance: -1500 },
    { 'Plan Name': 'Total | All Ledger', DEBIT: '', Balance: '-1500(Credit)' },
  ])
})

test('the requests for the statement and its e-mail contain the plan and the period; an incomplete period sends no request', async () => {
  const { ledger } = await openAccount()
  // Six months before August 31 would be February 31, so the period has to begin on the last day
  // of that month, which is the 29th in 2024.
  vi.setSystemTime('2024-08-31T12:00')
  await ledger.userHouseStatement(2)
  await ledger.getLedgerByPeriod(6)
  // Without an end date the method shows the warning and sends nothing. The two statement requests
  // expected below are those of the plan and of the six months.
  await ledger.getCustomDateLedger({ fromDate: '2024-01-01' })
  expect(getShownMessages()).toEqual(['warning: Kindly select date range for account statement !'])

  await ledger.sendLedger()
  const period = { from_date: '2024-02-29', to_date: '2024-08-31' }
  expect(findRequests('billing/houseStatement/4/1/100').map(({ query }) => query)).toMatchObject([
    { bill_type: '2' },
    period,
  ])
  // The mail has to use the last complete period, not the incomplete one that was refused.
  expect(findRequests('sendledger')[0]!.body).toEqual({
    user_id: 4,
    bill_type: 2,
    all: 1,
    ...period,
    page_no: 1,
    per_page: 100,
  })
})

test('the e-mail of a ledger is addressed to the current owner, even if the list of units is older', async () => {
  const { ledger } = await openAccount()
  // Gives the ledger an outdated address, as a list loaded earlier might contain. Loading the
  // ledgers has to replace it with the one from the service.
  ledger.setUnit({ ...SAMPLE_UNITS.twoPlans, email: 'former@example.com' })
  await waitUntilSettled(await ledger.showAll())
  // Not awaited, because the dialog stays open while its props are checked.
  void ledger.sendLedgerEmail()
  expect(getTopmostDialogProps()).toMatchObject({ unit: { email: 'resident@demo.example' } })
})

test('a picture is e-mailed only if there is an address and the upload succeeded', async () => {
  await openShell()
  const mail = await startController(new LedgerMailController(SAMPLE_UNITS.twoPlans))
  mail.file_url = 'data:image/png;base64,AAAA'
  // Without an address the method has to stop before the upload, so that no file is stored for a
  // mail that isn't sent.
  expect(await mail.sendPicture()).toBe(false)
  expect(findRequests('publicupload')).toEqual([])

  mail.addresses.tenant_email = 'tenant@example.com'
  expect(await mail.sendPicture()).toBe(true)
  // From here on the upload is refused. The list of mails below has to contain just the one from
  // the successful attempt.
  demo.setReply('POST document/v1/society/:id/publicupload', refusal('Full'))
  expect(await mail.sendPicture()).toBe(false)
  expect(getShownMessages().at(-1)).toContain('Full')
  expect(findRequests('sendemailviatemplate').map(({ body }) => body)).toMatchObject([
    { email_id: ['tenant@example.com'], file_urls: [expect.stringContaining('uploads/')], tag: 'LEDGER' },
  ])
})

test('after flash news is stopped, it stays in the list as a notice', async () => {
  await openShell()
  const notices = await startController(new ActiveNotices())
  await notices.getDashboardActiveNotice()
  const flash = notices.activeNotices.find(({ category }) => category === 'TICKER')!
  const subject = 'The pool is open again'
  // Changes the subject on the service after the list was loaded, so `flash` is now outdated.
  // Stopping it has to save the current version, or the old subject would come back.
  await DataService.postRequest('updateNotice', { ...flash, subject })
  await notices.stopFlash(flash)
  // The list shows both notices and flash news, so a single category means that the stopped item
  // was changed and none of the other kind is left.
  expect(new Set(notices.activeNotices.map(({ category }) => category))).toEqual(new Set(['NOTICE']))
  expect(notices.activeNotices).toContainEqual(expect.objectContaining({ id: flash.id, subject }))
})
