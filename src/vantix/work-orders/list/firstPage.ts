// Don't import Vue here, because the technician app requests its list while Vue is still loading.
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

/**
 * Requests the signed-in user's work orders before the list component exists. The first list that loads takes this
 * reply, whatever its filter is. So use this only if that list shows the user's own work orders.
 */
export function prefetchOwnWorkOrders(): void {
  prefetchedReply = takePrefetchedOrRequestPage({ ...DEFAULT_FILTER, isSelf: true, breakdown: false }, 1)
  // The list shows the error when it takes the reply. Until then the browser must not report an unhandled rejection.
  prefetchedReply.catch(() => {})
}

export function takePrefetchedOrRequestPage(search: ListSearch, page: number) {
  const reply = prefetchedReply ?? WorkOrderService.getWoByFilter(toListQuery(search, page))
  prefetchedReply = undefined
  return reply
}
