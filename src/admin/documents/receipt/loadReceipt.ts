import { banks } from '@/admin/books/bank'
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

/** The search also finds units whose numbers merely contain this one, so the exact match is picked out. */
async function payerOf(unit: string): Promise<Payer | undefined> {
  const reply = await quietly(DataService.getRequest<unknown>(at`usersByFlat/${unit}`))
  const user = rowsOf<Payer & { flat_no?: string }>(reply).rows.find(({ flat_no = unit }) => flat_no === unit)
  if (!user) return undefined
  const { name, phone_no, display_unit_no, address } = user
  return { name, phone_no, display_unit_no, address }
}

/** Only the format is a must: a receipt can be drawn without the names. */
export async function loadReceipt(unit: string, common?: boolean): Promise<Receipt> {
  const [format, society, payer, allBanks = []] = await Promise.all([
    firstFile('payment', common ? undefined : `receipt-${signedInUser().societyId}`, 'receipt'),
    ownSociety(),
    payerOf(unit),
    quietly(banks.load()),
  ])
  return { format, setting: { society, payer, bName: Object.fromEntries(allBanks.map(({ id, name }) => [id, name])) } }
}
