import type { Tax } from '@/admin/books/tax'
import { parseAmount } from '@/common/format/money'

/** One charge of a manual bill. Within a state its tax is CGST and as much SGST; between states it is IGST. */
export interface ChargeEntry {
  name: string
  amount?: number
  /** The tax that the parts follow when the amount changes. */
  tax_id?: number
  cgst?: number
  sgst?: number
  igst?: number
}

export function onGstChange(entry: ChargeEntry, tax: Tax | undefined, igst: boolean): ChargeEntry {
  if (!tax) return entry
  // `toFixed` and not `round`, to match the service: a product that lies a hair below a half goes down.
  const half = Number((parseAmount(entry.amount) * (parseAmount(tax.rules?.SGST) / 100)).toFixed(2))
  return igst ? { ...entry, cgst: 0, sgst: 0, igst: 2 * half } : { ...entry, cgst: half, sgst: half, igst: 0 }
}

/** Moves the entry's tax to IGST, or back. */
export function calGST(entry: ChargeEntry, toIgst: boolean): ChargeEntry {
  const { cgst = 0, igst = 0 } = entry
  if (toIgst && cgst > 0) return { ...entry, cgst: 0, sgst: 0, igst: 2 * cgst }
  if (!toIgst && igst > 0) return { ...entry, cgst: igst / 2, sgst: igst / 2, igst: 0 }
  return entry
}

/** The tax that gives an entry's parts. A stored bill keeps only the amounts. */
export const taxBehind = (entry: ChargeEntry, taxes: readonly Tax[]) =>
  taxes.find((tax) => {
    const { cgst, igst } = onGstChange(entry, tax, Boolean(entry.igst))
    return (entry.cgst || entry.igst) && (cgst || igst) === (entry.cgst || entry.igst)
  })
