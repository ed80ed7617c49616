import { parseAmount, sumAmounts } from '@/common/format/money'
import type { UnitDetails } from '../manual/unitDetails'

const GST_RATE = 0.18

export interface MiniLine {
  name: string
  amount?: number
}

/** A small bill of free lines. It needs no plan and no cycle. */
export interface MiniBill {
  user_id?: number
  data: MiniLine[]
  o_data: UnitDetails
}

/** Not rounded to paise: the service does that. */
export function calMBGST(line: MiniLine, isIgst: boolean) {
  const share = (parts: number) => sumAmounts([(parseAmount(line.amount) * GST_RATE) / parts])
  return isIgst ? { cgst: 0, sgst: 0, igst: share(1) } : { cgst: share(2), sgst: share(2), igst: 0 }
}

/** The service takes a line's figures as texts. */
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

/** The bill as it is sent, with its totals. A line that was left blank would be printed as an empty row. */
export function calcAmountTax(bill: MiniBill, isIgst: boolean) {
  const data = bill.data.filter((line) => line.name || line.amount).map((line) => calcTax(line, isIgst))
  return {
    ...bill,
    data,
    amount: sumAmounts(data.map((line) => line.amount)),
    tax: sumAmounts(data.map((line) => line.tax)),
  }
}
