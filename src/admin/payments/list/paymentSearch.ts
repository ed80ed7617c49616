import { parsePayment } from '@/admin/books/payment'
import { getCurrYMDR } from '@/common/format/billingMonths'
import { formatDate, today } from '@/common/format/dates'
import type { Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { Search } from '@/common/ui/search/searchKinds'
import { wholeDays, withRowsRead, type PaymentRow } from '../paymentRow'

export const ITEMS_PER_PAGE = 20

const DAY = 86_400_000

export interface PaymentFilters {
  billTypeId?: number
  searchByDrCr: '' | 'DEBIT' | 'CREDIT'
}

/** By "Flat", "Date", "Cheque" or "ChequeBounce"; the last "Days"; or this "Month". */
export type PaymentSearch = Search & PaymentFilters

/** Which filters a kind of search offers. Cheque searches find no notes, and the month's list takes no filter. */
export const filtersOf = (kind = '') => ({
  plan: kind !== 'Month',
  notes: !['Month', 'Cheque', 'ChequeBounce'].includes(kind),
})

function queryOf({ kind, values: [first, second] }: PaymentSearch): Query {
  if (kind === 'Flat') return { flat_no_x: first }
  if (kind === 'Cheque') return { mode: 'Cheque', flat_no_x: first }
  if (kind === 'Days') return { from_date: formatDate(Date.now() - Number(first) * DAY, 'YYYY-M-D'), to_date: today() }
  return wholeDays(first, second)
}

const readBounce = (sent: PaymentRow) => ({ ...parsePayment(sent), id: sent.payment_id ?? sent.id })

/** "Show all" asks for a larger page than the usual one. */
export async function paymentPage(search: PaymentSearch, page_no: number, per_page: number): Promise<unknown> {
  const { kind, billTypeId, searchByDrCr } = search
  if (kind === 'Month') {
    return withRowsRead(await DataService.getPMTRequest(`paymentsByDate/${getCurrYMDR()}`), parsePayment, true)
  }
  const [isAll, isOfBounces] = [per_page > ITEMS_PER_PAGE, kind === 'ChequeBounce']
  const reply = await DataService.getPMTRequest(DataService.societyPath(isOfBounces ? 'getbounces' : 'getpayments'), {
    ...queryOf(search),
    per_page,
    page_no,
    ...(filtersOf(kind).notes && { mode: searchByDrCr || undefined }),
    bill_type: billTypeId,
    get_all: isAll ? 1 : undefined,
  })
  return withRowsRead(reply, isOfBounces ? readBounce : parsePayment, isAll)
}
