// Calculates the tax in a bill's summary. The opening tax is from earlier bills, and negative if tax was paid in
// advance.
import { stringToFloat } from '@/common/format/numbers'

type Amount = number | string

export interface TaxSummary {
  opn: number
  cur: number
  /** The advance tax that remains. */
  balance: number
  /** The part of the current tax that was paid in advance. A negative number is unpaid tax from earlier bills. */
  adjusted: number
}

interface BillTypeSummary {
  pbal?: { ttax: Amount }
  cur?: { ttax: Amount }
}

export function getFinalTaxInSummary(opn_ttax: Amount, cur_tax: Amount, getFinalTax: true | 1): number
export function getFinalTaxInSummary(opn_ttax: Amount, cur_tax: Amount, getFinalTax?: false | 0): TaxSummary
export function getFinalTaxInSummary(opn_ttax: Amount, cur_tax: Amount, getFinalTax?: boolean | number) {
  const [opn, cur] = [stringToFloat(opn_ttax), stringToFloat(cur_tax)]
  const tax = Math.max(0, opn + cur)
  return getFinalTax ? tax : { opn, cur, balance: Math.max(0, -(opn + cur)), adjusted: Math.min(cur, 0 - opn) }
}

export const getFinalTotalSummary = (opn_ttax: Amount, cur_tax: Amount, grs_total: Amount) =>
  stringToFloat(grs_total) - stringToFloat(cur_tax) + getFinalTaxInSummary(opn_ttax, cur_tax, true)

export const getSummaryTaxAmt = (opn_ttax: Amount, cur_tax: Amount, type: string) =>
  type === 'balance' || type === 'adjusted' ? getFinalTaxInSummary(opn_ttax, cur_tax)[type] : 0

/**
 * Adds up the adjusted tax of all plans in a bill. The bill also has other members, but only plans have a previous
 * balance (`pbal`) and current charges (`cur`).
 */
export function getBillSummaryAdjustedTax(bill: object): number {
  return Object.values(bill).reduce((sum: number, member: BillTypeSummary | null) => {
    return member?.pbal && member.cur ? sum + getFinalTaxInSummary(member.pbal.ttax, member.cur.ttax).adjusted : sum
  }, 0)
}
