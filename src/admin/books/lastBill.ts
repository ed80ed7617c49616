import type { Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { Bill } from './bill'

/** An empty object if the unit has no bills. */
export type LastBill = Partial<Bill> & { paid_amount?: Amount }

export async function loadLastBill(unit: string, bill_type?: number): Promise<LastBill> {
  const reply = await DataService.getRequest<LastBill | LastBill[]>(encodedPath`lastBillByFlat/${unit}`, { bill_type })
  return Array.isArray(reply) ? (reply[0] ?? {}) : reply
}
