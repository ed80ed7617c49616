import { inject, type InjectionKey } from 'vue'
import type { WorkOrderViewController } from '../WorkOrderViewController'

export const VIEWER: InjectionKey<WorkOrderViewController> = Symbol()

/** For a panel: the viewer that it stands in. Its work order is loaded by then. */
export const useViewer = () => inject(VIEWER)!
