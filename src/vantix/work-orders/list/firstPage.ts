// No framework here: the technician's page asks for its list while that is still on its way.
import { WorkOrderService, type ListQuery, type WorkOrderFilter } from '@/vantix/api/WorkOrderService'

export const FIRST_FILTER = { Status: 'OPEN', seq_str: '', flag_delay: false, category_uuid: '' }

export type ListSearch = WorkOrderFilter & { breakdown: boolean }

const queryOf = ({ breakdown, ...filter }: ListSearch, page_no: number): ListQuery => ({
  breakdown1: breakdown,
  breakdown2: breakdown,
  page_no,
  ...filter,
})

let early: ReturnType<typeof WorkOrderService.getWoByFilter> | undefined

/** Only for a page whose one list starts as the user's own work orders: that list takes the reply over. */
export function prefetchOwnWorkOrders(): void {
  early = getPage({ ...FIRST_FILTER, isSelf: true, breakdown: false }, 1)
  // The list reports a failure when it takes the reply over; until then it must not count as unhandled.
  early.catch(() => {})
}

export function getPage(search: ListSearch, page: number) {
  const reply = early ?? WorkOrderService.getWoByFilter(queryOf(search, page))
  early = undefined
  return reply
}
