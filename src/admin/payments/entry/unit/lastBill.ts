import type { Bill } from '@/admin/books/bill'
import type { Amount } from '@/common/format/money'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'

/** Empty for a unit without bills. */
export type LastBill = Partial<Bill> & { paid_amount?: Amount }

/** The bill comes bare, or as a list of one. */
export async function lastBillByFlat(unit: string): Promise<LastBill> {
  const reply = await DataService.getRequest<LastBill | LastBill[]>(at`lastBillByFlat/${unit}`)
  return Array.isArray(reply) ? (reply[0] ?? {}) : reply
}
