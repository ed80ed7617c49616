import { formatDate } from '@/common/format/dates'
import { amount, money, sum, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import type { Fact } from '@/common/ui/fact'
import { banks } from './bank'
import type { Customer } from './bill'
import { charges } from './charge'
import type { LastBill } from './lastBill'
import type { Payment } from './payment'

/** With the society's number of decimals. Nothing for 0. */
export function toFixed(value: Amount): string | undefined {
  const decimals = parseInt(String(globalCons.societyConfigurations?.bill_round))
  return amount(value) ? money(value, { decimals: decimals >= 0 ? decimals : 2 }) : undefined
}

export const customerFacts = ({ name, address, gstin_no, pan_no }: Customer = {}): Fact[] => [
  [LANG.NAME, name],
  [LANG.GSTIN_NO, gstin_no],
  [LANG.PAN_NO, pan_no],
  [LANG.ADDRESS, address],
]

export const lastBillFacts = (bill: LastBill = {}): Fact[] => [
  [LANG.BILL_NO, bill.bill_no],
  [LANG.DUE_DATE, formatDate(bill.bill_due_date)],
  [LANG.AMOUNT, toFixed(sum([bill.amount, bill.tax]))],
  [LANG.PAID, toFixed(bill.paid_amount)],
]

export const lastPaymentFacts = (payment: Partial<Payment> = {}): Fact[] => [
  [LANG.DATE, formatDate(payment.transaction_date_time)],
  [LANG.AMOUNT, toFixed(payment.amount)],
  [LANG.MODE, payment.mode],
  [LANG.CHEQUE_TAX_NO, payment.o_number],
  [LANG.BANK_NAME, banks.nameOf(payment.o_bank)],
]

/** The service names a charge by its id or by its name. */
export const chargeName = (key: string) => charges.nameOf(key) || key

/** The service chooses the shape: a figure, or figures by name, also nested. */
export function figureFacts(figures: unknown, label: string): Fact[] {
  if (!figures || typeof figures !== 'object') {
    return [[label, Number.isNaN(Number(figures ?? 0)) ? String(figures) : money(figures as Amount)]]
  }
  return Object.entries(figures).flatMap(([key, inner]) => figureFacts(inner, chargeName(key)))
}
