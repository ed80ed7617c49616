import { inject, type InjectionKey } from 'vue'
import type { WorkOrderViewController } from '../WorkOrderViewController'

export const VIEWER: InjectionKey<WorkOrderViewController> = Symbol()

/** Returns the viewer that contains the calling component. Panels can rely on a loaded work order. */
export const useViewer = () => inject(VIEWER)!
