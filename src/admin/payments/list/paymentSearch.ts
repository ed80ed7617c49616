import { parsePayment } from '@/admin/books/payment'
import { getCurrYMDR } from '@/common/format/billingMonths'
import { formatDate, today } from '@/common/format/dates'
import type { Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { Search } from '@/common/ui/search/searchKinds'
import { createPeriodQuery, parseRowsInReply, type PaymentRow } from '../paymentRow'

export const ITEMS_PER_PAGE = 20

const DAY_MS = 86_400_000

export interface PaymentFilters {
  billTypeId?: number
  searchByDrCr: '' | 'DEBIT' | 'CREDIT'
}

/** `kind`: "Flat", "Date", "Cheque", "ChequeBounce", "Month" (this month) or "Days" (the last 7, 30 or 90 days). */
export type PaymentSearch = Search & PaymentFilters

/** A search for cheques has no filter for debit and credit notes, because it never finds such notes. */
export const getAvailableFilters = (kind = '') => ({
  hasPlanFilter: kind !== 'Month',
  hasDebitCreditFilter: !['Month', 'Cheque', 'ChequeBounce'].includes(kind),
})

function createQuery({ kind, values: [firstValue, secondValue] }: PaymentSearch): Query {
  if (kind === 'Flat') return { flat_no_x: firstValue }
  if (kind === 'Cheque') return { mode: 'Cheque', flat_no_x: firstValue }
  if (kind === 'Days')
    return { from_date: formatDate(Date.now() - Number(firstValue) * DAY_MS, 'YYYY-M-D'), to_date: today() }
  return createPeriodQuery(firstValue, secondValue)
}

const parseBouncedCheque = (sentRow: PaymentRow) => ({ ...parsePayment(sentRow), id: sentRow.payment_id ?? sentRow.id })

/** If `per_page` is larger than usual, the person has pressed "Show all". The request then asks for all rows. */
export async function loadPaymentPage(search: PaymentSearch, page_no: number, per_page: number): Promise<unknown> {
  const { kind, billTypeId, searchByDrCr } = search
  if (kind === 'Month') {
    return parseRowsInReply(await DataService.getPMTRequest(`paymentsByDate/${getCurrYMDR()}`), parsePayment, true)
  }
  const [showsAll, showsBouncedCheques] = [per_page > ITEMS_PER_PAGE, kind === 'ChequeBounce']
  const reply = await DataService.getPMTRequest(
    DataService.societyPath(showsBouncedCheques ? 'getbounces' : 'getpayments'),
    {
      ...createQuery(search),
      per_page,
      page_no,
      ...(getAvailableFilters(kind).hasDebitCreditFilter && { mode: searchByDrCr || undefined }),
      bill_type: billTypeId,
      get_all: showsAll ? 1 : undefined,
    },
  )
  return parseRowsInReply(reply, showsBouncedCheques ? parseBouncedCheque : parsePayment, showsAll)
}
