// What the society spends, and earns from others than its residents.
import { parseAmount, sumAmounts } from '@/common/format/money'
import { ACCOUNT_IDS } from './accounts'
import type { Voucher } from './Books'

type NewVoucher = Omit<Voucher, 'id' | 'transaction_id'>

const GUARDS_COST = 284_500
const WITHHELD_TAX = 5690

const createLines = (debit: number, credit: number, amount: number) => ({
  debits: [{ id: debit, amount }],
  credits: [{ id: credit, amount }],
})

/** The entries of a month, counted from this one. This month's guards are not paid yet. `on` gives a day of it. */
export function createSampleVouchers(month: number, getDay: (date: number) => string): NewVoucher[] {
  const guardsPayable = GUARDS_COST - WITHHELD_TAX
  const monthVouchers = [
    {
      type: 'VENDOR-BILL',
      date_time: getDay(3),
      debits: [{ id: ACCOUNT_IDS.security, amount: GUARDS_COST }],
      credits: [
        { id: ACCOUNT_IDS.vendor, amount: guardsPayable },
        { id: ACCOUNT_IDS.tdsPayable, amount: WITHHELD_TAX },
      ],
      reference_no: `NSS/${420 + month}`,
      remarks: 'Guards for the month',
      data: { due_date: getDay(25), taxes: { is_tds: true, tds: String(WITHHELD_TAX), tds_acc: String(ACCOUNT_IDS.tdsPayable) } },
    },
    {
      type: 'EXPENSE',
      date_time: getDay(9),
      ...createLines(ACCOUNT_IDS.repairs, ACCOUNT_IDS.cash, sumAmounts([18_240.75, month * 1310.5])),
      remarks: 'Pump and lighting repairs',
      data: month % 3 === -1 ? null : { paid_to: { name: 'Ganesh Electricals' } },
    },
    {
      type: 'NON-MEMBER-INCOME',
      date_time: getDay(12),
      ...createLines(ACCOUNT_IDS.bank, ACCOUNT_IDS.hallRent, 12_000),
      remarks: 'Yoga classes in the hall',
      data: {
        paid_to: { name: 'Prana Yoga', address: '14 Temple Road' },
        service_amount: '12000',
        payment_mode: 'UPI',
      },
    },
  ]
  const paymentVouchers = [
    {
      type: 'VENDOR-PAYMENT',
      date_time: getDay(20),
      ...createLines(ACCOUNT_IDS.vendor, ACCOUNT_IDS.bank, guardsPayable),
      remarks: 'Guards for the month',
    },
    {
      type: 'TAX_TDS_PAYMENT',
      date_time: getDay(28),
      ...createLines(ACCOUNT_IDS.tdsPayable, ACCOUNT_IDS.bank, WITHHELD_TAX),
      reference_no: `CH-${7310 + month}`,
      remarks: "TDS on the guards' bill",
      data: { paid_to: { name: 'Income Tax Department' }, payment_mode: 'Net Banking' },
    },
  ]
  return month ? [...monthVouchers, ...paymentVouchers] : monthVouchers
}

/** A payment names no bill: what a vendor was paid goes to their bills in the order of entry. */
export function addBillStatus(vouchers: readonly Voucher[]): Voucher[] {
  const unusedPayments = new Map<number, number>()
  const payments = vouchers.filter(({ type }) => type === 'VENDOR-PAYMENT').flatMap(({ debits }) => debits)
  for (const { id, amount } of payments) unusedPayments.set(id, sumAmounts([unusedPayments.get(id), amount]))

  return vouchers.map((voucher) => {
    const [vendorLine] = voucher.credits
    if (voucher.type !== 'VENDOR-BILL' || !vendorLine) return voucher
    const paidAmount = Math.min(parseAmount(unusedPayments.get(vendorLine.id)), parseAmount(vendorLine.amount))
    unusedPayments.set(vendorLine.id, sumAmounts([unusedPayments.get(vendorLine.id), -paidAmount]))
    const pending_amount = sumAmounts([vendorLine.amount, -paidAmount])
    return { ...voucher, status: pending_amount ? 'UNPAID' : 'PAID', data: { ...voucher.data, pending_amount } }
  })
}
