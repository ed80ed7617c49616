import { banks } from '@/admin/books/bank'
import type { Payment } from '@/admin/books/payment'
import { loadUnitSales, type UnitSale } from '@/admin/books/unitSales'
import { getYMD } from '@/common/format/calendarDays'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { parseListReply } from '@/common/http/reply'
import { getSignedInUser } from '@/common/session/session'
import { loadOwnSociety } from '../bill/loadBillFormatAndContext'
import { loadFirstExistingFormat } from '../formatFiles'
import type { Payer, ReceiptContext } from './receiptRecord'

export interface ReceiptFormatAndContext {
  format: string
  /** The context contains the payer, who may be a former owner if the unit was sold after the payment. */
  getContext: (payment: Payment) => ReceiptContext
}

/**
 * Returns the owner on the day of the payment. If the unit was sold after that day, this is the seller, whose name is
 * in the record of the sale. The phone number is then left out, because it belongs to a later owner.
 */
function findPayer(
  { transaction_date_time }: Payment,
  owner: Payer | undefined,
  unitSales: UnitSale[],
): Payer | undefined {
  const day = getYMD(transaction_date_time)
  const getSaleDate = ({ transfer_date }: UnitSale) => getYMD(transfer_date)
  const [nextSale] = unitSales
    .filter((sale) => day && getSaleDate(sale) > day)
    .toSorted((one, other) => (getSaleDate(one) < getSaleDate(other) ? -1 : 1))
  return nextSale ? { ...owner, name: nextSale.name, phone_no: undefined } : owner
}

/** The search also finds units whose numbers only contain `unit`, so the exact match is selected here. */
async function loadOwner(unit: string): Promise<Payer | undefined> {
  const reply = await ignoreFailure(DataService.getRequest<unknown>(encodedPath`usersByFlat/${unit}`))
  const user = parseListReply<Payer & { flat_no?: string }>(reply).rows.find(({ flat_no = unit }) => flat_no === unit)
  if (!user) return undefined
  const { name, phone_no, display_unit_no, address } = user
  return { name, phone_no, display_unit_no, address }
}

/** Throws only if the receipt format can't be loaded. A receipt can be shown without the names of payer and bank. */
export async function loadReceiptFormatAndContext(
  unit: string,
  usesCommonFormat?: boolean,
): Promise<ReceiptFormatAndContext> {
  const [format, society, owner, unitSales, allBanks = []] = await Promise.all([
    loadFirstExistingFormat(
      'payment',
      usesCommonFormat ? undefined : `receipt-${getSignedInUser().societyId}`,
      'receipt',
    ),
    loadOwnSociety(),
    loadOwner(unit),
    loadUnitSales(unit),
    ignoreFailure(banks.load()),
  ])
  const bName = Object.fromEntries(allBanks.map(({ id, name }) => [id, name]))
  return { format, getContext: (payment) => ({ society, payer: findPayer(payment, owner, unitSales), bName }) }
}
