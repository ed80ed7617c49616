import { expect, test, vi } from 'vitest'
import { textReply, refusal, success } from '@demo/core/route'
import type { Bill } from '@/admin/books/bill'
import type { Charge } from '@/admin/books/charge'
import type { Payment } from '@/admin/books/payment'
import { openShell } from '@/admin/testing/openScreen'
import { beginSession } from '@/common/session/session'
import type { SiteId } from '@/common/session/sessionRecord'
import { globalCons } from '@/common/society/globalCons'
import { demo, signIn } from '@/common/testing/harness'
import { loadReceiptFormatAndContext } from '../receipt/loadReceiptFormatAndContext'
import { loadBillFormatForUser } from './billFormats'
import { createBillFormatScope } from './billScope'
import { loadBillFormatAndContext } from './loadBillFormatAndContext'

const STORED_BILL = {
  ...{ amount: '1150.25', tax: '180', cur_amt: '1000.25', cur_tax: '180', bill_type: 1, billing_month: '201904' },
  bill: JSON.stringify({
    3: { cur: { tamt: '0.25', ttax: 0, IGST: '0.00' } },
    4: { cur: { tamt: 1000, ttax: 180, CGST: '90', SGST: 90 } },
    ...{ cur_amt: '1000.25', cur_tax: '180', arr_amt: '100.1', arr_tax: '0.2' },
  }),
  readings: '{"3":{"totalUnit":"1.1"},"4":{"totalUnit":2.2}}',
  services_data: JSON.stringify({
    payments: [
      { p_type: 'CR', amount: '500', mode: 'CASH' },
      { p_type: 'DR', amount: 100, mode: 'DEBIT' },
    ],
    addon: [{ chNameMAP: { 3: 'Hall' } }],
  }),
}
const CHARGES = [
  { id: 3, name: 'Rent', disp_order: '2', unit_column: 'GRID-LOAD', charge: '40', rules: { slab: { 5: [0, 100] } } },
  { id: 4, name: 'Upkeep', disp_order: '1' },
] as unknown as Charge[]

test('a format gets the sums of its bill, and they add up to the total', () => {
  const { record } = createBillFormatScope(STORED_BILL, { charges: CHARGES })
  expect(record).toMatchObject({
    ...{ totalUnitConsumed: 3.3, totalPmtAmt: 600, pmtAmt: 400, grid_fc: 40, taxObj: { CGST: 90, SGST: 90, IGST: 0 } },
    bill: { arr_total: 100.3, payments: [{ mode: 'CASH' }], bill: { cur_amt: 1000.25, flagGST: false } },
    printed: {
      ...{ current: 1180.25, previous: 100.3, adjusted: 49.7, payable: 1330.25 },
      lines: [{ name: 'Upkeep', total: 1180 }, { name: 'Hall' }],
      taxes: [{ name: 'CGST' }, { name: 'SGST' }],
      inWords: 'Rupees One Thousand Three Hundred Thirty And Twenty Five Paise Only',
    },
  })
  expect(
    createBillFormatScope({ bill: 'broken', services_data: '[]' }, { charges: CHARGES }).record.printed.lines,
  ).toEqual([])
})

test('a bill without a customer gets the name from the list of units', async () => {
  await openShell()
  const getCustomerName = (bill: object) =>
    createBillFormatScope({ ...STORED_BILL, user_id: 4, ...bill }, { charges: CHARGES }).record.bill.name
  globalCons.allUsersById![4]!.name = 'Anita Desai [Occ: Vacant]'
  expect([{}, { bill_data: '{"user":{"name":"Corner Shop"}}' }].map(getCustomerName)).toEqual([
    'Anita Desai',
    'Corner Shop',
  ])
  globalCons.allUsersById![4]!.name = '[Occ: Vacant]'
  expect(getCustomerName({})).toBeUndefined()
})

test('a value that a format assigns changes only its own bill', () => {
  const { record, operations } = createBillFormatScope(STORED_BILL, {
    charges: CHARGES,
    society: { id: 59, name: '', data: {} },
  })
  expect(record.tariffData[0]!.rules?.slab).toEqual([{ key: '5', val1: 0, val2: 100 }])
  operations.setBillConstant('chargesById.3.rules.cluster', 'changed')
  expect(record.chargesById[3]!.rules?.cluster).toBe('changed')
  expect(CHARGES[0]!.rules).toEqual({ slab: { 5: [0, 100] } })
})

function stubFormatFiles(...files: string[]) {
  const services = fetch
  vi.stubGlobal('fetch', (address: string, options: RequestInit) => {
    const name = /^static\/shared\/view\/(?:bill|payment)\/(.*)\.html$/.exec(address)?.[1]
    return name ? new Response(`<p>${name}`, { status: files.includes(name) ? 200 : 404 }) : services(address, options)
  })
}

test.each([
  ['<p>kept', textReply('<p>kept'), ['standard']],
  ['<p>kept', success({ body: '<p>kept' }), []],
  ['<p>standard', refusal('None'), ['standard', 'bill-12']],
  ['<p>bill-12', refusal('None'), ['bill-12', 'bill-2']],
  ['<p>bill-2', refusal('None'), ['bill-2']],
])('the format is %s if the service returns %j and the server has the files %j', async (format, reply, files) => {
  await openShell()
  stubFormatFiles(...files)
  demo.setReply('GET main/billformat', reply)
  expect(await loadBillFormatForUser(1)).toBe(format)
})

test.each([
  [80, '<p>bill-80'],
  [81, '<p>stored'],
])('a resident of society %i sees bills in the format %s', async (id, format) => {
  beginSession({ ...signIn('resident'), societyId: id as SiteId })
  stubFormatFiles('bill-80')
  demo.setReply('GET main/gettemplate', success({ template: '<p>stored' }))
  expect(await loadBillFormatForUser(1)).toBe(format)
})

test('bills that are shown together request their format only once', async () => {
  await openShell()
  await Promise.all([1, 2, 3].map(() => loadBillFormatAndContext(STORED_BILL as unknown as Bill)))
  expect(demo.requests.filter(({ path }) => path === 'main/billformat')).toHaveLength(1)
})

test.each([
  ['2025-03-09 18:00:00', { name: 'Second', phone_no: undefined }],
  ['2025-03-10', { name: 'Anita Desai', phone_no: expect.anything() }],
  ['', { name: 'Anita Desai' }],
])('a receipt with the date "%s" contains the owner on that day', async (transaction_date_time, payer) => {
  await openShell()
  stubFormatFiles('receipt')
  demo.setReply('GET main/getUsersTransferData/:unit', [
    { name: 'Second', transfer_date: '2025-03-10' },
    { name: 'First', transfer_date: '2024-01-01' },
  ])
  const { getContext } = await loadReceiptFormatAndContext('A-101', true)
  expect(getContext({ transaction_date_time } as Payment).payer).toMatchObject({ display_unit_no: 'A-101', ...payer })
})
