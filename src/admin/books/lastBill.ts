import type { Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { Bill } from './bill'

/** Empty for a unit without bills. */
export type LastBill = Partial<Bill> & { paid_amount?: Amount }

/** The bill comes bare, or as a list of one. */
export async function lastBillByFlat(unit: string, bill_type?: number): Promise<LastBill> {
  const reply = await DataService.getRequest<LastBill | LastBill[]>(encodedPath`lastBillByFlat/${unit}`, { bill_type })
  return Array.isArray(reply) ? (reply[0] ?? {}) : reply
}
