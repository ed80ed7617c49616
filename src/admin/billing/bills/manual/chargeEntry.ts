import type { Tax } from '@/admin/books/tax'
import { parseAmount } from '@/common/format/money'

/**
 * One charge of a manual bill. For a customer in the society's own state, the tax consists of CGST and an equal SGST.
 * For other customers, it is IGST.
 */
export interface ChargeEntry {
  name: string
  amount?: number
  /** The tax from which `cgst`, `sgst` and `igst` are calculated when the amount changes. */
  tax_id?: number
  cgst?: number
  sgst?: number
  igst?: number
}

export function onGstChange(entry: ChargeEntry, tax: Tax | undefined, isIgst: boolean): ChargeEntry {
  if (!tax) return entry
  // `toFixed` matches the service: 9 % of 100.5 (9.045) becomes 9.04. `roundAmount` would return 9.05.
  const halfTax = Number((parseAmount(entry.amount) * (parseAmount(tax.rules?.SGST) / 100)).toFixed(2))
  return isIgst
    ? { ...entry, cgst: 0, sgst: 0, igst: 2 * halfTax }
    : { ...entry, cgst: halfTax, sgst: halfTax, igst: 0 }
}

/** Converts the entry's CGST and SGST to IGST, or back. */
export function calGST(entry: ChargeEntry, toIgst: boolean): ChargeEntry {
  const { cgst = 0, igst = 0 } = entry
  if (toIgst && cgst > 0) return { ...entry, cgst: 0, sgst: 0, igst: 2 * cgst }
  if (!toIgst && igst > 0) return { ...entry, cgst: igst / 2, sgst: igst / 2, igst: 0 }
  return entry
}

/** A stored bill contains only tax amounts. This finds the tax from which the service calculated them. */
export const findMatchingTax = (entry: ChargeEntry, taxes: readonly Tax[]) =>
  taxes.find((tax) => {
    const { cgst, igst } = onGstChange(entry, tax, Boolean(entry.igst))
    return (entry.cgst || entry.igst) && (cgst || igst) === (entry.cgst || entry.igst)
  })
