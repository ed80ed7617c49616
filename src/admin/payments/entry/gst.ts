import type { Charge } from '@/admin/books/charge'
import { parseAmount, roundAmount, sumAmounts, type Amount } from '@/common/format/money'

/** Within a state the tax is CGST and as much SGST; between states it is IGST alone. */
export type Gst = Partial<Record<'cgst' | 'sgst' | 'igst', number>>

/** In percent, of CGST and of SGST each. */
export const GST_RATE = 9

export const NO_GST = { cgst: undefined, sgst: undefined, igst: undefined, taxFollowsAmount: undefined }

export const getTotalGst = ({ cgst, sgst, igst }: Gst) => sumAmounts([cgst, sgst, igst])

/** Not rounded to paise. Six decimals only remove floating-point noise. */
export const calculatePercentage = (value: Amount, percent: Amount) =>
  roundAmount((parseAmount(value) * parseAmount(percent)) / 100, 6)

export const calculateGST = (value: Amount, percent: number) => roundAmount(calculatePercentage(value, percent), 3)

/** What "Calculate GST" gives for an amount without tax. */
export function calculateDefaultGst(value: Amount): Gst {
  const half = calculateGST(value, GST_RATE)
  return { cgst: half, sgst: half, igst: undefined }
}

export function onGSTChange<TaxFields extends Gst>(taxFields: TaxFields, changed: keyof Gst): TaxFields {
  if (changed === 'igst') return { ...taxFields, cgst: undefined, sgst: undefined }
  return { ...taxFields, cgst: taxFields[changed], sgst: taxFields[changed], igst: undefined }
}

/** Splits the tax out of an amount that includes it. `rate` is that of CGST. */
export function convertAmountIncludingGST(gross: Amount, rate: number) {
  const base = parseAmount(gross) / (1 + (2 * rate) / 100)
  const half = roundAmount((base * rate) / 100)
  return { amount: roundAmount(base), cgst: half, sgst: half, igst: undefined }
}

/** By the charge's tax rules. Taxes of other names count for nothing. */
export function calculateChargeGst(charge: Charge | undefined, value: Amount): Required<Gst> {
  const rules = Object.entries(charge?.tax?.rules ?? {})
  const calculatePart = (name: keyof Gst) =>
    calculatePercentage(value, rules.find(([tax]) => tax.toLowerCase() === name)?.[1])
  return { cgst: calculatePart('cgst'), sgst: calculatePart('sgst'), igst: calculatePart('igst') }
}
