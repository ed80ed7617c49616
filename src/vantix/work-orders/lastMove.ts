import { shallowRef } from 'vue'
import type { WorkOrder } from '../records/workOrder'

/** The work order whose status was last moved on this page. Lists that may show it follow this. */
export const lastMove = shallowRef<WorkOrder>()
