// The sample site's last six months, entered as a person would have entered them.
import type { Bill } from '@/admin/books/bill'
import { roundAmount, sumAmounts } from '@/common/format/money'
import type { SiteId } from '@/common/session/sessionRecord'
import { LAKEVIEW } from '../accounts/people'
import { getBillPdfUrl, getReceiptPdfUrl } from '../bills/pdf'
import { toBillingMonth } from '../core/records'
import type { Site } from '../core/route'
import { dayFromToday, dateInMonth, nthInCycle } from '../core/sample'
import { perSite } from '../core/share'
import { createSampleSite, getSocietySite } from '../site'
import { ACCOUNT_IDS, getAccounts, BANKS, createOpeningVoucher } from './accounts'
import { Books, type NewPayment } from './Books'
import { getCharges } from './charges'
import { getCycles, getMonthCycles, MONTH_OFFSETS } from './cycles'
import { createBillLine, calculateBill, createDraft } from './draftBill'
import { createSampleVouchers } from './entries'
import { MAINTENANCE, MANUAL, SHOP_GSTINS, UNITS, getUnits, type Unit } from './plans'

const PAYMENT_MODES = ['UPI', 'CHEQUE', 'NEFT', 'ONLINE', 'CASH', 'UPI', 'IMPS']

/** A day of a month, but none that is still to come. */
const getPastDay = (month: number, date: number) => [dateInMonth(month, date), dayFromToday()].sort()[0]!

/** Cash leaves few details, and the service has a zero date for none. */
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
      // Firms pay by transfer, and withhold tax.
      ...(mode === 'NEFT' && { TDS: roundAmount(Number(bill.cur_amt) * 0.02) }),
    },
  }
}

/** Most units pay each bill in full. Some have stopped paying, and a third have not yet paid this month's. */
function getSamplePaymentAmount({ id }: Unit, bill: Bill, month: number): number {
  const due = sumAmounts([bill.cur_amt, bill.cur_tax])
  if (id === UNITS.inAdvance.id) return month ? due : sumAmounts([due, 10_000])
  if (id === UNITS.inArrears.id) return month < -3 ? due : month === -3 ? 2000 : 0
  if (id === UNITS.paidUp.id || id === UNITS.returnedCheque.id) return due
  if (id % 17 === 0) return month < -(id % 5) ? due : 0
  return month || id % 3 !== 1 ? due : 0
}

function addSamplePayment(site: Site, books: Books, unit: Unit, bill: Bill, month: number): void {
  const amount = getSamplePaymentAmount(unit, bill, month)
  if (!amount) return
  const isReturned = unit.id === UNITS.returnedCheque.id && month === -1
  const mode = isReturned ? 'CHEQUE' : nthInCycle(PAYMENT_MODES, unit.id)
  // Some have paid today, so that the reports do not open empty.
  const date = !month && unit.id % 15 === 0 ? dayFromToday() : getPastDay(month, 2 + ((unit.id * 7) % 24))
  const paymentFields = { amount, mode, bill_type: bill.bill_type, transaction_date_time: date }
  const payment = books.addPayment(unit, { ...paymentFields, ...createPaymentDetails(mode, bill, date) })
  if (payment.id % 5) payment.url = getReceiptPdfUrl(site, payment)
  if (isReturned) books.returnCheque(payment, getPastDay(month, 28), 'Insufficient funds')
}

function addSampleNotes(books: Books, month: number): void {
  const note = { bill_type: MAINTENANCE, transaction_date_time: getPastDay(month, 27) }
  if (month === -2)
    books.addPayment(UNITS.twoPlans, { ...note, type: 'DEBIT', amount: 750, remarks: 'Clubhouse booking' })
  if (month === -1)
    books.addPayment(UNITS.twoPlans, {
      ...note,
      type: 'CREDIT',
      amount: 120.25,
      remarks: 'Three days without water',
    })
}

function addSampleManualBills(site: Site, books: Books): void {
  const cycle = getCycles(site).find(({ bill_type }) => bill_type === MANUAL)!
  const parking = getCharges(site).find(({ code }) => code === '303')!
  for (const unit of getUnits(site).filter(({ flat_no }) => flat_no in SHOP_GSTINS)) {
    const draft = createDraft(unit, cycle, { [parking.id]: createBillLine(site, parking, 1800) })
    const gstin = SHOP_GSTINS[unit.flat_no]
    const details = { unit_name: unit.name, gstin, chNameMAP: { [parking.id]: 'Parking for customers' } }
    const user = { ...draft.bill_data?.user, gstin_no: gstin }
    books.addBill({ ...draft, bill_data: { user }, services_data: { addon: [details] } })
  }
}

/** Towers D and P have no bills for this month yet, so that there is a bill run to try. */
function createSampleBooks(societyId: SiteId): Books {
  const site = getSocietySite(createSampleSite(), societyId)
  const books = new Books(site)
  const createCorpusLines = (id: number) => [{ id, amount: 2_500_000 }]
  const opening = { date_time: dateInMonth(MONTH_OFFSETS[0]!), remarks: 'Corpus handed over by the builder' }
  books.addVoucher({ ...opening, debits: createCorpusLines(ACCOUNT_IDS.bank), credits: createCorpusLines(ACCOUNT_IDS.capital) })

  for (const month of MONTH_OFFSETS) {
    const cycles = getMonthCycles(site, toBillingMonth(dateInMonth(month)))
    for (const unit of getUnits(site).filter(({ flat_no }) => month || !/^[DP]/.test(flat_no))) {
      const drafts = cycles.map((cycle) => calculateBill(site, unit, cycle)).filter((draft) => typeof draft !== 'string')
      for (const bill of drafts.map((draft) => books.addBill(draft))) {
        if (month || unit.id % 5) bill.url = getBillPdfUrl(site, bill)
        addSamplePayment(site, books, unit, bill, month)
      }
    }
    if (societyId === LAKEVIEW) addSampleNotes(books, month)
    for (const voucher of createSampleVouchers(month, (date) => getPastDay(month, date))) books.addVoucher(voucher)
  }
  for (const account of getAccounts(site)) if (account.data?.OPENING) books.addVoucher(createOpeningVoucher(account))
  if (societyId === LAKEVIEW) addSampleManualBills(site, books)
  return books
}

const booksBySociety = new Map<SiteId, Books>()

/** The history is entered once, on an untouched site: what a visitor has changed before first asking must not shape it. */
export const getBooks = perSite((site) => {
  const { societyId } = site
  if (!booksBySociety.has(societyId)) booksBySociety.set(societyId, createSampleBooks(societyId))
  return booksBySociety.get(societyId)!.copyFor(site)
})
