// Sample bills, payments and vouchers for the last six months.
import type { Bill } from '@/admin/books/bill'
import { roundAmount, sumAmounts } from '@/common/format/money'
import type { SiteId } from '@/common/session/sessionRecord'
import { LAKEVIEW } from '../accounts/people'
import { getBillPdfUrl, getReceiptPdfUrl } from '../bills/pdf'
import { toBillingMonth } from '../core/records'
import type { Site } from '../core/route'
import { dayFromToday, dateInMonth, nthInCycle } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'
import { createSampleSite, getSocietySite } from '../site'
import { ACCOUNT_IDS, getAccounts, BANKS, createOpeningVoucher } from './accounts'
import { Books, type NewPayment } from './Books'
import { getCharges } from './charges'
import { getCycles, getMonthCycles, MONTH_OFFSETS } from './cycles'
import { createBillLine, calculateBill, createBillDraft } from './calculateBill'
import { createSampleVouchers } from './sampleVouchers'
import { MAINTENANCE_PLAN, MANUAL_PLAN, SHOP_GSTINS, SAMPLE_UNITS, getUnits, type Unit } from './plans'

const PAYMENT_MODES = ['UPI', 'CHEQUE', 'NEFT', 'ONLINE', 'CASH', 'UPI', 'IMPS']

/** A day of a month. If this day is in the future, returns today. */
const getPastDay = (monthOffset: number, date: number) => [dateInMonth(monthOffset, date), dayFromToday()].sort()[0]!

/** A cash payment has few details. Instead of a missing date, the service sends a date of zeros. */
function createPaymentDetails(mode: string, bill: Bill, date: string): Partial<NewPayment> {
  if (mode === 'CASH') return { o_date: '0000-00-00 00:00:00', data: null }
  const cheque = mode === 'CHEQUE' && { o_date: date, o_bank: nthInCycle(BANKS, bill.user_id).id }
  return {
    ...cheque,
    o_number: String((cheque ? 400_000 : 73_100_000_000) + bill.id),
    tax: '0.00',
    remarks: bill.id % 3 ? null : `Against bill ${bill.bill_no}`,
    data: {
      bill: [bill.id],
      debit_credit_data: { type: 'DR', id: ACCOUNT_IDS.bank, name: 'Current Account' },
      // Companies pay by bank transfer and withhold tax.
      ...(mode === 'NEFT' && { TDS: roundAmount(Number(bill.cur_amt) * 0.02) }),
    },
  }
}

/** Most units pay each bill in full. Some have stopped paying, and a third have not paid this month's bill yet. */
function getSamplePaymentAmount({ id }: Unit, bill: Bill, monthOffset: number): number {
  const due = sumAmounts([bill.cur_amt, bill.cur_tax])
  if (id === SAMPLE_UNITS.inAdvance.id) return monthOffset ? due : sumAmounts([due, 10_000])
  if (id === SAMPLE_UNITS.inArrears.id) return monthOffset < -3 ? due : monthOffset === -3 ? 2000 : 0
  if (id === SAMPLE_UNITS.paidUp.id || id === SAMPLE_UNITS.returnedCheque.id) return due
  if (id % 17 === 0) return monthOffset < -(id % 5) ? due : 0
  return monthOffset || id % 3 !== 1 ? due : 0
}

function addSamplePayment(site: Site, books: Books, unit: Unit, bill: Bill, monthOffset: number): void {
  const amount = getSamplePaymentAmount(unit, bill, monthOffset)
  if (!amount) return
  const isReturned = unit.id === SAMPLE_UNITS.returnedCheque.id && monthOffset === -1
  const mode = isReturned ? 'CHEQUE' : nthInCycle(PAYMENT_MODES, unit.id)
  // Some units have paid today. Otherwise reports that open with today's payments would be empty.
  const date = !monthOffset && unit.id % 15 === 0 ? dayFromToday() : getPastDay(monthOffset, 2 + ((unit.id * 7) % 24))
  const paymentFields = { amount, mode, bill_type: bill.bill_type, transaction_date_time: date }
  const payment = books.addPayment(unit, { ...paymentFields, ...createPaymentDetails(mode, bill, date) })
  if (payment.id % 5) payment.url = getReceiptPdfUrl(site, payment)
  if (isReturned) books.returnCheque(payment, getPastDay(monthOffset, 28), 'Insufficient funds')
}

function addSampleNotes(books: Books, monthOffset: number): void {
  const note = { bill_type: MAINTENANCE_PLAN, transaction_date_time: getPastDay(monthOffset, 27) }
  if (monthOffset === -2)
    books.addPayment(SAMPLE_UNITS.twoPlans, { ...note, type: 'DEBIT', amount: 750, remarks: 'Clubhouse booking' })
  if (monthOffset === -1)
    books.addPayment(SAMPLE_UNITS.twoPlans, {
      ...note,
      type: 'CREDIT',
      amount: 120.25,
      remarks: 'Three days without water',
    })
}

function addSampleManualBills(site: Site, books: Books): void {
  const cycle = getCycles(site).find(({ bill_type }) => bill_type === MANUAL_PLAN)!
  const parking = getCharges(site).find(({ code }) => code === '303')!
  for (const unit of getUnits(site).filter(({ flat_no }) => flat_no in SHOP_GSTINS)) {
    const draft = createBillDraft(unit, cycle, { [parking.id]: createBillLine(site, parking, 1800) })
    const gstin = SHOP_GSTINS[unit.flat_no]
    const details = { unit_name: unit.name, gstin, chNameMAP: { [parking.id]: 'Parking for customers' } }
    const user = { ...draft.bill_data?.user, gstin_no: gstin }
    books.addBill({ ...draft, bill_data: { user }, services_data: { addon: [details] } })
  }
}

/** Towers D and P have no bills for the current month yet, so that a person can try a bill run. */
function createSampleBooks(societyId: SiteId): Books {
  const site = getSocietySite(createSampleSite(), societyId)
  const books = new Books(site)
  const createCorpusLines = (id: number) => [{ id, amount: 2_500_000 }]
  const opening = { date_time: dateInMonth(MONTH_OFFSETS[0]!), remarks: 'Corpus handed over by the builder' }
  books.addVoucher({
    ...opening,
    debits: createCorpusLines(ACCOUNT_IDS.bank),
    credits: createCorpusLines(ACCOUNT_IDS.capital),
  })

  for (const monthOffset of MONTH_OFFSETS) {
    const cycles = getMonthCycles(site, toBillingMonth(dateInMonth(monthOffset)))
    for (const unit of getUnits(site).filter(({ flat_no }) => monthOffset || !/^[DP]/.test(flat_no))) {
      const drafts = cycles
        .map((cycle) => calculateBill(site, unit, cycle))
        .filter((draft) => typeof draft !== 'string')
      for (const bill of drafts.map((draft) => books.addBill(draft))) {
        if (monthOffset || unit.id % 5) bill.url = getBillPdfUrl(site, bill)
        addSamplePayment(site, books, unit, bill, monthOffset)
      }
    }
    if (societyId === LAKEVIEW) addSampleNotes(books, monthOffset)
    for (const voucher of createSampleVouchers(monthOffset, (date) => getPastDay(monthOffset, date)))
      books.addVoucher(voucher)
  }
  for (const account of getAccounts(site)) if (account.data?.OPENING) books.addVoucher(createOpeningVoucher(account))
  if (societyId === LAKEVIEW) addSampleManualBills(site, books)
  return books
}

const booksBySociety = new Map<SiteId, Books>()

/**
 * The sample books of a society are created once, from an unchanged sample site. Otherwise the history would depend on
 * what a person has changed before.
 */
export const getBooks = perSite((site) => {
  const { societyId } = site
  if (!booksBySociety.has(societyId)) booksBySociety.set(societyId, createSampleBooks(societyId))
  return booksBySociety.get(societyId)!.copyFor(site)
})
