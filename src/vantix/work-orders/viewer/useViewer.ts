import { inject, type InjectionKey } from 'vue'
import type { WorkOrderViewController } from '../WorkOrderViewController'

export const VIEWER: InjectionKey<WorkOrderViewController> = Symbol()

/** For components inside `WorkOrderView`. When the panels of this view appear, the work order has already loaded. */
export const useViewer = () => inject(VIEWER)!
