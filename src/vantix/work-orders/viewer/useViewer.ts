import { inject, type InjectionKey } from 'vue'
import type { WorkOrderViewController } from '../WorkOrderViewController'

export const VIEWER: InjectionKey<WorkOrderViewController> = Symbol()

/** Only for components inside `WorkOrderView`. Its panels appear only when the work order has loaded. */
export const useViewer = () => inject(VIEWER)!
