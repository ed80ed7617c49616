import type { Charge } from '@/admin/books/charge'
import { parseAmount, roundAmount, sumAmounts, type Amount } from '@/common/format/money'

/** Within a state the tax is CGST and as much SGST; between states it is IGST alone. */
export type Gst = Partial<Record<'cgst' | 'sgst' | 'igst', number>>

/** In percent, of CGST and of SGST each. */
export const GST_RATE = 9

export const NO_GST = { cgst: undefined, sgst: undefined, igst: undefined, taxFollows: undefined }

export const totalGst = ({ cgst, sgst, igst }: Gst) => sumAmounts([cgst, sgst, igst])

/** Not rounded to paise. Six decimals only remove floating-point noise. */
export const percentOf = (value: Amount, percent: Amount) =>
  roundAmount((parseAmount(value) * parseAmount(percent)) / 100, 6)

export const calculateGST = (value: Amount, percent: number) => roundAmount(percentOf(value, percent), 3)

/** What "Calculate GST" gives for an amount without tax. */
export function usualGst(value: Amount): Gst {
  const half = calculateGST(value, GST_RATE)
  return { cgst: half, sgst: half, igst: undefined }
}

export function onGSTChange<Taxed extends Gst>(taxed: Taxed, changed: keyof Gst): Taxed {
  if (changed === 'igst') return { ...taxed, cgst: undefined, sgst: undefined }
  return { ...taxed, cgst: taxed[changed], sgst: taxed[changed], igst: undefined }
}

/** Splits the tax out of an amount that includes it. `rate` is that of CGST. */
export function convertAmountIncludingGST(gross: Amount, rate: number) {
  const base = parseAmount(gross) / (1 + (2 * rate) / 100)
  const half = roundAmount((base * rate) / 100)
  return { amount: roundAmount(base), cgst: half, sgst: half, igst: undefined }
}

/** By the charge's tax rules. Taxes of other names count for nothing. */
export function gstOfCharge(charge: Charge | undefined, value: Amount): Required<Gst> {
  const rules = Object.entries(charge?.tax?.rules ?? {})
  const part = (name: keyof Gst) => percentOf(value, rules.find(([tax]) => tax.toLowerCase() === name)?.[1])
  return { cgst: part('cgst'), sgst: part('sgst'), igst: part('igst') }
}
