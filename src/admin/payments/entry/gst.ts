import type { Charge } from '@/admin/books/charge'
import { parseAmount, roundAmount, sumAmounts, type Amount } from '@/common/format/money'

/** Within a state, the tax consists of CGST and the same amount of SGST. Between states, it is only IGST. */
export type Gst = Partial<Record<'cgst' | 'sgst' | 'igst', number>>

/** The percentage of CGST, which is also the percentage of SGST. */
export const GST_RATE = 9

export const NO_GST = { cgst: undefined, sgst: undefined, igst: undefined, taxFollowsAmount: undefined }

export const getTotalGst = ({ cgst, sgst, igst }: Gst) => sumAmounts([cgst, sgst, igst])

/** Rounds only to remove floating-point errors. The result can have more than the two decimals of a money amount. */
export const calculatePercentage = (value: Amount, percent: Amount) =>
  roundAmount((parseAmount(value) * parseAmount(percent)) / 100, 6)

export const calculateGST = (value: Amount, percent: number) => roundAmount(calculatePercentage(value, percent), 3)

/** The tax that the button "Calculate GST" adds. `value` is the amount before tax. */
export function calculateDefaultGst(value: Amount): Gst {
  const half = calculateGST(value, GST_RATE)
  return { cgst: half, sgst: half, igst: undefined }
}

export function onGSTChange<TaxFields extends Gst>(taxFields: TaxFields, changed: keyof Gst): TaxFields {
  if (changed === 'igst') return { ...taxFields, cgst: undefined, sgst: undefined }
  return { ...taxFields, cgst: taxFields[changed], sgst: taxFields[changed], igst: undefined }
}

/** Separates the tax from an amount that includes it. `rate` is the percentage of CGST. SGST has the same rate. */
export function convertAmountIncludingGST(gross: Amount, rate: number) {
  const base = parseAmount(gross) / (1 + (2 * rate) / 100)
  const half = roundAmount((base * rate) / 100)
  return { amount: roundAmount(base), cgst: half, sgst: half, igst: undefined }
}

/** The tax according to the charge's rules. Taxes other than CGST, SGST and IGST are ignored. */
export function calculateChargeGst(charge: Charge | undefined, value: Amount): Required<Gst> {
  const rules = Object.entries(charge?.tax?.rules ?? {})
  const calculatePart = (name: keyof Gst) =>
    calculatePercentage(value, rules.find(([tax]) => tax.toLowerCase() === name)?.[1])
  return { cgst: calculatePart('cgst'), sgst: calculatePart('sgst'), igst: calculatePart('igst') }
}
