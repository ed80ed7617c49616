import { getBooks } from '@demo/books/sampleBooks'
import { ELECTRICITY_PLAN, MAINTENANCE_PLAN, SAMPLE_UNITS } from '@demo/books/plans'
import { httpError, refusal, success } from '@demo/core/route'
import { getParkedPayments } from '@demo/payments/parked'
import { describe, expect, test } from 'vitest'
import { openScreen, openShell } from '@/admin/testing/openScreen'
import { today } from '@/common/format/dates'
import { sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { createForm, getChoices, type Fields } from '@/common/ui/inputs/fields'
import { createBulkActions, createMenuActions } from './actions'
import { AdminPaymentController } from './AdminPaymentController'
import { NewPaymentController } from './NewPaymentController'
import { ParkedPaymentsController } from './parked/ParkedPaymentsController'
import { PaymentTools } from './PaymentTools'

const paymentRoute = (method: string, path: string) => `${method} payment/v1/society/:society/${path}`
const getSentBodies = (path: string) => demo.getBodies(paymentRoute('POST', path))
const getSentQueries = (path: string) => demo.getRequests(paymentRoute('GET', path)).map(({ query }) => query)

/** Submits the open dialog with its initial values, except for `changes`. */
async function submitDialog(changes: object = {}) {
  await waitUntilSettled()
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), ...changes })
}

async function openConsole(unit = 'A-102') {
  const screen = await openScreen(AdminPaymentController, { path: '/payment' })
  const { list } = screen
  await list.searchItems('Flat', [unit, 0])
  return { screen, list, tools: new PaymentTools(list), payment: list.pages.rows[0]! }
}

describe('the list', () => {
  test('requests whole days, keeps its filters on every page, and loads all rows with one request', async () => {
    const { list } = await openConsole()
    list.filter.billTypeId = MAINTENANCE_PLAN
    await list.searchItems('Date', ['2000-01-01', today()])
    await list.pages.goToPage(2)
    const { count } = list.pages
    await list.pages.loadAll()
    expect(getSentQueries('getpayments').slice(-2)).toMatchObject([
      {
        from_date: '2000-01-01 00:00:00',
        to_date: `${today()} 23:59:59`,
        page_no: '2',
        per_page: '20',
        bill_type: '1',
      },
      { page_no: '1', per_page: String(count), get_all: '1', bill_type: '1' },
    ])
    expect(list.pages.rows).toHaveLength(count!)
  })

  test.each([
    ['Flat', [], 'Please select input'],
    ['Date', ['2025-03-01'], 'Please enter valid inputs !'],
  ])('refuses a search by %s for %j', async (kind, values, text) => {
    const { list } = await openConsole()
    await list.searchItems(kind, values)
    expect([getShownMessages(), getSentQueries('getpayments').length]).toEqual([[`warning: ${text}`], 2])
  })

  test('sends the receipts of all selected payments, even if some are refused', async () => {
    const { screen, list } = await openConsole()
    demo.setReply(paymentRoute('POST', 'sendpaymentsms'), refusal('No number'))
    const ticked = list.pages.rows.slice(0, 3)
    void createBulkActions(screen, ticked)
      .find(({ label }) => label === LANG.SEND_SMS)!
      .run()
    await answerDialog({})
    expect(getSentBodies('sendpaymentsms')).toEqual(ticked.toReversed().map(({ id }) => ({ id: String(id) })))
  })

  test('keeps payments selected after their PDFs were created, with the new addresses', async () => {
    const { list, tools } = await openConsole()
    const ticked = list.pages.rows.slice(0, 2)
    await tools.receiptsController.generateReceiptPdfs(ticked)
    expect(list.table.picked).toMatchObject(ticked.map(({ id }) => ({ id, url: expect.stringContaining('.pdf') })))
  })
})

describe('a change', () => {
  const ALL_DETAILS_WARNING = 'warning: Transaction/Cheque No, Bank Name is Compulsory!'

  test.each<[object, string | object]>([
    [{ mode: 'CHEQUE', o_bank: undefined }, ALL_DETAILS_WARNING],
    [{ mode: 'RTGS', o_bank: undefined }, ALL_DETAILS_WARNING],
    [{ mode: 'NEFT', o_number: '' }, 'warning: Transaction No. is Compulsory!'],
    [
      { mode: 'UPI', o_number: '' },
      {
        o_number: null,
        payment_discount: null,
        bill: [expect.any(Number)],
        debit_credit_data: { name: 'Current Account' },
      },
    ],
    [
      { mode: 'CASH', o_bank: 1, o_date: '2025-03-01' },
      { o_bank: null, o_number: null, o_date: null, debit_credit_data: null },
    ],
  ])('an edit to %j is sent, or refused with a warning', async (changes, outcome) => {
    const { tools, payment } = await openConsole()
    globalCons.societyConfigurations = { custom: { payment: { man_modes: ['RTGS'] } } }
    void tools.editController.editPaymnetPopup(payment)
    await submitDialog(changes)
    if (typeof outcome === 'string') expect([getShownMessages(), getSentBodies('editpayment')]).toEqual([[outcome], []])
    else expect(getSentBodies('editpayment')).toMatchObject([{ id: payment.id, bill_excluded: '0', ...outcome }])
  })

  test("an edit opens if optional choices can't be loaded, but not without the bills, which the payment would lose", async () => {
    expectLogged(/Not now/)
    const { tools, payment } = await openConsole()
    demo.setReply(paymentRoute('GET', 'getpaymentsaccount'), refusal('Not now'))
    demo.setReply('GET main/getBillsByFlat/:unit', refusal('Not now'))
    void tools.editController.editPaymnetPopup(payment)
    await waitUntilSettled()
    expect([getShownMessages(), getTopmostDialogProps()]).toEqual([['error: Not now'], undefined])
    void tools.editController.editPaymnetPopup({ ...payment, data: {} })
    await waitUntilSettled()
    expect(getTopmostDialogProps()?.heading).toContain('Edit Payment')
    await answerDialog(undefined)
  })

  test('an edit keeps the amounts of several plans, and a note without a bill can be assigned to one', async () => {
    const { tools, payment } = await openConsole()
    getBooks(demo.site).addPayment(SAMPLE_UNITS.paidUp, { type: 'DEBIT', mode: 'DEBIT', amount: 5 })
    const payments = { [MAINTENANCE_PLAN]: { amount: 100 }, [ELECTRICITY_PLAN]: { amount: 50 } } as never
    const stored = getBooks(demo.site).payments.find(({ id }) => id === payment.id)!
    Object.assign(stored, { mode: 'CREDIT', data: { ...payment.data, bill: [null], billdata: [{}], payments } })
    void tools.editController.editPaymnetPopup({ ...payment, mode: 'CREDIT', data: { bill: [null], payments } })
    await waitUntilSettled()
    const { bill } = getTopmostDialogProps()!.fields as Fields
    expect(bill?.isVisible?.({})).toBeTruthy()
    const [chosen] = getBooks(demo.site).bills.filter(({ flat_no }) => flat_no === payment.flat_no)
    await submitDialog({ bill: [chosen!.id] })
    const billdata = [{ id: chosen!.id, bill_data: chosen!.bill_data }]
    expect(getSentBodies('editpayment')).toMatchObject([{ payments, bill: [chosen!.id], billdata }])
  })

  test("an edit keeps a colleague's changes, and a payment with a colleague's discount takes no second one", async () => {
    const { tools, payment } = await openConsole()
    void tools.editController.editPaymnetPopup(payment)
    await waitUntilSettled()
    const stored = getBooks(demo.site).payments.find(({ id }) => id === payment.id)!
    Object.assign(stored, { mode: 'NEFT', o_number: 'N1', bill_type: ELECTRICITY_PLAN })
    await submitDialog({ remarks: 'Second floor' })
    expect(stored).toMatchObject({ mode: 'NEFT', o_number: 'N1', bill_type: ELECTRICITY_PLAN, remarks: 'Second floor' })

    void tools.changesController.openDiscountModal(payment)
    await waitUntilSettled()
    getBooks(demo.site).addPayment(SAMPLE_UNITS.paidUp, { type: 'CREDIT', amount: 5, reference_id: payment.id })
    await submitDialog({ amount: 100 })
    expect([getShownMessages().at(-1), getSentBodies('addpayment')]).toEqual([
      expect.stringContaining('Discount already added'),
      [],
    ])
  })

  test("a deletion needs remarks, and adds the amount to the unit's dues again", async () => {
    const { list, tools, payment } = await openConsole()
    void tools.changesController.openDelPaymentConfirm(payment)
    await submitDialog()
    expect(getShownMessages()).toEqual(['warning: Remarks is Compulsory!'])
    await submitDialog({ remarks: 'Wrong unit & day' })
    expect(demo.getRequests(paymentRoute('DELETE', 'deletepayment'))).toMatchObject([
      { query: { remarks: 'Wrong unit & day' } },
    ])
    expect(list.pages.rows).not.toContain(payment)
    expect(getBooks(demo.site).getOutstanding(SAMPLE_UNITS.paidUp)).toBe(Number(payment.amount))
  })

  test('a payment can have only one discount', async () => {
    const { tools, payment } = await openConsole()
    Object.assign(
      getBooks(demo.site).payments.find(({ id }) => id === payment.id)!,
      { tax: '18.00', account_to: 1001 },
    )
    void tools.changesController.openDiscountModal(payment)
    await submitDialog({ amount: 100.1, remarks: 'Early' })
    const [note] = getSentBodies('addpayment')
    expect(note).toMatchObject({
      type: 'CREDIT',
      mode: 'CREDIT',
      amount: 100.1,
      reference_id: payment.id,
      flat_no: 'A-102',
    })
    expect(Object.keys(note!).filter((name) => ['id', 'tax', 'account_to'].includes(name))).toEqual([])
    await tools.changesController.openDiscountModal(payment)
    expect(getShownMessages().at(-1)).toBe(
      `warning: Discount already added, Sequence No: ${getBooks(demo.site).payments.at(-1)!.sequence_no}`,
    )
  })

  test('a bounce needs an account, and a later payment can then replace the bounced cheque', async () => {
    const { list, tools } = await openConsole()
    const [later, cheque] = list.pages.rows
    const release = demo.holdReplies(paymentRoute('GET', 'getsettings'))
    void tools.bounceController.payData(cheque!)
    await expect.poll(() => getTopmostDialogProps()).toBeDefined()
    release()
    await submitDialog()
    expect(getShownMessages()).toEqual(['warning: Select the account for reversal entry'])
    const { remarks } = getTopmostDialogProps()!.fields as Fields
    // "Signature differs" comes from the society's settings, because the society charges for it.
    const reasons = ['Insufficient funds', 'Signature mismatch', 'Cheque stopped ', 'Signature differs', 'Other Reason']
    expect(getChoices(remarks!, {}).map(({ value }) => value)).toEqual(reasons)
    await submitDialog({ account: 0, remarks: 'Other Reason', others: 'Torn' })
    expect(getSentBodies('bouncepayment')).toMatchObject([
      { id: cheque!.id, remarks: 'Torn', notify: 1, debit_credit_data: { type: 'DR' } },
    ])

    await list.searchItems('ChequeBounce', [today(), today()])
    void tools.bounceController.getReplacemntPayment(list.pages.rows[0]!)
    await submitDialog({ id: later!.id })
    expect(list.pages.rows[0]).toMatchObject({ id: cheque!.id, replacement_id: later!.id })
  })

  test('a refused change of the status shows only the error', async () => {
    const { tools, payment } = await openConsole()
    demo.setReply('POST main/updatePaymentRemark', refusal('Books are closed'))
    void tools.olderRecordsController.initUpdate(payment)
    await submitDialog({ action: 'Returned', remarks: 'Stale' })
    expect(demo.getRequests('POST main/updatePaymentRemark')[0]!.body).toMatchObject({
      id: payment.id,
      status: 903,
      remarks: 'Stale',
    })
    expect(getShownMessages()).toEqual(['error: Books are closed'])
  })

  test('a payment request goes to the unit of the last search, with dates that start with the day', async () => {
    const { tools } = await openConsole()
    void tools.requestController.openPaymentRequest()
    await submitDialog({ amount: 0 })
    expect(getShownMessages()).toEqual(['warning: Please enter amount greater than 0'])
    await submitDialog({ amount: 900, due_date: '2030-03-05' })
    const { name } = globalCons.users!.find(({ flat_no }) => flat_no === 'A-102')!
    expect(getSentBodies('createkitpaycollection')).toMatchObject([
      { unit_no: 'A-102', payer_name: name, due_date: '05-03-2030', comment: 'Payment Request' },
    ])
  })

  test('if a unit was sold after the page was opened, the payment request shows the new owner and goes to them', async () => {
    const { screen } = await openConsole('A-103')
    Object.assign(
      demo.site.users.find(({ flat_no }) => flat_no === 'A-103')!,
      { name: 'Ila', phone_no: '9811111111' },
    )
    const releaseUsers = demo.holdReplies('GET main/usersbyfilter')
    const action = createMenuActions(screen).find(({ label }) => label === LANG.REQUEST_PAYMENT)!
    void action.run()
    await expect.poll(getTopmostDialogProps).toBeDefined()
    releaseUsers()
    await waitUntilSettled()
    const { selectedResident } = getTopmostDialogProps()!.fields as Fields
    expect(getChoices(selectedResident!, {})).toContainEqual({ value: 'A-103', label: 'A-103 - Ila' })
    await submitDialog({ amount: 900 })
    expect(getSentBodies('createkitpaycollection')).toMatchObject([{ payer_name: 'Ila', payer_mobile: '9811111111' }])
  })
})

describe('parked payments', () => {
  async function openParked() {
    await openShell()
    const parked = await startController(new ParkedPaymentsController([], () => {}))
    return { parked, findByMode: (mode: string) => parked.pages.rows.find((row) => row.mode === mode)! }
  }

  test('a decision on several payments shows one message, and only the accepted ones leave the list', async () => {
    const { parked } = await openParked()
    const [refusedPayment, acceptedPayment] = (parked.picked = parked.pages.rows.slice(-2))
    getParkedPayments(demo.site).find(({ id }) => id === refusedPayment!.id)!.status = 'DECLINED'
    const getOutstanding = () => getBooks(demo.site).getOutstanding({ id: acceptedPayment!.user_id! })
    const before = getOutstanding()
    void parked.approveDeclineMultiplePaymentsConfirmation('approve')
    await answerDialog({})
    expect(getShownMessages()[0]!.split('\n')).toEqual([
      'error: ----FOLLOWING ARE ERRORS----',
      'This payment is not waiting for an approval.',
      '----FOLLOWING ARE SUCCESSES----',
      `${acceptedPayment!.flat_no} - amount : 6420.50 The payment has been approved.`,
    ])
    expect([getOutstanding(), parked.pages.rows.at(-1)]).toEqual([sumAmounts([before, -6420.5]), refusedPayment])
  })

  test('payments that are selected while a decision is pending stay selected, even after a reload', async () => {
    const { parked } = await openParked()
    const [first, second] = parked.pages.rows
    parked.picked = [first!]
    const release = demo.holdReplies(paymentRoute('POST', 'declinepayment'))
    void parked.approveDeclineMultiplePaymentsConfirmation('decline')
    const answered = answerDialog({})
    await expect.poll(() => getSentBodies('declinepayment')).toHaveLength(1)
    parked.picked = [first!, second!]
    release()
    await answered
    await parked.searchPayParking()
    expect(parked.picked.map(({ id }) => id)).toEqual([second!.id])
  })

  test('a payment that a colleague has already decided on is refused, and leaves the list', async () => {
    const { parked, findByMode } = await openParked()
    const { id } = findByMode('NEFT')
    getParkedPayments(demo.site).find((row) => row.id === id)!.status = 'APPROVED'
    void parked.openDecisionDialog('decline', findByMode('NEFT'))
    await answerDialog({})
    expect([getShownMessages(), findByMode('NEFT')]).toEqual([
      ['error: This payment is not waiting for an approval.'],
      undefined,
    ])
  })

  test('a decision on several payments also ends if its requests fail', async () => {
    expectLogged(/declinepayment/)
    const { parked } = await openParked()
    demo.setReply(paymentRoute('POST', 'declinepayment'), httpError(500))
    parked.picked = parked.pages.rows.slice(0, 1)
    void parked.approveDeclineMultiplePaymentsConfirmation('decline')
    await answerDialog({})
    expect(getShownMessages().at(-1)).toBe(
      'error: ----FOLLOWING ARE ERRORS----\nGetting Some Problem, Please Try Again !',
    )
    expect(parked.loading).toBe(false)
  })

  test('a bounce needs a second confirmation only if its date is before the payment', async () => {
    const { parked, findByMode } = await openParked()
    void parked.bouncePaymentConfirmation(findByMode('CHEQUE'))
    const early = submitDialog({ bounce_date: '2000-01-01' })
    await expect.poll(() => getTopmostDialogProps()?.fields).toBeUndefined()
    await Promise.all([answerDialog(), early])
    expect(getSentBodies('bounceparkedpayment')).toEqual([])
    await submitDialog()
    expect(getSentBodies('bounceparkedpayment')).toHaveLength(1)
  })

  test('a debit note that is changed to a credit note also gets the type of a credit note', async () => {
    const { parked, findByMode } = await openParked()
    void parked.editController.editParkedPaymnetPopup(findByMode('DEBIT'))
    await submitDialog({ mode: 'CHEQUE', o_bank: 1 })
    expect(getShownMessages()).toEqual(['warning: Cheque No is Compulsory in case of CHEQUE Payment !'])
    await submitDialog({ mode: 'CREDIT', o_bank: 1 })
    expect(getSentBodies('editparkedpayment')).toMatchObject([
      { type: 'CREDIT', p_type: 'CR', o_bank: null, o_number: null, o_date: null },
    ])
  })
})

test('only attached files count towards the limit of 4 MB, and a late upload is not added to the next payment', async () => {
  await openShell()
  const form = await startController(new NewPaymentController(() => {}))
  const attach = (name: string, kilobytes: number) =>
    form.setPaymentFiles(new File([new Uint8Array(kilobytes * 1024)], name))
  const UPLOAD = 'POST document/v1/society/:id/publicupload'
  demo.setReply(UPLOAD, ({ body }) => success(JSON.stringify({ url: `/${body.name}.pdf` })))
  await attach('scan.final.PDF', 3000)
  await attach('large.pdf', 1500)
  await attach('small.pdf', 10)
  expect(getShownMessages()).toEqual(['warning: Total size of file should be less than 4 MB !'])
  form.removeFile('/scan.pdf')
  await attach('large.pdf', 1500)
  expect(form.entry.entryToSend.fileUrls).toEqual(['/small.pdf', '/large.pdf'])

  const late = attach('late.pdf', 1)
  form.entry.clearObject()
  await late
  expect(form.fileUrls).toEqual([])
})
