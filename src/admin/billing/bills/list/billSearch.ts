import { parseBill } from '@/admin/books/bill'
import { withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { queryString } from '@/common/ui/search/queryString'
import type { Search } from '@/common/ui/search/searchKinds'

export const ITEMS_PER_PAGE = 20

/** Not a real page number. It stands for all bills of the month in one request. */
const ALL_PAGES = -1

export interface BillFilters {
  billTypeId?: number
  /** 1: only bills with an e-invoice; 0: only those without; -1: all. */
  irn: number
  isLastBill: boolean
}

/** A search by unit (`kind` is "Flat"), by month and maybe tower ("YearMonth"), or by period ("Date"). */
export type BillSearch = Search & BillFilters

function createPathWithoutFilters({ kind, values, isLastBill }: BillSearch, page: number): string {
  const { query } = queryString(kind, values)
  const paging = `/${page}/${ITEMS_PER_PAGE}`
  if (kind === 'Date') return withQuery('getBillsByDate', { from_date: values[0], to_date: values[1] })
  if (kind === 'Flat') return `getBillsByFlat${query}`
  if (values[1]) return `getBillsByTower${query}${paging}`
  return `getBillsByBillingMonth${query}/NULL/id/NULL/${Number(isLastBill)}${page === ALL_PAGES ? '' : paging}`
}

export const createSearchPath = (search: BillSearch, page: number) =>
  withQuery(createPathWithoutFilters(search, page), {
    bill_type: search.billTypeId,
    irn: search.irn === -1 ? undefined : search.irn,
  })

/**
 * The service sends lists of bills in several forms, or an empty object if there are no bills. This function returns
 * all of them in the same form. A refusal is returned unchanged.
 */
export async function loadBills(path: string): Promise<unknown> {
  const reply = await DataService.getRequest<object>(path)
  if (!containsList(reply) && Object.keys(reply).length) return reply
  const { rows, count } = parseListReply<object>(reply)
  return { data: rows.map(parseBill), totalCount: count ?? rows.length }
}

/** In a search by month only, "Show all" (a larger `size`) loads all bills of the month in one request. */
export function loadBillPage(search: BillSearch, page: number, size: number): Promise<unknown> {
  return loadBills(createSearchPath(search, size > ITEMS_PER_PAGE && !search.values[1] ? ALL_PAGES : page))
}
