import { formatDate } from '@/common/format/dates'
import { parseAmount, formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import type { Fact } from '@/common/ui/fact'
import { banks } from './bank'
import type { Customer } from './bill'
import { charges } from './charge'
import type { LastBill } from './lastBill'
import type { Payment } from './payment'

/** Formats an amount with the society's number of decimals. Returns undefined for 0. */
export function toFixed(value: Amount): string | undefined {
  const decimals = parseInt(String(globalCons.societyConfigurations?.bill_round))
  return parseAmount(value) ? formatMoney(value, { decimals: decimals >= 0 ? decimals : 2 }) : undefined
}

export const getCustomerFacts = ({ name, address, gstin_no, pan_no }: Customer = {}): Fact[] => [
  [LANG.NAME, name],
  [LANG.GSTIN_NO, gstin_no],
  [LANG.PAN_NO, pan_no],
  [LANG.ADDRESS, address],
]

export const getLastBillFacts = (bill: LastBill = {}): Fact[] => [
  [LANG.BILL_NO, bill.bill_no],
  [LANG.DUE_DATE, formatDate(bill.bill_due_date)],
  [LANG.AMOUNT, toFixed(sumAmounts([bill.amount, bill.tax]))],
  [LANG.PAID, toFixed(bill.paid_amount)],
]

export const getLastPaymentFacts = (payment: Partial<Payment> = {}): Fact[] => [
  [LANG.DATE, formatDate(payment.transaction_date_time)],
  [LANG.AMOUNT, toFixed(payment.amount)],
  [LANG.MODE, payment.mode],
  [LANG.CHEQUE_TAX_NO, payment.o_number],
  [LANG.BANK_NAME, banks.getName(payment.o_bank)],
]

/** `key` is the charge's id or already its name, depending on the service's reply. */
export const getChargeName = (key: string) => charges.getName(key) || key

/** `figures` is either one number, or an object of numbers by charge, which may contain further objects. */
export function getAmountFacts(figures: unknown, label: string): Fact[] {
  if (!figures || typeof figures !== 'object') {
    return [[label, Number.isNaN(Number(figures ?? 0)) ? String(figures) : formatMoney(figures as Amount)]]
  }
  return Object.entries(figures).flatMap(([key, inner]) => getAmountFacts(inner, getChargeName(key)))
}
