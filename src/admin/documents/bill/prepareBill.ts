import { getBillLines, parseBill, type Bill, type BillServices, type Breakdown } from '@/admin/books/bill'
import { parseJsonObject, parseJsonList } from '@/common/format/parseJson'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { globalCons } from '@/common/society/globalCons'

/** A bill with additional fields for bill formats (the HTML with which bills are printed). */
export interface PreparedBill extends Bill {
  /** The name of the customer. */
  name?: string
  bill?: (Breakdown & { flagGST: boolean }) | null
  arr_amt?: number
  arr_tax?: number
  arr_total?: number
  /** The payments in the period of the bill, without debit and credit notes. */
  payments?: BillServices['payments']
}

/** Returns true if the bill contains IGST, the Indian tax on sales between states. */
export const getGSTFlag = (bill?: Breakdown | null) => getBillLines({ bill }).some(({ cur }) => parseAmount(cur.IGST))

/** The payments in the bill's period, together with the debit and credit notes. */
const getPayments = ({ services_data }: Bill) => parseJsonList(services_data?.payments)

/** Adds a missing customer name. Names from the list of units end with the occupancy ("[Occ: …]"), which is removed. */
function getCustomerNameFields({ user_id, name, bill_data }: Omit<PreparedBill, 'bill'>) {
  const listedName = globalCons.allUsersById?.[user_id]?.name.replace(/ ?\[Occ: \w+\]$/, '')
  const customerName = bill_data?.user?.name || name || listedName
  return customerName
    ? { name: name || customerName, bill_data: { ...bill_data, user: { ...bill_data?.user, name: customerName } } }
    : {}
}

/**
 * Copies a bill or a preview, and adds the fields of `PreparedBill`. The JSON fields can be texts or already parsed.
 */
export function prepareBillForFormat(storedBill: object): PreparedBill {
  const { bill: storedBreakdown, ...record } = parseBill(storedBill)
  const breakdown = parseJsonObject<Breakdown>(storedBreakdown)
  return {
    ...record,
    ...getCustomerNameFields(record),
    amount: parseAmount(record.amount),
    arears: parseAmount(record.arears),
    ...(breakdown && getCurrentAndArrearsFields(breakdown)),
    ...(record.services_data && {
      payments: getPayments(record).filter(({ mode }) => mode !== 'CREDIT' && mode !== 'DEBIT'),
    }),
  }
}

function getCurrentAndArrearsFields(breakdown: Breakdown) {
  const { cur_amt, cur_tax, arr_amt, arr_tax } = breakdown
  return {
    bill: {
      ...breakdown,
      cur_amt: parseAmount(cur_amt),
      cur_tax: parseAmount(cur_tax),
      flagGST: getGSTFlag(breakdown),
    },
    arr_amt: parseAmount(arr_amt),
    arr_tax: parseAmount(arr_tax),
    arr_total: sumAmounts([arr_amt, arr_tax]),
  }
}

/** The sums that bill formats show in addition to the fields of the bill. */
export function getBillSums(bill: Bill) {
  const payments = getPayments(bill)
  const sumTax = (part: 'SGST' | 'CGST' | 'IGST') => sumAmounts(getBillLines(bill).map(({ cur }) => cur[part]))
  return {
    totalUnitConsumed: sumAmounts(Object.values(bill.readings ?? {}).map((reading) => reading?.totalUnit)),
    totalPmtAmt: sumAmounts(payments.map((payment) => payment.amount)),
    pmtAmt: sumAmounts(payments.map((payment) => parseAmount(payment.amount) * (payment.p_type === 'CR' ? 1 : -1))),
    declinedChequeDetails: parseJsonList(bill.services_data?.bounces),
    taxObj: { SGST: sumTax('SGST'), CGST: sumTax('CGST'), IGST: sumTax('IGST') },
  }
}

/** Returns the name that a charge has only in this manual bill, or null if it has no such name. */
export const getCustomChargeName = (bill: Bill, chargeId: number | string) =>
  parseJsonList(bill.services_data?.addon)[0]?.chNameMAP?.[chargeId] || null
