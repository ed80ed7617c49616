import { parsePayment } from '@/admin/books/payment'
import { getEntryTypeLabel } from '@/admin/books/statement'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { toWebAddress } from '@/common/http/address'
import { deepCopy } from '@/common/screen/deepCopy'
import type { Society, UserEntry } from '@/common/society/records'

export type Payer = Partial<Pick<UserEntry, 'name' | 'phone_no' | 'display_unit_no'>> & { address?: string | null }

export interface ReceiptContext {
  society?: Society
  payer?: Payer
  /** The banks' names by id. */
  bName?: Record<string, string>
}

/**
 * Creates the data for the HTML template of a receipt. The template can contain code that changes the data, so it gets
 * a copy.
 */
export function createReceiptRecord(storedPayment: object, { society, payer, bName = {} }: ReceiptContext = {}) {
  const parsedPayment = parsePayment(deepCopy(storedPayment))
  const payment = {
    ...parsedPayment,
    ...payer,
    amount: parseAmount(parsedPayment.amount),
    tax: parseAmount(parsedPayment.tax),
    data: { ...parsedPayment.data, bills: parsedPayment.data?.billdata },
  }
  const { data } = payment
  return {
    payment,
    payments: [payment],
    bName: { ...bName },
    societyDetail: deepCopy(society),
    societyLogo: toWebAddress(society?.data?.logo),
    printed: {
      kind: getEntryTypeLabel(payment.type),
      withoutTds: sumAmounts([payment.amount, -parseAmount(data.TDS)]),
      total: sumAmounts([payment.amount, payment.tax]),
      billNumbers: Object.values(data.bills ?? [])
        .flatMap((bill) => bill?.bill_no ?? [])
        .join(', '),
    },
  }
}
