import type { Asset } from '../records/asset'
import type { WorkOrder } from '../records/workOrder'

export interface WorkOrderChange {
  /**
   * "moved" means that the status, category or asset has changed. The number of work orders per status is then
   * outdated, and the work order may no longer match the filter of a list.
   */
  action: 'added' | 'edited' | 'moved' | 'deleted'
  wo: WorkOrder
  asset?: Asset | null
}

const listeners = new Set<(change: WorkOrderChange) => unknown>()

/** Only reports changes that were made on this page, not those of colleagues. */
export function onWorkOrderChange(listener: (change: WorkOrderChange) => unknown): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** Call this after the service has accepted the change. */
export const notifyWorkOrderListeners = (change: WorkOrderChange) => listeners.forEach((listener) => listener(change))
