// No framework here: the technician's page asks for its list while that is still on its way.
import { WorkOrderService, type ListQuery, type WorkOrderFilter } from '@/vantix/api/WorkOrderService'

export const DEFAULT_FILTER = { Status: 'OPEN', seq_str: '', flag_delay: false, category_uuid: '' }

export type ListSearch = WorkOrderFilter & { breakdown: boolean }

const toListQuery = ({ breakdown, ...filter }: ListSearch, page_no: number): ListQuery => ({
  breakdown1: breakdown,
  breakdown2: breakdown,
  page_no,
  ...filter,
})

let prefetchedReply: ReturnType<typeof WorkOrderService.getWoByFilter> | undefined

/** Only for a page whose one list starts as the user's own work orders: that list takes the reply over. */
export function prefetchOwnWorkOrders(): void {
  prefetchedReply = takePrefetchedOrRequestPage({ ...DEFAULT_FILTER, isSelf: true, breakdown: false }, 1)
  // The list reports a failure when it takes the reply over; until then it must not count as unhandled.
  prefetchedReply.catch(() => {})
}

export function takePrefetchedOrRequestPage(search: ListSearch, page: number) {
  const reply = prefetchedReply ?? WorkOrderService.getWoByFilter(toListQuery(search, page))
  prefetchedReply = undefined
  return reply
}
