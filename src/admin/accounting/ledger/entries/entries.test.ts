import { ACCOUNT_IDS, getAccountGroups, getAccounts } from '@demo/books/accounts'
import { getBooks } from '@demo/books/sampleBooks'
import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, startController, getShownMessages } from '@/common/testing/harness'
import type { Choice } from '@/common/ui/inputs/fields'
import { IncomeExpenseController } from '../IncomeExpenseController'
import { getSentBodies, getLedgerRoute, openSection } from '../testing/openSection'
import { JournalController } from '../vouchers/JournalController'
import type { VoucherLine } from '../vouchers/voucher'
import { formatPaymentServerTime, getVendorName } from './columns'
import { EntriesController } from './EntriesController'
import type { Entry, EntryForm } from './entry'
import { EntryEditor } from './EntryEditor'
import { FORMS } from './forms'
import { ENTRY_KINDS, type EntryKindName } from './kinds'
import type { Taxes } from './taxes'

const ADD = 'POST addmultipleentrytransaction'
const FORM = { date_time: '2024-04-05', from: 3, to: 7, amount: 1180, remarks: 'Locks' }
const CGST = { is_gst: true, cgst: 90, cgst_acc: 11 }
const SGST = { is_gst: true, sgst: 90, sgst_acc: 12 }
const IGST = { is_gst: true, igst: '180', igst_acc: '13' }
const tds = (tds?: number, tds_acc: number | string = 15): Taxes => ({ is_tds: true, tds, tds_acc })

const createPosting = (kind: EntryKindName, form: Partial<EntryForm>) =>
  ENTRY_KINDS[kind].createPosting({ ...FORM, ...form })
const formatLines = (lines: VoucherLine[]) => lines.map(({ id, amount }) => `${id}: ${amount}`).join(', ')

test.each<[EntryKindName, Partial<EntryForm>, string, string]>([
  ['expenses', { taxes: { ...CGST, ...SGST, ...tds(20) } }, '3: 1000, 11: 90, 12: 90', '7: 1160, 15: 20'],
  ['expenses', { taxes: { ...IGST, is_gst: false, ...tds(0) } }, '3: 1180', '7: 1180, 15: 0'],
  ['expenses', { amount: 0.3, taxes: { ...IGST, igst: 0.1 } }, '3: 0.2, 13: 0.1', '7: 0.3'],
  ['expenses', { amount: -1180, taxes: { ...IGST, igst: -180 } }, '3: -1000, 13: -180', '7: -1180'],
  ['vendor-bills', { taxes: { ...IGST, ...tds(200) } }, '3: 1000, 13: 180', '7: 980, 15: 200'],
  ['other-income', { service_amount: 1000, taxes: { tds: 100, tds_acc: 30 } }, '3: 900, 30: 100', '7: 1000'],
  ['other-income', { service_amount: 1000, taxes: { tds_acc: 30 } }, '3: 1000', '7: 1000'],
  ['tax-payments', {}, '3: 1180', '7: 1180'],
])('%s with %j debits %s and credits %s', (kind, form, ...sides) => {
  const { debits, credits, checks = [] } = createPosting(kind, form)
  expect([formatLines(debits), formatLines(credits)]).toEqual(sides)
  expect(checks.filter(([failed]) => failed)).toEqual([])
})

test.each<[EntryKindName, Partial<EntryForm>, RegExp, string]>([
  ['expenses', { taxes: { is_gst: true, ...tds() } }, /^GST/, 'cgst'],
  ['expenses', { taxes: CGST }, /^GST/, 'sgst'],
  ['expenses', { taxes: { ...CGST, ...SGST, sgst_acc: '' } }, /^GST/, 'sgst_acc'],
  ['expenses', { taxes: { ...CGST, ...SGST, ...IGST } }, /^GST/, 'igst_acc'],
  ['vendor-bills', { amount: 118, taxes: { ...IGST, ...tds(20) } }, /^The tax can't be higher/, 'igst'],
  ['vendor-bills', { amount: 100, taxes: tds(5690) }, /^The tax can't be higher/, 'tds'],
  ['expenses', { taxes: tds() }, /^TDS/, 'tds'],
  ['expenses', { taxes: tds(20, '') }, /^TDS/, 'tds_acc'],
  ['vendor-bills', { taxes: tds(0) }, /^TDS/, 'tds'],
  ['other-income', { remarks: '', taxes: { tds: 100 } }, /^TDS/, 'tds_acc'],
  ['other-income', { service_amount: 10, taxes: { tds: 100, tds_acc: 30 } }, /^The tax can't be higher/, 'tds'],
  ['other-income', { remarks: '' }, /^Please Enter Remarks !$/, 'remarks'],
])('%s with %j shows the error %s at the field %s', (kind, form, text, field) => {
  const failure = createPosting(kind, form).checks!.find(([failed]) => failed)
  expect(failure?.slice(1)).toEqual([expect.stringMatching(text), field])
})

test('IGST clears CGST and SGST, and unticking GST keeps the TDS', () => {
  const editor = new EntryEditor('expenses')
  const change = (taxes: Taxes) => editor.setTaxes({ ...editor.form.taxes, ...taxes })
  ;[CGST, SGST, tds(20), IGST].forEach(change)
  expect(editor.form.taxes).toMatchObject({ ...IGST, cgst: 0, cgst_acc: '', sgst: 0, sgst_acc: '' })
  change({ is_gst: false })
  expect(editor.form.taxes).toMatchObject({ igst: 0, igst_acc: '', ...tds(20) })
})

test('if an entry is refused, the form is kept and all reasons are shown; a double click saves it only once', async () => {
  await openScreen(IncomeExpenseController)
  const editor = new EntryEditor('vendor-bills')
  editor.updateFormAndTotal({ ...FORM })
  demo.setReply(getLedgerRoute(ADD), { ...refusal('Not posted'), metadata: ['No such account'] })
  expect(await Promise.all([editor.save(), editor.save()])).toEqual([false, false])
  expect(getSentBodies(ADD)).toMatchObject([{ ...FORM, type: 'VENDOR-BILL', status: 'UNPAID', pending_amount: 1180 }])
  expect(getShownMessages().join()).toMatch(/Not posted.*No such account/s)
  expect(editor.form).toEqual(FORM)
})

test('an edited bill keeps its dates, its reference and the amount that was paid', async () => {
  const bills = await openSection(EntriesController, 'vendor-bills')
  bills.filter = { from: '2000-01-01', to: '2999-01-01', status: 'PAID' }
  await bills.search()
  const bill = bills.pages.rows[0]!
  const editor = new EntryEditor('vendor-bills', bill)
  expect(await editor.save()).toBe(true)
  editor.updateFormAndTotal({ ...editor.form, amount: editor.form.amount! + 100 })
  await editor.save()
  const kept = {
    id: bill.id,
    date_time: bill.date_time,
    due_date: bill.data!.due_date,
    reference_no: bill.reference_no,
  }
  expect(getSentBodies('POST updatetransaction')).toMatchObject([
    { ...kept, status: 'PAID', pending_amount: 0 },
    { ...kept, status: 'UNPAID', pending_amount: 100 },
  ])
})

test("a payment and remarks that arrive while a bill's form is open are kept", async () => {
  const bills = await openSection(EntriesController, 'vendor-bills')
  const bill = bills.pages.rows.find(({ status }) => status === 'UNPAID')!
  const editor = new EntryEditor('vendor-bills', bill, () => bills.pages.loadCurrentVersion(bill))
  const books = getBooks(demo.site)
  books.vouchers.find(({ id }) => id === bill.id)!.remarks = 'Night shift'
  const paid = { debits: [{ id: ACCOUNT_IDS.vendor, amount: 1000 }], credits: [{ id: ACCOUNT_IDS.bank, amount: 1000 }] }
  books.addVoucher({ ...paid, type: 'VENDOR-PAYMENT', date_time: bill.date_time })
  editor.updateFormAndTotal({ ...editor.form, amount: editor.form.amount! + 100 })
  expect(await editor.save()).toBe(true)
  const pending_amount = Number(bill.data!.pending_amount) - 900
  expect(getSentBodies('POST updatetransaction')).toMatchObject([{ pending_amount, remarks: 'Night shift' }])
})

test('an edit can empty the payment mode, and does not send fields that the entry never had', async () => {
  await openScreen(IncomeExpenseController)
  const payment = { id: 5, transaction_id: 'V-5', date_time: '2024-04-05', amount: 5, payment_mode: 'UPI' }
  const editor = new EntryEditor('tax-payments', payment)
  editor.updateFormAndTotal({ ...editor.form, payment_mode: undefined })
  await editor.save()
  expect(getSentBodies('POST updatetransaction')).toMatchObject([{ payment_mode: null }])
  expect(getSentBodies('POST updatetransaction')[0]).not.toHaveProperty('due_date')
})

test('the creation time of an entry is shown as the payment server sent it', () => {
  expect(formatPaymentServerTime('2024-04-05 11:00:00')).toBe('5 Apr, 11:00 AM')
})

test('a payment is listed with its vendor, and the list of bills opens after a payment was saved', async () => {
  const payments = await openSection(EntriesController, 'vendor-payments')
  payments.filter.from = '2000-01-01'
  await payments.search()
  expect(getVendorName(payments.pages.rows[0]!)).toBe('Nightwatch Security Services')
  void payments.openEntryDialog()
  await answerDialog(true)
  await waitUntilSettled()
  expect(payments.ledger.sectionKey).toBe('vendor-bills')
})

test('a vendor is found although the group of the vendors has another name, and in exchanged accounts too', async () => {
  getAccountGroups(demo.site).find(({ name }) => name === 'Vendors')!.name = 'Sundry Creditors'
  await openScreen(IncomeExpenseController)
  const [vendor, bank] = [[{ id: ACCOUNT_IDS.vendor }], [{ id: ACCOUNT_IDS.bank }]]
  const sides = [
    { debits: vendor, credits: bank },
    { debits: bank, credits: vendor },
  ]
  const names = sides.map((transaction_accounts_data) => getVendorName({ transaction_accounts_data } as Entry))
  expect(names).toEqual(['Nightwatch Security Services', 'Nightwatch Security Services'])
})

test('only accounts with the same name are shown with their groups, so that a search finds no whole group', async () => {
  const rows = getAccounts(demo.site)
  rows.push({ ...rows.find(({ id }) => id === ACCOUNT_IDS.security)!, id: 6001, name: 'Repairs', group_id: 7 })
  await openScreen(IncomeExpenseController)
  const getChoices = FORMS.expenses.fields.from!.choices as (form: Partial<EntryForm>) => readonly Choice[]
  expect(getChoices({}).map(({ label }) => label)).toEqual([
    'Security',
    'Repairs · Expenses',
    'Discounts Given',
    'Repairs · Other Income',
  ])
})

test('the list is extended to show a new or edited entry outside the default period', async () => {
  const expenses = await openSection(EntriesController, 'expenses')
  const journal = await startController(new JournalController(expenses.ledger))
  const { from } = expenses.filter
  const save = async (date_time: string, entry?: Entry) => {
    void expenses.openEntryDialog(entry)
    await answerDialog({ date_time })
    await waitUntilSettled()
  }
  await save('')
  await save('2099-04-05')
  expect(expenses.filter).toEqual({ from, to: '2099-04-05' })
  await save('2001-04-05', expenses.pages.rows[0])
  expect(expenses.filter).toEqual({ from: '2001-04-05', to: '2099-04-05' })
  journal.refresh()
  expect(journal.listedPeriod).toEqual({ from, to: '2099-04-05' })
})

test('editing and cancelling an entry need different rights', async () => {
  const ledger = await openScreen(IncomeExpenseController, { permissions: ['TARNS.CRD', 'VBIL.CRUD'] })
  const expenses = await startController(new EntriesController(ledger, 'expenses'))
  const { rows, count } = expenses.pages
  await expenses.openEntryDialog(rows[0])
  expect(getShownMessages()).toEqual(['warning: You Are Not Authorized, Contact to Admin: Income & Expense'])
  void expenses.deleteEntry(rows[0]!)
  await answerDialog({})
  await waitUntilSettled()
  expect(expenses.pages.count).toBe(count! - 1)
})
