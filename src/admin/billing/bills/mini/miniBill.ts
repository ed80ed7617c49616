import { parseAmount, sumAmounts } from '@/common/format/money'
import type { CustomerDetails } from '../manual/customerDetails'

const GST_RATE = 0.18

export interface MiniLine {
  name: string
  amount?: number
}

/** A small bill whose lines the person types in. They are not calculated from a bill plan. */
export interface MiniBill {
  user_id?: number
  data: MiniLine[]
  o_data: CustomerDetails
}

/** The amounts are not rounded, because the service does that. */
export function calMBGST(line: MiniLine, isIgst: boolean) {
  const getTaxPart = (partCount: number) => sumAmounts([(parseAmount(line.amount) * GST_RATE) / partCount])
  return isIgst ? { cgst: 0, sgst: 0, igst: getTaxPart(1) } : { cgst: getTaxPart(2), sgst: getTaxPart(2), igst: 0 }
}

/** The service expects the numbers of a line as text. */
function calcTax(line: MiniLine, isIgst: boolean) {
  const { cgst, sgst, igst } = calMBGST(line, isIgst)
  const tax_arr = { cgst: String(cgst), sgst: String(sgst), igst: String(igst) }
  return {
    name: line.name,
    amount: String(parseAmount(line.amount)),
    tax: String(sumAmounts([cgst, sgst, igst])),
    tax_arr,
  }
}

/** Creates the request body, with totals. It has no blank lines, because they would be printed as empty rows. */
export function calcAmountTax(bill: MiniBill, isIgst: boolean) {
  const data = bill.data.filter((line) => line.name || line.amount).map((line) => calcTax(line, isIgst))
  return {
    ...bill,
    data,
    amount: sumAmounts(data.map((line) => line.amount)),
    tax: sumAmounts(data.map((line) => line.tax)),
  }
}
