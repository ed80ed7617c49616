import { getBillLines, type Bill } from '@/admin/books/bill'
import type { Payment } from '@/admin/books/payment'
import { parseAmount, roundAmount, sumAmounts, type Amount } from '@/common/format/money'
import { codeOf } from '../accounts/people'
import { removeRow } from '../core/records'
import type { AnyRecord, Site } from '../core/route'
import { dayFromToday, timestamp } from '../core/sample'
import { ACCOUNT, accountsOf, incomeAccount } from './accounts'
import { chargesOf } from './charges'
import { asText, type Draft } from './draftBill'
import type { Unit } from './plans'

/** An account's id and what goes to it. */
export interface Leg {
  id: number
  amount: Amount
}

export interface Voucher {
  id: number
  transaction_id: string
  date_time: string
  debits: Leg[]
  credits: Leg[]
  /** "EXPENSE", "VENDOR-BILL" ...; a journal voucher has none. */
  type?: string
  status?: string
  reference_no?: string | null
  remarks?: string | null
  documents?: Record<string, string[]> | null
  data?: AnyRecord | null
  /** The bill or payment that it books. */
  source?: Entry
}

export type Entry = Bill | Payment

export type NewPayment = Pick<Payment, 'amount'> & Partial<Payment>

/** Who took an entry out of the books, and why. */
export interface Cancellation {
  remarks?: string
  by?: number
}

export const isBill = (entry: Entry): entry is Bill => 'bill_no' in entry

export const dateOf = (entry: Entry) => (isBill(entry) ? entry.bill_date : entry.transaction_date_time.slice(0, 10))

export const isDebitNote = ({ type }: Payment) => type === 'DEBIT' || type === 'CHARGE'

/** The note that takes a returned cheque back: no new charge, but less that was paid. */
export const isReversal = (entry: Entry) => !isBill(entry) && isDebitNote(entry) && Boolean(entry.reference_id)

/** What counts as paid by now: a returned cheque never was. */
export const isReceived = ({ type, status }: Payment) => type === 'PAYMENT' && status !== 'RETURNED'

/** What counts as paid day by day: a cheque until it was returned. */
export const isOfPayments = (entry: Entry) => !isBill(entry) && (entry.type === 'PAYMENT' || isReversal(entry))

/** A payment's or a note's tax comes on top of its amount. */
export const worthOf = ({ amount, tax }: Payment) => sumAmounts([amount, tax])

export const totalOf = (rows: readonly { amount: Amount }[]) => sumAmounts(rows.map((row) => row.amount))

/**
 * What has been billed, paid and booked, in the order of entry. Only this class's own methods
 * change the lists, so that the units' accounts and the ledger agree. Ids are counted over all three.
 */
export class Books {
  readonly bills: Bill[] = []
  readonly payments: Payment[] = []
  readonly vouchers: Voucher[] = []
  readonly cancelled: (Cancellation & { entry: Entry; at: string })[] = []
  /** Each unit's vouchers by user id, since every bill asks for its unit's arrears. */
  private readonly booked = new Map<unknown, Voucher[]>()
  private lastId = 0

  constructor(private readonly site: Site) {}

  copyFor(site: Site): Books {
    return Object.assign(new Books(site), structuredClone({ ...this, site: undefined }), { site })
  }

  /** What a unit owes by the ledger, on one plan or on all. Below 0 when it has paid in advance. */
  outstanding(unit: Pick<Unit, 'id'>, plan?: number | null, until = '9999'): number {
    const own = this.vouchersOf(unit.id).filter(
      ({ source, date_time }) => (!plan || source?.bill_type === plan) && date_time <= until,
    )
    return balanceOf(ACCOUNT.receivable, own)
  }

  /** A draft with what its unit owes so far, as a preview shows it. */
  withArrears(
    draft: Draft,
    arears = this.outstanding({ id: draft.user_id }, draft.bill_type),
  ): Omit<Bill, 'id' | 'bill_no'> {
    const [total, tax] = [asText(sumAmounts([draft.cur_amt, arears])), draft.cur_tax]
    const bill = { ...draft.bill, arr_amt: arears, arr_tax: 0 }
    return { ...draft, amount: total, tax, bal_amt: total, bal_tax: tax, arears: asText(arears), bill }
  }

  numberOf({ billing_month, id }: Pick<Bill, 'billing_month' | 'id'>): string {
    return `${codeOf(this.site.societyId)}/${billing_month}/${id}`
  }

  raiseBill(draft: Draft): Bill {
    const id = ++this.lastId
    const bill: Bill = {
      id,
      bill_no: this.numberOf({ ...draft, id }),
      created_at: `${draft.bill_date} 04:30:00`,
      irn: null,
      url: null,
      ...this.withArrears(draft),
    }
    this.book(bill, owedFor(bill), this.incomeOf(bill))
    this.bills.push(bill)
    return bill
  }

  /** Its voucher follows a new date or new charges. */
  amendBill(bill: Bill, changes: Partial<Bill>): void {
    Object.assign(bill, changes)
    const sides = { debits: owedFor(bill), credits: this.incomeOf(bill) }
    Object.assign(this.voucherOf(bill)!, { date_time: dateOf(bill), ...sides })
  }

  /**
   * A payment, or with `type` a debit or credit note. `account_to` is the account on its other side,
   * unless that side is given whole.
   */
  recordPayment(unit: Unit, given: NewPayment, otherSide?: Leg[]): Payment {
    const { type = 'PAYMENT', account_to } = given
    const id = ++this.lastId
    const payment: Payment = {
      mode: type === 'PAYMENT' ? 'CASH' : type,
      status: 'CLEARED',
      transaction_date_time: dayFromToday(),
      sequence_no: `R-${id}`,
      ...given,
      id,
      type,
      society_id: this.site.societyId,
      user_id: unit.id,
      flat_no: unit.flat_no,
      bill_type: Number(given.bill_type) || null,
      amount: asText(given.amount),
    }
    const own = [{ id: ACCOUNT.receivable, amount: worthOf(payment) }]
    const other = otherSide ?? otherSideOf(payment, account_to ?? usualAccount(this.site, payment))
    if (isDebitNote(payment)) this.book(payment, own, other)
    else this.book(payment, other, own)
    this.payments.push(payment)
    return payment
  }

  /** Its voucher follows a new date or amount. The tax in it stays as it was. */
  amendPayment(payment: Payment, changes: Partial<Payment>): void {
    const before = worthOf(payment)
    Object.assign(payment, changes)
    const voucher = this.voucherOf(payment)!
    voucher.date_time = dateOf(payment)
    const more = sumAmounts([worthOf(payment), -before])
    for (const [leg] of [voucher.debits, voucher.credits]) leg!.amount = sumAmounts([leg!.amount, more])
  }

  /** The payment stays in the unit's account, and a debit note takes it back. */
  returnCheque(cheque: Payment, date: string, reason: string): Payment {
    Object.assign(cheque, { status: 'RETURNED', bounce_date: date, updated_at: date })
    const { user_id, flat_no, bill_type, amount, tax, id: reference_id } = cheque
    const note = { bill_type, amount, tax, reference_id, transaction_date_time: date, remarks: reason }
    const received = structuredClone(this.voucherOf(cheque)!.debits)
    return this.recordPayment({ id: user_id!, flat_no }, { ...note, type: 'DEBIT' }, received)
  }

  /** Throws when its sides differ: a route checks with `isBalanced` first. */
  postVoucher(given: Omit<Voucher, 'id' | 'transaction_id'>): Voucher {
    if (!isBalanced(given))
      throw new Error(`Debits and credits differ: ${JSON.stringify([given.debits, given.credits])}`)
    const id = ++this.lastId
    const voucher = { ...given, id, transaction_id: `V-${id}` }
    this.vouchers.push(voucher)
    if (voucher.source) this.vouchersOf(voucher.source.user_id).push(voucher)
    return voucher
  }

  /** Takes a bill, a payment or a voucher out of the books. A voucher takes along what it books. */
  reverse(record: Entry | Voucher, cancellation: Cancellation = {}): void {
    const voucher = 'debits' in record ? record : this.voucherOf(record)
    const entry = voucher?.source
    removeRow(this.vouchers, voucher)
    if (!entry) return
    removeRow(this.vouchersOf(entry.user_id), voucher)
    removeRow(isBill(entry) ? this.bills : this.payments, entry)
    this.cancelled.push({ ...cancellation, entry, at: timestamp() })
  }

  private voucherOf(entry: Entry): Voucher | undefined {
    return this.vouchers.find(({ source }) => source === entry)
  }

  private vouchersOf(userId: unknown): Voucher[] {
    if (!this.booked.has(userId)) this.booked.set(userId, [])
    return this.booked.get(userId)!
  }

  private book(source: Entry, debits: Leg[], credits: Leg[]): void {
    const reference_no = isBill(source) ? source.bill_no : String(source.sequence_no)
    const remarks = `${isBill(source) ? 'Bill' : source.mode}, ${source.flat_no}`
    this.postVoucher({ source, date_time: dateOf(source), debits, credits, reference_no, remarks })
  }

  private incomeOf(bill: Bill): Leg[] {
    const lines = getBillLines(bill)
    const income = lines.map(({ chargeId, cur }) => {
      const charge = chargesOf(this.site).find(({ id }) => id === chargeId)
      return { id: incomeAccount(this.site, charge?.gl_code), amount: cur.tamt }
    })
    const taxes = (['SGST', 'CGST', 'IGST'] as const).map((part) => ({
      id: ACCOUNT[part],
      amount: sumAmounts(lines.map(({ cur }) => cur[part])),
    }))
    return [...income, ...taxes].filter((leg) => parseAmount(leg.amount))
  }
}

export const isBalanced = ({ debits, credits }: Pick<Voucher, 'debits' | 'credits'>) =>
  totalOf(debits) === totalOf(credits)

/** An account's debits less its credits. */
export function balanceOf(account: number, vouchers: readonly Voucher[]): number {
  const side = (name: 'debits' | 'credits') =>
    totalOf(vouchers.flatMap((voucher) => voucher[name].filter(({ id }) => id === account)))
  return sumAmounts([side('debits'), -side('credits')])
}

const owedFor = (bill: Bill): Leg[] => [{ id: ACCOUNT.receivable, amount: sumAmounts([bill.cur_amt, bill.cur_tax]) }]

/** What the payer withheld, and the GST of a note, have accounts of their own. The rest is on the named one. */
function otherSideOf(payment: Payment, account: number): Leg[] {
  const { type, data } = payment
  const apart = type === 'PAYMENT' ? [{ id: ACCOUNT.tdsReceivable, amount: parseAmount(data?.TDS) }] : gstOf(payment)
  const rest = { id: account, amount: sumAmounts([worthOf(payment), -totalOf(apart)]) }
  return [rest, ...apart].filter((leg) => leg.amount)
}

/** Where only the sum is known, the state and the centre get half each. */
function gstOf({ tax, data }: Payment): (Leg & { amount: number })[] {
  const { SGST, CGST, IGST } = ACCOUNT
  const half = roundAmount(parseAmount(tax) / 2)
  const isSplit = data?.sgst || data?.cgst || data?.igst
  const parts = isSplit ? [data?.sgst, data?.cgst, data?.igst] : [half, sumAmounts([tax, -half])]
  return parts.map((part, n) => ({ id: [SGST, CGST, IGST][n]!, amount: roundAmount(part) }))
}

/** A note names its account by the ledger's code. */
function usualAccount(site: Site, payment: Payment): number {
  if (payment.type === 'PAYMENT') return payment.mode === 'CASH' ? ACCOUNT.cash : ACCOUNT.bank
  const code = payment.data?.debit_credit_data?.gl_code
  const chosen = accountsOf(site).find((account) => code && account.code === code)
  return chosen?.id ?? (isDebitNote(payment) ? ACCOUNT.otherIncome : ACCOUNT.discounts)
}
