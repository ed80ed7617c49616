import { parseBill } from '@/admin/books/bill'
import { withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { queryString } from '@/common/ui/search/queryString'
import type { Search } from '@/common/ui/search/searchKinds'

export const ITEMS_PER_PAGE = 20

/** The page number that asks for the whole month at once. */
const UNPAGED = -1

export interface BillFilters {
  billTypeId?: number
  /** 1: only bills with an e-invoice; 0: only those without; -1: all. */
  irn: number
  isLastBill: boolean
}

/** By "Flat", by "YearMonth" with or without a tower, or by "Date". */
export type BillSearch = Search & BillFilters

function baseOf({ kind, values, isLastBill }: BillSearch, page: number): string {
  const { query } = queryString(kind, values)
  const paging = `/${page}/${ITEMS_PER_PAGE}`
  if (kind === 'Date') return withQuery('getBillsByDate', { from_date: values[0], to_date: values[1] })
  if (kind === 'Flat') return `getBillsByFlat${query}`
  if (values[1]) return `getBillsByTower${query}${paging}`
  return `getBillsByBillingMonth${query}/NULL/id/NULL/${Number(isLastBill)}${page === UNPAGED ? '' : paging}`
}

export const searchPath = (search: BillSearch, page: number) =>
  withQuery(baseOf(search, page), { bill_type: search.billTypeId, irn: search.irn === -1 ? undefined : search.irn })

/** The bills of a path as one kind of list. No bills may come as an empty record; a refusal is passed on. */
export async function getBills(path: string): Promise<unknown> {
  const reply = await DataService.getRequest<object>(path)
  if (!containsList(reply) && Object.keys(reply).length) return reply
  const { rows, count } = parseListReply<object>(reply)
  return { data: rows.map(parseBill), totalCount: count ?? rows.length }
}

/** "Show all" asks for a larger page than the usual one, which only a search of the whole month can give. */
export function billPage(search: BillSearch, page: number, size: number): Promise<unknown> {
  return getBills(searchPath(search, size > ITEMS_PER_PAGE && !search.values[1] ? UNPAGED : page))
}
