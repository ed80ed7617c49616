import type { Asset } from '../records/asset'
import type { WorkOrder } from '../records/workOrder'

export interface WorkOrderChange {
  /** "moved": to another status, category or asset, so that counts change and it may no longer answer a search. */
  action: 'added' | 'edited' | 'moved' | 'deleted'
  wo: WorkOrder
  asset?: Asset | null
}

const listeners = new Set<(change: WorkOrderChange) => unknown>()

/** Tells a list or a count of each change to a work order on this page, until the returned function is called. */
export function onWorkOrderChange(listener: (change: WorkOrderChange) => unknown): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** Once the service has accepted the change. */
export const notifyWorkOrderListeners = (change: WorkOrderChange) => listeners.forEach((listener) => listener(change))
