// Sample vouchers for the society's expenses, and for income that does not come from residents.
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

/** The vouchers of a month. In the current month (`monthOffset` 0), the bill for the guards is not paid yet. */
export function createSampleVouchers(monthOffset: number, getDay: (date: number) => string): NewVoucher[] {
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
      reference_no: `NSS/${420 + monthOffset}`,
      remarks: 'Guards for the month',
      data: {
        due_date: getDay(25),
        taxes: { is_tds: true, tds: String(WITHHELD_TAX), tds_acc: String(ACCOUNT_IDS.tdsPayable) },
      },
    },
    {
      type: 'EXPENSE',
      date_time: getDay(9),
      ...createLines(ACCOUNT_IDS.repairs, ACCOUNT_IDS.cash, sumAmounts([18_240.75, monthOffset * 1310.5])),
      remarks: 'Pump and lighting repairs',
      data: monthOffset % 3 === -1 ? null : { paid_to: { name: 'Ganesh Electricals' } },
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
      reference_no: `CH-${7310 + monthOffset}`,
      remarks: "TDS on the guards' bill",
      data: { paid_to: { name: 'Income Tax Department' }, payment_mode: 'Net Banking' },
    },
  ]
  return monthOffset ? [...monthVouchers, ...paymentVouchers] : monthVouchers
}

/**
 * Adds to each vendor bill whether it is paid. A vendor payment names no bill. So it pays the vendor's bills in the
 * order in which they were entered.
 */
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
