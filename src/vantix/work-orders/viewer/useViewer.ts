import { inject, type InjectionKey } from 'vue'
import type { WorkOrderViewController } from '../WorkOrderViewController'

export const VIEWER: InjectionKey<WorkOrderViewController> = Symbol()

/** For components inside `WorkOrderView`. In its panels, the work order is already loaded. */
export const useViewer = () => inject(VIEWER)!
