import { banks } from '@/admin/books/bank'
import type { Payment } from '@/admin/books/payment'
import { salesOf, type UnitSale } from '@/admin/books/unitSales'
import { getYMD } from '@/common/format/calendarDays'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { quietly } from '@/common/http/quietly'
import { rowsOf } from '@/common/http/reply'
import { signedInUser } from '@/common/session/session'
import { ownSociety } from '../bill/loadPaper'
import { firstFile } from '../formatFiles'
import type { Payer, ReceiptSetting } from './receiptRecord'

export interface Receipt {
  format: string
  setting: ReceiptSetting
}

/** The payer is who owned the unit on that day. The buyer may read the receipt too, so it lacks the seller's phone. */
async function payerOf({ flat_no, transaction_date_time }: Payment): Promise<Payer | undefined> {
  const [owner, sales] = await Promise.all([ownerOf(flat_no), salesOf(flat_no)])
  const day = getYMD(transaction_date_time)
  const dateOf = ({ transfer_date }: UnitSale) => getYMD(transfer_date)
  const [seller] = sales
    .filter((sale) => day && dateOf(sale) > day)
    .toSorted((one, other) => (dateOf(one) < dateOf(other) ? -1 : 1))
  return seller ? { ...owner, name: seller.name, phone_no: undefined } : owner
}

/** The search also finds units whose numbers merely contain this one, so the exact match is picked out. */
async function ownerOf(unit: string): Promise<Payer | undefined> {
  const reply = await quietly(DataService.getRequest<unknown>(at`usersByFlat/${unit}`))
  const user = rowsOf<Payer & { flat_no?: string }>(reply).rows.find(({ flat_no = unit }) => flat_no === unit)
  if (!user) return undefined
  const { name, phone_no, display_unit_no, address } = user
  return { name, phone_no, display_unit_no, address }
}

/** Only the format is a must: a receipt can be drawn without the names. */
export async function loadReceipt(payment: Payment, common?: boolean): Promise<Receipt> {
  const [format, society, payer, allBanks = []] = await Promise.all([
    firstFile('payment', common ? undefined : `receipt-${signedInUser().societyId}`, 'receipt'),
    ownSociety(),
    payerOf(payment),
    quietly(banks.load()),
  ])
  return { format, setting: { society, payer, bName: Object.fromEntries(allBanks.map(({ id, name }) => [id, name])) } }
}
