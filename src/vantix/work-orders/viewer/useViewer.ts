import { inject, type InjectionKey } from 'vue'
import type { WorkOrderViewController } from '../WorkOrderViewController'

export const VIEWER: InjectionKey<WorkOrderViewController> = Symbol()

/** For the parts of `WorkOrderView`. Its panels are only rendered when the work order is loaded. */
export const useViewer = () => inject(VIEWER)!
