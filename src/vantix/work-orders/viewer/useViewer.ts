import { inject, type InjectionKey } from 'vue'
import type { WorkOrderViewController } from '../WorkOrderViewController'

export const VIEWER: InjectionKey<WorkOrderViewController> = Symbol()

/** For components inside `WorkOrderView`. Its panels only appear after the work order has loaded. */
export const useViewer = () => inject(VIEWER)!
