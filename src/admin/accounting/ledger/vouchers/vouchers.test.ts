import { httpError } from '@demo/core/route'
import { expect, test } from 'vitest'
import { today } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { answerDialog, demo, expectLogged, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { getSentBodies, getLedgerRoute, openSection } from '../testing/openSection'
import { JournalController } from './JournalController'
import type { JournalFormRow } from './journalEntry'
import { createJournalCsvRows } from './transactions'
import { VoucherFormController } from './VoucherFormController'

const POST = 'POST addmultipleentrytransaction'
const debit = (account_id: number, debit: number): JournalFormRow => ({ account_id, debit })
const credit = (account_id: number, credit: number): JournalFormRow => ({ account_id, credit })

async function openVoucherForm(...trans: JournalFormRow[]) {
  return Object.assign(await openSection(VoucherFormController), { trans })
}

test('debits and credits are compared in paise, and a double click saves only one voucher', async () => {
  const entry = await openVoucherForm(debit(5002, 0.3), credit(1001, 0.1), credit(1002, 0.2), debit(5001, -4), {})
  await Promise.all([entry.addMultiEntryTransaction(), entry.addMultiEntryTransaction()])
  const credits = [
    { id: 1001, amount: 0.1 },
    { id: 1002, amount: 0.2 },
  ]
  const lines = { debits: [{ id: 5002, amount: 0.3 }], credits }
  expect(getSentBodies(POST)).toMatchObject([{ ...lines, total_amount: 0.3, date_time: today(), documents: null }])
  expect(entry).toMatchObject({ ledgerDetailId: expect.any(Number), trans: [{}, {}, {}, {}, {}] })
})

test('GST amounts are included only while the GST section is open', async () => {
  const entry = await openVoucherForm(debit(1001, 118), credit(4101, 100))
  entry.gst.SGST.credit = entry.gst.CGST.credit = 9
  await entry.addMultiEntryTransaction()
  expect(getShownMessages()).toEqual(['warning: Total Debit and Total Credit must be equal !'])
  expect(entry.totals).toEqual({ debit: 118, credit: 100, difference: 18 })

  entry.withGst = true
  await entry.addMultiEntryTransaction()
  expect(getSentBodies(POST)).toMatchObject([
    { total_amount: 118, credits: [{ id: 4101 }, { id: 2301 }, { id: 2302 }] },
  ])
})

test('a voucher waits for its upload, keeps its lines and file if the save fails, and is then sent again unchanged', async () => {
  expectLogged(/addmultipleentrytransaction/)
  const entry = await openVoucherForm(debit(5002, 100), credit(1002, 100))
  void entry.documentsController.uploadFile(new File(['x'], 'my bill.pdf'), 'invoices')
  demo.setReply(getLedgerRoute(POST), httpError(500))
  await entry.addMultiEntryTransaction()
  const again = entry.addMultiEntryTransaction()
  await answerDialog({})
  await again
  expect(getShownMessages()).toEqual([`error: ${LANG.MAY_BE_DONE}`])
  const [first, second] = getSentBodies(POST)
  expect(second).toEqual(first)
  expect(first!.documents.invoices).toHaveLength(1)
  const upload = { type: 'ACCOUNT', name: expect.stringMatching(/^\d+-my_bill$/) }
  expect(demo.requests.map(({ body }) => body)).toContainEqual(expect.objectContaining(upload))
})

test('the journal lists vouchers of every kind, and returns to the first page after a deletion', async () => {
  const journal = await openSection(JournalController)
  await journal.pages.goToPage(2)
  const { count, rows } = journal.pages
  void journal.deleteVoucher(rows[0]!)
  await answerDialog({})
  await waitUntilSettled()
  const { query } = demo.getRequests(getLedgerRoute('GET gettransactions')).at(-1)!
  expect(query).toMatchObject({ per_page: '20', page_no: '1', from_date: journal.listedPeriod.from })
  expect(query).not.toHaveProperty('type')
  expect(journal.pages.count).toBe(count! - 1)
})

test('the exported journal shows the number of a voucher once, and its totals are exact', async () => {
  await openSection(JournalController)
  const debits = [
    { id: 5001, amount: '0.10' },
    { id: 5002, amount: 0.2 },
  ]
  const transaction_accounts_data = { debits, credits: [{ id: 1002, amount: '0.30' }] }
  const voucher = { id: 1, transaction_id: 'V-1', date_time: '2024-04-05', amount: 0.3, remarks: 'Locks' }
  expect(createJournalCsvRows([{ ...voucher, transaction_accounts_data }]).map(Object.values)).toEqual([
    ['V-1', '05-Apr-2024', 'Locks', 'Security', '0.10', ''],
    ['', '', '', 'Repairs', 0.2, ''],
    ['', '', '', 'Cash in Hand', '', '0.30'],
    ['', '', 'Total', '', 0.3, 0.3],
  ])
})
