import type { WorkOrder } from '@/vantix/records/workOrder'
import type { Edits, RecordEditor } from '@/vantix/viewer/RecordEditor'
import type { WorkOrderChange } from '../workOrderChanges'

/** What the controllers of the viewer's panels use from the viewer. */
export interface ViewerContext {
  /** The work order with its unsaved edits. */
  readonly wo: WorkOrder
  readonly editor: RecordEditor<WorkOrder>
  updateObject(edits?: Edits<WorkOrder>): Promise<boolean>
  notifyLists(action: WorkOrderChange['action']): void
}
