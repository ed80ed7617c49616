import { readPayment } from '@/admin/books/payment'
import { relabelled } from '@/admin/books/statement'
import { amount, sum } from '@/common/format/money'
import { webAddress } from '@/common/http/address'
import { copy } from '@/common/screen/copy'
import type { Society, UserEntry } from '@/common/society/records'

export type Payer = Partial<Pick<UserEntry, 'name' | 'phone_no' | 'display_unit_no'>> & { address?: string | null }

export interface ReceiptSetting {
  society?: Society
  payer?: Payer
  /** The banks' names by id. */
  bName?: Record<string, string>
}

/** All that a receipt's format is offered. It is a copy, since a format can assign. */
export function receiptRecord(sent: object, { society, payer, bName = {} }: ReceiptSetting = {}) {
  const stored = readPayment(copy(sent))
  const payment = {
    ...stored,
    ...payer,
    amount: amount(stored.amount),
    tax: amount(stored.tax),
    data: { ...stored.data, bills: stored.data?.billdata },
  }
  const { data } = payment
  return {
    payment,
    payments: [payment],
    bName: { ...bName },
    societyDetail: copy(society),
    societyLogo: webAddress(society?.data?.logo),
    printed: {
      kind: relabelled(payment.type),
      withoutTds: sum([payment.amount, -amount(data.TDS)]),
      total: sum([payment.amount, payment.tax]),
      billNumbers: Object.values(data.bills ?? [])
        .flatMap((bill) => bill?.bill_no ?? [])
        .join(', '),
    },
  }
}
