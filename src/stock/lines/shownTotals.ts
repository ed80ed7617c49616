import { formatMoney } from '@/common/format/money'
import { LANG } from '@/common/language/texts'

const TOTALS = [
  ['Total Item', LANG.TOTAL_ITEM, String],
  ['Total Quantity', LANG.TOTAL_QUANTITY, String],
  ['Total Price', LANG.TOTAL_PRICE, formatMoney],
  ['Total Tax', LANG.TOTAL_TAX, formatMoney],
  ['Total Value', LANG.TOTAL_VALUE, formatMoney],
  ['Total Amount', LANG.TOTAL_AMOUNT, (value: number | string) => formatMoney(value, { symbol: '₹' })],
] as const

export type Totals = Partial<Record<(typeof TOTALS)[number][0], number | string>>

/** Those that a document has, as they are shown. */
export const getTotalFacts = (totals: Totals) =>
  TOTALS.flatMap(([key, label, show]) => (totals[key] == null ? [] : { label, text: show(totals[key]) }))
