import type { Asset } from '../records/asset'
import type { WorkOrder } from '../records/workOrder'

export interface WorkOrderChange {
  /**
   * "moved": the status, category or asset has changed. So the counts are outdated, and the work order may no longer
   * match a list's filter.
   */
  action: 'added' | 'edited' | 'moved' | 'deleted'
  wo: WorkOrder
  asset?: Asset | null
}

const listeners = new Set<(change: WorkOrderChange) => unknown>()

/** Calls the listener after each change of a work order on this page. Call the returned function to stop it. */
export function onWorkOrderChange(listener: (change: WorkOrderChange) => unknown): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** Call this after the service has accepted the change. */
export const notifyWorkOrderListeners = (change: WorkOrderChange) => listeners.forEach((listener) => listener(change))
