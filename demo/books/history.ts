// The sample site's last six months, entered as a person would have entered them.
import type { Bill } from '@/admin/books/bill'
import { roundAmount, sumAmounts } from '@/common/format/money'
import type { SiteId } from '@/common/session/sessionRecord'
import { LAKEVIEW } from '../accounts/people'
import { pdfAddress, receiptAddress } from '../bills/pdf'
import { toBillingMonth } from '../core/records'
import type { Site } from '../core/route'
import { dayFromToday, dateInMonth, nthInCycle } from '../core/sample'
import { perSite } from '../core/share'
import { sampleSite, getSocietySite } from '../site'
import { ACCOUNT, accountsOf, BANKS, openingVoucher } from './accounts'
import { Books, type NewPayment } from './Books'
import { chargesOf } from './charges'
import { cyclesOf, cyclesOfMonth, MONTHS } from './cycles'
import { billLine, draftBill, draftOf } from './draftBill'
import { sampleEntries } from './entries'
import { MAINTENANCE, MANUAL, SHOPS, UNITS, unitsOf, type Unit } from './plans'

const MODES = ['UPI', 'CHEQUE', 'NEFT', 'ONLINE', 'CASH', 'UPI', 'IMPS']

/** A day of a month, but none that is still to come. */
const by = (month: number, date: number) => [dateInMonth(month, date), dayFromToday()].sort()[0]!

/** Cash leaves few details, and the service has a zero date for none. */
function detailsOf(mode: string, bill: Bill, date: string): Partial<NewPayment> {
  if (mode === 'CASH') return { o_date: '0000-00-00 00:00:00', data: null }
  const cheque = mode === 'CHEQUE' && { o_date: date, o_bank: nthInCycle(BANKS, bill.user_id).id }
  return {
    ...cheque,
    o_number: String((cheque ? 400_000 : 73_100_000_000) + bill.id),
    tax: '0.00',
    remarks: bill.id % 3 ? null : `Against bill ${bill.bill_no}`,
    data: {
      bill: [bill.id],
      debit_credit_data: { type: 'DR', id: ACCOUNT.bank, name: 'Current Account' },
      // Firms pay by transfer, and withhold tax.
      ...(mode === 'NEFT' && { TDS: roundAmount(Number(bill.cur_amt) * 0.02) }),
    },
  }
}

/** Most units pay each bill in full. Some have stopped paying, and a third have not yet paid this month's. */
function paymentFor({ id }: Unit, bill: Bill, month: number): number {
  const due = sumAmounts([bill.cur_amt, bill.cur_tax])
  if (id === UNITS.inAdvance.id) return month ? due : sumAmounts([due, 10_000])
  if (id === UNITS.inArrears.id) return month < -3 ? due : month === -3 ? 2000 : 0
  if (id === UNITS.paidUp.id || id === UNITS.returnedCheque.id) return due
  if (id % 17 === 0) return month < -(id % 5) ? due : 0
  return month || id % 3 !== 1 ? due : 0
}

function pay(site: Site, books: Books, unit: Unit, bill: Bill, month: number): void {
  const amount = paymentFor(unit, bill, month)
  if (!amount) return
  const bounces = unit.id === UNITS.returnedCheque.id && month === -1
  const mode = bounces ? 'CHEQUE' : nthInCycle(MODES, unit.id)
  // Some have paid today, so that the reports do not open empty.
  const date = !month && unit.id % 15 === 0 ? dayFromToday() : by(month, 2 + ((unit.id * 7) % 24))
  const given = { amount, mode, bill_type: bill.bill_type, transaction_date_time: date }
  const payment = books.recordPayment(unit, { ...given, ...detailsOf(mode, bill, date) })
  if (payment.id % 5) payment.url = receiptAddress(site, payment)
  if (bounces) books.returnCheque(payment, by(month, 28), 'Insufficient funds')
}

function addNotes(books: Books, month: number): void {
  const note = { bill_type: MAINTENANCE, transaction_date_time: by(month, 27) }
  if (month === -2)
    books.recordPayment(UNITS.twoPlans, { ...note, type: 'DEBIT', amount: 750, remarks: 'Clubhouse booking' })
  if (month === -1)
    books.recordPayment(UNITS.twoPlans, {
      ...note,
      type: 'CREDIT',
      amount: 120.25,
      remarks: 'Three days without water',
    })
}

function addManualBills(site: Site, books: Books): void {
  const cycle = cyclesOf(site).find(({ bill_type }) => bill_type === MANUAL)!
  const parking = chargesOf(site).find(({ code }) => code === '303')!
  for (const unit of unitsOf(site).filter(({ flat_no }) => flat_no in SHOPS)) {
    const draft = draftOf(unit, cycle, { [parking.id]: billLine(site, parking, 1800) })
    const gstin = SHOPS[unit.flat_no]
    const details = { unit_name: unit.name, gstin, chNameMAP: { [parking.id]: 'Parking for customers' } }
    const user = { ...draft.bill_data?.user, gstin_no: gstin }
    books.raiseBill({ ...draft, bill_data: { user }, services_data: { addon: [details] } })
  }
}

/** Towers D and P have no bills for this month yet, so that there is a bill run to try. */
function sampleBooks(societyId: SiteId): Books {
  const site = getSocietySite(sampleSite(), societyId)
  const books = new Books(site)
  const corpus = (id: number) => [{ id, amount: 2_500_000 }]
  const opening = { date_time: dateInMonth(MONTHS[0]!), remarks: 'Corpus handed over by the builder' }
  books.postVoucher({ ...opening, debits: corpus(ACCOUNT.bank), credits: corpus(ACCOUNT.capital) })

  for (const month of MONTHS) {
    const cycles = cyclesOfMonth(site, toBillingMonth(dateInMonth(month)))
    for (const unit of unitsOf(site).filter(({ flat_no }) => month || !/^[DP]/.test(flat_no))) {
      const drafts = cycles.map((cycle) => draftBill(site, unit, cycle)).filter((draft) => typeof draft !== 'string')
      for (const bill of drafts.map((draft) => books.raiseBill(draft))) {
        if (month || unit.id % 5) bill.url = pdfAddress(site, bill)
        pay(site, books, unit, bill, month)
      }
    }
    if (societyId === LAKEVIEW) addNotes(books, month)
    for (const voucher of sampleEntries(month, (date) => by(month, date))) books.postVoucher(voucher)
  }
  for (const account of accountsOf(site)) if (account.data?.OPENING) books.postVoucher(openingVoucher(account))
  if (societyId === LAKEVIEW) addManualBills(site, books)
  return books
}

const samples = new Map<SiteId, Books>()

/** The history is entered once, on an untouched site: what a visitor has changed before first asking must not shape it. */
export const booksOf = perSite((site) => {
  const { societyId } = site
  if (!samples.has(societyId)) samples.set(societyId, sampleBooks(societyId))
  return samples.get(societyId)!.copyFor(site)
})
