import type { WorkOrder } from '@/vantix/records/workOrder'
import type { Edits, RecordEditor } from '@/vantix/viewer/RecordEditor'
import type { WorkOrderChange } from '../workOrderChanges'

/** The part of the viewer that the controllers of its panels use. */
export interface ViewerContext {
  /** The work order with its unsaved edits. */
  readonly wo: WorkOrder
  readonly editor: RecordEditor<WorkOrder>
  updateObject(edits?: Edits<WorkOrder>): Promise<boolean>
  notifyListsOfChange(action: WorkOrderChange['action']): void
}
