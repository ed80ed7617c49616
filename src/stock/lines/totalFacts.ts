import { formatMoney } from '@/common/format/money'
import { LANG } from '@/common/language/texts'

const TOTAL_FORMATS = [
  ['Total Item', LANG.TOTAL_ITEM, String],
  ['Total Quantity', LANG.TOTAL_QUANTITY, String],
  ['Total Price', LANG.TOTAL_PRICE, formatMoney],
  ['Total Tax', LANG.TOTAL_TAX, formatMoney],
  ['Total Value', LANG.TOTAL_VALUE, formatMoney],
  ['Total Amount', LANG.TOTAL_AMOUNT, (value: number | string) => formatMoney(value, { symbol: '₹' })],
] as const

export type Totals = Partial<Record<(typeof TOTAL_FORMATS)[number][0], number | string>>

export const getTotalFacts = (totals: Totals) =>
  TOTAL_FORMATS.flatMap(([key, label, format]) => (totals[key] == null ? [] : { label, text: format(totals[key]) }))
