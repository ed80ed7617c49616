import { inject, type InjectionKey } from 'vue'
import type { WorkOrderViewController } from '../WorkOrderViewController'

export const VIEWER: InjectionKey<WorkOrderViewController> = Symbol()

/** Returns the viewer that contains the calling panel. Panels exist only when the work order is loaded. */
export const useViewer = () => inject(VIEWER)!
