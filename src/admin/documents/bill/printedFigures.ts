import { getBillTotal, getCurrentTotal, getBillLines, type ChargeAmounts } from '@/admin/books/bill'
import type { Charge } from '@/admin/books/charge'
import { getPaiseToWords, integerToWord } from '@/common/format/amountInWords'
import { parseAmount, roundAmount, sumAmounts } from '@/common/format/money'
import { getCustomChargeName, type PreparedBill } from './prepareBill'

const TAX_NAMES = {
  CGST: 'CGST',
  SGST: 'SGST',
  IGST: 'IGST',
  service_tax: 'Service Tax',
  SBC: 'SBC',
  KKC: 'KKC',
} satisfies Partial<Record<keyof ChargeAmounts, string>>

function createPrintedLines(bill: PreparedBill, charges: readonly Charge[]) {
  const lines = getBillLines(bill).map(({ chargeId, cur }) => {
    const charge = charges.find(({ id }) => Number(id) === chargeId)
    return {
      ...cur,
      name: getCustomChargeName(bill, chargeId) ?? charge?.name ?? `#${chargeId}`,
      sac_code: charge?.sac_code,
      unit: charge?.unit,
      order: parseAmount(charge?.disp_order),
      reading: bill.readings?.[chargeId],
      total: sumAmounts([cur.tamt, cur.ttax]),
    }
  })
  return lines.sort((one, other) => one.order - other.order)
}

function formatAmountInWords(total: number): string {
  const rounded = roundAmount(total)
  const words = `Rupees${integerToWord(rounded) || ' Zero'}${getPaiseToWords(rounded)} Only`
  return rounded < 0 ? `${words} (in your favour)` : words
}

/**
 * The HTML of a bill format can show these values, for example `{{printed.payable}}`. Unlike charge ids, their names
 * are the same for every society.
 */
export function createPrintedFigures(bill: PreparedBill, charges: readonly Charge[]) {
  const lines = createPrintedLines(bill, charges)
  const taxes = Object.entries(TAX_NAMES).map(([part, name]) => ({
    name,
    amount: sumAmounts(lines.map((line) => line[part as keyof typeof TAX_NAMES])),
  }))
  const [current, payable] = [getCurrentTotal(bill), getBillTotal(bill)]
  const previous = bill.arr_total ?? parseAmount(bill.arears)
  return {
    lines,
    metered: lines.filter(({ reading }) => reading),
    taxes: taxes.filter((tax) => tax.amount),
    current,
    previous,
    /** The payable amount minus `current` and `previous`. It is printed, so that the sums always add up. */
    adjusted: sumAmounts([payable, -current, -previous]),
    payable,
    inWords: formatAmountInWords(payable),
  }
}
