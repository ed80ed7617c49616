import type { BillingMonth } from '@/common/format/billingMonths'
import { formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import { parseJsonFields } from '@/common/society/jsonFields'

/** What one charge comes to in a bill's own period. */
export interface ChargeAmounts {
  amt?: Amount
  /** The amount that is printed, before tax. */
  tamt?: Amount
  ttax?: Amount
  CGST?: Amount
  SGST?: Amount
  IGST?: Amount
  /** These three are of the earlier tax regime. */
  service_tax?: Amount
  SBC?: Amount
  KKC?: Amount
  unit_consumed?: Amount
  cur_total?: Amount
}

export interface BillLine {
  cur: ChargeAmounts
  /** The previous balance. */
  pbal?: Pick<ChargeAmounts, 'tamt' | 'ttax'>
  bal?: Pick<ChargeAmounts, 'tamt'>
}

/** The lines by their charge's id, and the totals beside them. */
export interface Breakdown {
  [chargeId: number]: BillLine
  cur_amt?: Amount
  cur_tax?: Amount
  arr_amt?: Amount
  arr_tax?: Amount
}

/** To whom a bill is made out. */
export interface Customer {
  name?: string
  address?: string
  gstin_no?: string
  pan_no?: string
  [other: string]: unknown
}

/** What else happened in a bill's period. */
export interface BillServices {
  /** The modes "CREDIT" and "DEBIT" are notes. `p_type` is "CR" for what lowers the dues. */
  payments?: { p_type: string; amount: Amount; mode: string; [other: string]: unknown }[]
  bounces?: Record<string, unknown>[]
  /** Of a manual bill: the first entry names its own charges by id. */
  addon?: { chNameMAP?: Record<string, string> }[]
}

export interface Bill {
  id: number
  /** "PROVISIONAL" until the bill is final. */
  bill_no: string
  user_id: number
  flat_no: string
  display_unit_no?: string | null
  bill_type: number | null
  billing_month: BillingMonth
  billing_cycle?: BillingMonth
  bill_date: string
  bill_start_date: string
  bill_end_date: string
  bill_due_date: string
  created_at?: string
  /** Of a mini bill. */
  generated_date?: string
  amount: Amount
  tax: Amount
  /** Of the bill's own period. */
  cur_amt: Amount
  cur_tax: Amount
  bal_amt?: Amount
  bal_tax?: Amount
  /** The service spells it so. */
  arears?: Amount
  remarks?: string | null
  /** The e-invoice reference number, once it is granted. */
  irn?: string | null
  /** Of the PDF, once it is made. */
  url?: string | null
  bill?: Breakdown | null
  bill_data?: { user?: Customer } | null
  /** By the metered charge's id. */
  readings?: Record<string, { prev: Amount; curr: Amount; totalUnit: Amount }> | null
  services_data?: BillServices | null
  advance_charge?: Record<string, unknown> | null
  summary?: Record<string, unknown> | null
  adjustment?: Record<string, unknown> | null
}

export const BILL_TEXTS = [
  'bill',
  'bill_data',
  'readings',
  'services_data',
  'advance_charge',
  'summary',
  'adjustment',
] as const

export const parseBill = (sent: object) => parseJsonFields<Bill>(sent, BILL_TEXTS)

/** The breakdown without its totals, in the order of the charges' ids. */
export function getBillLines({ bill }: Pick<Bill, 'bill'>): (BillLine & { chargeId: number })[] {
  return Object.entries(bill ?? {}).flatMap(([key, line]) =>
    /^\d+$/.test(key) && line?.cur ? [{ ...line, chargeId: Number(key) }] : [],
  )
}

/** What the bill's own period comes to. */
export const getCurrentTotal = (bill: Pick<Bill, 'cur_amt' | 'cur_tax'>) => sumAmounts([bill.cur_amt, bill.cur_tax])

/** For a list in which bills are chosen. */
export const toBillChoice = (bill: Bill) => ({
  value: bill.id,
  label: `${bill.bill_no} · ${formatMoney(getCurrentTotal(bill))}`,
})

/** With the arrears: what the bill asks for. */
export const getBillTotal = (bill: Partial<Pick<Bill, 'amount' | 'tax'>>) => sumAmounts([bill.amount, bill.tax])
