// What the society spends, and earns from others than its residents.
import { parseAmount, sumAmounts } from '@/common/format/money'
import { ACCOUNT } from './accounts'
import type { Voucher } from './Books'

type NewVoucher = Omit<Voucher, 'id' | 'transaction_id'>

const GUARDS = 284_500
const WITHHELD = 5690

const legs = (debit: number, credit: number, amount: number) => ({
  debits: [{ id: debit, amount }],
  credits: [{ id: credit, amount }],
})

/** The entries of a month, counted from this one. This month's guards are not paid yet. `on` gives a day of it. */
export function sampleEntries(month: number, on: (date: number) => string): NewVoucher[] {
  const owed = GUARDS - WITHHELD
  const booked = [
    {
      type: 'VENDOR-BILL',
      date_time: on(3),
      debits: [{ id: ACCOUNT.security, amount: GUARDS }],
      credits: [
        { id: ACCOUNT.vendor, amount: owed },
        { id: ACCOUNT.tdsPayable, amount: WITHHELD },
      ],
      reference_no: `NSS/${420 + month}`,
      remarks: 'Guards for the month',
      data: { due_date: on(25), taxes: { is_tds: true, tds: String(WITHHELD), tds_acc: String(ACCOUNT.tdsPayable) } },
    },
    {
      type: 'EXPENSE',
      date_time: on(9),
      ...legs(ACCOUNT.repairs, ACCOUNT.cash, sumAmounts([18_240.75, month * 1310.5])),
      remarks: 'Pump and lighting repairs',
      data: month % 3 === -1 ? null : { paid_to: { name: 'Ganesh Electricals' } },
    },
    {
      type: 'NON-MEMBER-INCOME',
      date_time: on(12),
      ...legs(ACCOUNT.bank, ACCOUNT.hallRent, 12_000),
      remarks: 'Yoga classes in the hall',
      data: {
        paid_to: { name: 'Prana Yoga', address: '14 Temple Road' },
        service_amount: '12000',
        payment_mode: 'UPI',
      },
    },
  ]
  const paid = [
    {
      type: 'VENDOR-PAYMENT',
      date_time: on(20),
      ...legs(ACCOUNT.vendor, ACCOUNT.bank, owed),
      remarks: 'Guards for the month',
    },
    {
      type: 'TAX_TDS_PAYMENT',
      date_time: on(28),
      ...legs(ACCOUNT.tdsPayable, ACCOUNT.bank, WITHHELD),
      reference_no: `CH-${7310 + month}`,
      remarks: "TDS on the guards' bill",
      data: { paid_to: { name: 'Income Tax Department' }, payment_mode: 'Net Banking' },
    },
  ]
  return month ? [...booked, ...paid] : booked
}

/** A payment names no bill: what a vendor was paid goes to their bills in the order of entry. */
export function withBillsSettled(vouchers: readonly Voucher[]): Voucher[] {
  const paid = new Map<number, number>()
  const payments = vouchers.filter(({ type }) => type === 'VENDOR-PAYMENT').flatMap(({ debits }) => debits)
  for (const { id, amount } of payments) paid.set(id, sumAmounts([paid.get(id), amount]))

  return vouchers.map((voucher) => {
    const [owed] = voucher.credits
    if (voucher.type !== 'VENDOR-BILL' || !owed) return voucher
    const covered = Math.min(parseAmount(paid.get(owed.id)), parseAmount(owed.amount))
    paid.set(owed.id, sumAmounts([paid.get(owed.id), -covered]))
    const pending_amount = sumAmounts([owed.amount, -covered])
    return { ...voucher, status: pending_amount ? 'UNPAID' : 'PAID', data: { ...voucher.data, pending_amount } }
  })
}
