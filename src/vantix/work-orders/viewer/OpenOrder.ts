import type { WorkOrder } from '@/vantix/records/workOrder'
import type { Edits, RecordEditor } from '@/vantix/viewer/RecordEditor'
import type { WorkOrderChange } from '../news'

/** What the parts of the viewer know of it. */
export interface ViewerContext {
  /** With what is typed and not saved yet. */
  readonly wo: WorkOrder
  readonly editor: RecordEditor<WorkOrder>
  updateObject(edits?: Edits<WorkOrder>): Promise<boolean>
  /** Tells the page's lists of a change. */
  notifyLists(action: WorkOrderChange['action']): void
}
