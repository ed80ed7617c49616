import { billTotal, currentTotal, linesOf, type ChargeAmounts } from '@/admin/books/bill'
import type { Charge } from '@/admin/books/charge'
import { getPaiseToWords, integerToWord } from '@/common/format/amountInWords'
import { amount, round, sum } from '@/common/format/money'
import { getCustomChargeName, type PreparedBill } from './prepareBill'

const TAXES = {
  CGST: 'CGST',
  SGST: 'SGST',
  IGST: 'IGST',
  service_tax: 'Service Tax',
  SBC: 'SBC',
  KKC: 'KKC',
} satisfies Partial<Record<keyof ChargeAmounts, string>>

function printedLines(bill: PreparedBill, charges: readonly Charge[]) {
  const lines = linesOf(bill).map(({ chargeId, cur }) => {
    const charge = charges.find(({ id }) => Number(id) === chargeId)
    return {
      ...cur,
      name: getCustomChargeName(bill, chargeId) ?? charge?.name ?? `#${chargeId}`,
      sac_code: charge?.sac_code,
      unit: charge?.unit,
      order: amount(charge?.disp_order),
      reading: bill.readings?.[chargeId],
      total: sum([cur.tamt, cur.ttax]),
    }
  })
  return lines.sort((one, other) => one.order - other.order)
}

function inWords(total: number): string {
  const rounded = round(total)
  const words = `Rupees${integerToWord(rounded) || ' Zero'}${getPaiseToWords(rounded)} Only`
  return rounded < 0 ? `${words} (in your favour)` : words
}

/** A bill worked out for any society's charges, so that a format needs to name none. Formats read it as `printed`. */
export function printedFigures(bill: PreparedBill, charges: readonly Charge[]) {
  const lines = printedLines(bill, charges)
  const taxes = Object.entries(TAXES).map(([part, name]) => ({
    name,
    amount: sum(lines.map((line) => line[part as keyof typeof TAXES])),
  }))
  const [current, payable] = [currentTotal(bill), billTotal(bill)]
  const previous = bill.arr_total ?? amount(bill.arears)
  return {
    lines,
    metered: lines.filter(({ reading }) => reading),
    taxes: taxes.filter((tax) => tax.amount),
    current,
    previous,
    /** What the service has added or taken off besides, so that the printed sums always add up. */
    adjusted: sum([payable, -current, -previous]),
    payable,
    inWords: inWords(payable),
  }
}
